using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>The panel of actions for what is selected on an island. It takes the place of the bottom strip.</summary>
public sealed partial class UIContextPanel : MonoSingleton<UIContextPanel>
{
    const float HiddenOffset = 300;

    readonly Slide slide = new(HiddenOffset, EaseType.CircEaseOut, EaseType.CircEaseOut);
    readonly XUIButtonSet buttons = new();
    readonly XUIMiniSquadCard blockerMiniCard = new();

    UIElement element = null!;
    UIBorder[] borders = [];

    /// <summary>Null until the base view has first been shown.</summary>
    static UIContextPanel? Live { get; set; }

    static ProfileManager Profile => ProfileManager.Instance;
    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    protected override void OnCreated()
    {
        Live = this;
        element = Get<UIElement>()!;
        element.Offset = new Vector2(0, HiddenOffset);
        borders = [.. Host.AllBelow<UIBorder>()];
        Host.Need<UIButton>("Button:Strip").OnReleaseEvent += OnRelease;
        BindTexts();
        BindButtons();
    }

    protected override void OnEnabled()
    {
        buttons.InstallEventHandlers();
        element.SetShown(slide.IsShowing);
    }

    protected override void OnStep()
    {
        if (slide.IsShowing && UIGame.SelectedCard is { } card)
            Follow(card);
        if (slide.Advance(element) && !slide.IsShowing)
            element.SetShown(false);
    }

    protected override void OnDisabled()
    {
        buttons.RemoveEventHandlers();
        blockerMiniCard.DestroyImage();
        rotateInFlight = false;
    }

    /// <summary>True from the start of its way in until the start of its way out.</summary>
    public static bool IsShowing() => Live.Alive?.slide.IsShowing == true;

    /// <summary>All that can hide the island while the panel shows: the name, the strip and the buttons.</summary>
    public static ReadOnlySpan<UIBorder> Borders => IsShowing() ? Live!.borders : [];

    /// <summary>A layout has nothing to offer for a building that must stay in it.</summary>
    public static bool Refuses(GridCell gridCell) => MapEditorManager.LayoutEditorOpen
        && UIGame.GetBuildingCardFromLocation(gridCell.Location) is { } card
        && !MapEditorManager.LayoutEditorCanRemoveBuildingCard(card);

    /// <returns>Whether goods waited over the building there, and have now been taken.</returns>
    public static bool AutoCollectResources(GridCell gridCell) =>
        LabelOf(UIGame.GetBuildingCardFromLocation(gridCell.Location)).Alive?.InvokeCollect() == true;

    /// <summary>For what the island's view has selected.</summary>
    public static void Show()
    {
        if (Live.Alive is not { } panel)
            return;

        panel.BuildView();
        TransitionShow(true);
        SlideWhatItReplaces(false);
        MenuController.Instance.PopBackButtonDelegate(LetGo);
        MenuController.Instance.PushBackButtonDelegate(LetGo);
    }

    public static void Hide(bool showBottomStrip)
    {
        if (Live == null)
            return;

        MenuController.CachedInstance.Alive?.PopBackButtonDelegate(LetGo);
        TransitionShow(false);
        if (showBottomStrip)
            SlideWhatItReplaces(true);
    }

    /// <summary>Only slides: the selection stays.</summary>
    public static void TransitionShow(bool state)
    {
        if (Live.Alive is not { } panel)
            return;

        panel.slide.Begin(state);
        if (state)
        {
            panel.element.SetShown(true);
            Press.Renew(panel.element);
        }
    }

    /// <summary>Opens the upgrade dialog for the building on a cell, unless the player has something selected.</summary>
    public static void ShowUpgrade(GridCell gridCell)
    {
        var view = UIGame.Instance;
        if (view.IsAnythingSelected()
            || UIGame.GetBuildingCardFromLocation(gridCell.Location) is not { } card || !OffersUpgrade(card))
            return;

        view.UpdateSelectedCard(card);
        UIUpgradeDialog.Show();
        view.UpdateSelectedCard(null);
    }

    public static MetaCard? SelectedCard => UIGame.SelectedCard;

    public static MetaID? SelectedCardID => SelectedCard?.IID;

    public static UIIndexer? GetSelectedPier() => UIGame.Instance.Alive?.SelectedPier;

    public static UIButton? GetSinglePier() => Live.Alive?.buttonPierSingle.GetUIButton();

    public static UIButton? GetAllPier() => Live.Alive?.buttonPierAll.GetUIButton();

    public static UIButton? GetShufflePier() => Live.Alive?.buttonPierReshuffle.GetUIButton();

    public static UIButton? GetFinishButton() => Live.Alive?.buttonFinishNow.GetUIButton();

    public static UIButton? GetUpgradeButton() => Live.Alive?.buttonUpgrade.GetUIButton();

    /// <summary>The label over a building of the island on show.</summary>
    public static ResourceItem? LabelOf(MetaCard? card) =>
        card == null ? null : LevelBuilder.Instance.GetGridCell(card).Alive?.BuildingObj.Alive?.Get<ResourceItem>();

    /// <summary>The selection goes with the panel, or the player's next tap would be spent on letting it go.</summary>
    static void LetGo()
    {
        Hide(showBottomStrip: true);
        UIGame.Instance.Alive?.HideSelection();
    }

    /// <summary>Beside its buttons, where the player looks for the tabs that it covers.</summary>
    static void OnRelease(UIControl strip)
    {
        if (IsShowing())
            LetGo();
    }

    static void SlideWhatItReplaces(bool show)
    {
        if (MapEditorManager.LayoutEditorOpen)
            UILayoutBuildDialog.GetBuildDialog().Alive?.TransitionShow(show);
        else
            ModalBottomStripDialog.GetDialog().Alive?.TransitionShow(show);
    }
}
