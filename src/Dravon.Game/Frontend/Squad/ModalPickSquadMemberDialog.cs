using SpecialType = Dravon.XUIGroupedCardList.UICardGroup.SpecialType;

namespace Dravon;

/// <summary>Lets the player choose one of their squad's members, or nobody.</summary>
public sealed class ModalPickSquadMemberDialog : ModalDialogBase
{
    /// <summary>The inspector's list of members keeps the same order.</summary>
    internal const string PreferenceKeyPrefix = "UI_PickSquadMember_SortCriteria_";

    readonly CardGrid cardGrid = new();
    Action<MetaID?, SpecialType>? onComplete;
    MetaID? selectedCardIID;
    SpecialType selectedSpecialType;

    public static ModalPickSquadMemberDialog? FetchDialog() =>
        Fetch<ModalPickSquadMemberDialog>("UIRoot:PickSquadMemberDialog");

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <inheritdoc cref="InvokeDialog"/>
    public static void InvokeAsync(
        bool showRemoveCard, Func<MetaCard, bool>? cardFilter, Action<MetaID?, SpecialType>? onComplete) =>
        InvokeWhenLoaded(ModalQuitDialog.SceneGroupID, FetchDialog, dialog =>
            dialog.Alive?.InvokeDialog(showRemoveCard, cardFilter, onComplete));

    /// <param name="onComplete">Runs when the dialog has closed, also without a choice.</param>
    public void InvokeDialog(
        bool showRemoveCard, Func<MetaCard, bool>? cardFilter, Action<MetaID?, SpecialType>? onComplete)
    {
        (this.onComplete, selectedCardIID, selectedSpecialType) = (onComplete, null, SpecialType.None);
        if (IsUp)
            return;

        cardGrid.Refresh(showRemoveCard, cardFilter);
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        cardGrid.Bind(Host.Need<UIScrollViewer>("ScrollViewer: Cards"), Host.Need<UIStackPanel>("StackPanel: Cards"));
        cardGrid.SetClickCardHandler((card, _) => Choose(card.IID, SpecialType.None));
        cardGrid.SetClickSpecialHandler(_ => Choose(null, SpecialType.Remove));
        cardGrid.SetLongClickCardHandler(null, holdTime: 1);
    }

    protected override void OnStep()
    {
        base.OnStep();
        cardGrid.Update();
    }

    protected override void OnShutDown()
    {
        cardGrid.Release();
        onComplete?.Invoke(selectedCardIID, selectedSpecialType);
    }

    void Choose(MetaID? card, SpecialType special)
    {
        if (!IsOpen)
            return;

        Audio.Post("Hud/Select");
        (selectedCardIID, selectedSpecialType) = (card, special);
        DismissDialogI();
    }

    sealed class CardGrid() : SquadCardGrid(PreferenceKeyPrefix, columns: 4)
    {
        const int CardWidth = 130;

        public override void Bind(UIScrollViewer scrollViewer, UIStackPanel stackPanel)
        {
            base.Bind(scrollViewer, stackPanel);
            foreach (var group in Groups)
                (group.CardWidth, group.RerenderCardDuringSort, group.SortBoosted) = (CardWidth, true, false);
        }

        public void Refresh(bool showRemoveCard, Func<MetaCard, bool>? cardFilter)
        {
            var lists =
                SortIntoGroups(ProfileManager.Instance.SquadCards.Where(card => cardFilter?.Invoke(card) ?? true));
            Populate(lists, RemoveTileIn(lists.Keys.Take(showRemoveCard ? 1 : 0)));
        }
    }
}
