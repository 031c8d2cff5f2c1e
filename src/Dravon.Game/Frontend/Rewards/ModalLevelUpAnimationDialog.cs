namespace Dravon;

/// <summary>Celebrates the hero's new level.</summary>
public sealed class ModalLevelUpAnimationDialog : ModalTimelineDialog
{
    Action<MenuModes>? onComplete;
    MenuModes transitionModeOnClose = MenuModes.NoMode;

    protected override UIElement? ToBeRead => UiDialogRoot;

    public static ModalLevelUpAnimationDialog? FetchDialog() =>
        Fetch<ModalLevelUpAnimationDialog>("UIRoot:LevelUpAnimationDialog");

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <param name="onComplete">Gets the screen to go to next; NoMode to stay.</param>
    public static void InvokeAsync(int heroPoints, List<MetaCard> rewardCards, Action<MenuModes> onComplete) =>
        InvokeWhenLoaded("MissionDialogs", FetchDialog, dialog =>
        {
            if (dialog != null && !dialog.Showing)
                dialog.InvokeDialog(heroPoints, rewardCards, onComplete);
            else
                onComplete(MenuModes.NoMode);
        });

    protected override void OnShutDown() => onComplete?.Invoke(transitionModeOnClose);

    void InvokeDialog(int heroPoints, List<MetaCard> rewardCards, Action<MenuModes> onComplete)
    {
        var level = HeroCardDefinition.GetHeroCardDefinition()?.Level ?? 0;
        var hasSkills = level >= MetaConstsManager.MetaConsts.MinLevelForLevelAnimationOptions;
        (this.onComplete, transitionModeOnClose) = (onComplete, hasSkills ? MenuModes.Attributes : MenuModes.NoMode);

        Host.Need<UITextBlock>("TextBlock:LevelNumber").Text = MenuMode_Helpers.FormatNumber(level);
        ShowGain("HeroPoints", heroPoints);
        ShowGain("Gems", rewardCards.Where(card => card.FID == Commodities.Gem).Sum(card => card.Value));
        PlayIn(applyContentFade: true);
    }

    void ShowGain(string what, int gained)
    {
        Host.Need<UITextBlock>($"Text:{what}").Text = MenuMode_Helpers.FormatNumber(gained);
        Host.Need<UIGrid>($"Grid:{what}").SetDrawn(gained >= 1);
    }
}
