namespace Dravon;

/// <summary>Shows one card full screen, until the player taps or lets go of the right button.</summary>
public sealed partial class ModalFullCardDialog : ModalDialogBase
{
    readonly XUIFullScreenCard displayCard = new();
    Action<MetaID?>? onComplete;
    MetaCard? displayMetaCard;
    bool in3DTouch;

    public static ModalFullCardDialog? FetchDialog() => Fetch<ModalFullCardDialog>("UIRoot:FullCardDialog");

    public static bool IsActive() =>
        FindDialogObject<ModalFullCardDialog>("UIRoot:FullCardDialog").Alive?.IsOpen ?? false;

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <param name="onComplete">Gets the card that was shown last.</param>
    public static void InvokeAsync(
        MetaCard card, Action<MetaID?>? onComplete = null, bool doBurnEffect = false,
        Layers bkgndFaderLayer = Layers.Default, List<MetaID>? swipeSortedCardList = null)
    {
        MenuController.Instance.Alive?.StartCoroutine(LoadAndInvoke());

        // Later: burns the card after a promotion, swipes through the list, and plays the rarity's effect.
        Steps LoadAndInvoke()
        {
            yield return Wait.For(MenuController.Instance.EnsureGroupLoaded("DialogProxy"));
            FetchDialog().Alive?.InvokeDialog(card, onComplete, bkgndFaderLayer);
        }
    }

    public void InvokeDialog(MetaCard card, Action<MetaID?>? onComplete, Layers bkgndFaderLayer)
    {
        (this.onComplete, BackgroundFaderLayer) = (onComplete, bkgndFaderLayer);
        if (UiDialogRoot.Modal || CardDefinitionManager.Instance.CardDefinition(card.FID) == null)
            return;

        (UiDialogRoot.Modal, in3DTouch) = (true, UIButton.GetHasPressureTouch());
        ShowDialog(true, applyContentFade: false, useDarkFader: true);
        PopulateForCard(card);
        UiDialogRoot.ForceUpdate();
    }

    public void PopulateForCard(MetaCard card)
    {
        var level = SquadCardDefinition.GetLevel(displayMetaCard = card);
        displayCard.CleanUp();
        displayCard.Populate(card, level, level, showCountPrompt: false);
    }

    public void DismissCard()
    {
        if (!displayCard.Pop())
            DismissDialogI();
    }

    protected override void BindElements()
    {
        Host.Need<UIButton>("Button: Close").OnReleaseEvent += _ => DismissCard();
        displayCard.Bind(Host, Host.Need("PF_Card_Rarity"));
    }

    protected override void OnStep()
    {
        base.OnStep();
        displayCard.AutoScrollDescription();
        if (in3DTouch && !UIButton.GetHasPressureTouch())
            DismissCard();
    }

    protected override void OnAndroidBackButton() => DismissCard();

    protected override void CloseForExit() => DismissDialogI();

    void DismissDialogI()
    {
        if (!IsOpen)
            return;

        displayCard.CleanUp();
        ShowDialog(false, applyContentFade: false);
        (UiDialogRoot.Modal, in3DTouch) = (false, false);
        onComplete?.Invoke(displayMetaCard?.IID);
    }
}
