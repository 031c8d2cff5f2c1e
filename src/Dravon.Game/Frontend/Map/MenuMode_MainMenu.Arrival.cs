namespace Dravon;

// What the player is shown on coming home, before the island takes touches.
public sealed partial class MenuMode_MainMenu
{
    /// <summary>Touches on the island and requests to focus on a building wait while it is set.</summary>
    public bool InProcessingOverlay { get; private set; }

    public static void ClearOldTutorial()
    {
        UITutorialArrow.Remove();
        UITutorialArrowHelpers.CurrentType = UITutorialArrowHelpers.TutorialType.None;
    }

    /// <summary>Starts the next lesson that is due on that screen, unless one is running.</summary>
    public static void CheckForNewTutorial(MenuModes mode)
    {
        if (UITutorialArrowHelpers.CurrentType == UITutorialArrowHelpers.TutorialType.None
            && !UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap())
            UITutorialArrowHelpers.LaunchTutorialInsteadOfMenuMode(mode);
    }

    public static void UpdateTutorialArrow()
    {
    }

    /// <summary>Also for the map, which greets the player in the same way.</summary>
    public void CheckForOverlays(Action? onComplete) =>
        MenuController.Instance.StartCoroutine(CheckForOverlays_Async(onComplete));

    static void EndBargeLessons()
    {
        if (UITutorialArrowHelpers.CurrentType
            is UITutorialArrowHelpers.TutorialType.BargesFull or UITutorialArrowHelpers.TutorialType.CollectBarge)
            ClearOldTutorial();
    }

    Steps CheckForOverlays_Async(Action? onComplete)
    {
        InProcessingOverlay = true;
        yield return Wait.For(RevealMissionRewards());
        InProcessingOverlay = false;

        var onMap = MenuController.GetMode() == MenuModes.Archipelago;
        CheckForNewTutorial(onMap ? MenuModes.Archipelago : MenuModes.MainMenu);
        UpdateTutorialArrow();
        onComplete?.Invoke();
    }

    static Steps RevealMissionRewards()
    {
        yield break;
    }
}
