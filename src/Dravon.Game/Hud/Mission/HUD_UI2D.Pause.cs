namespace Dravon;

// Whoever turns to another window finds the fight as he has left it, and goes on with a click. Only the raid's clock has
// run on.
public sealed partial class HUD_UI2D
{
    UIButton uiButtonPaused = null!;
    UITextBlock uiTextBlockPausedTime = null!;

    static bool CanPause => LevelController.IsLevelPlaying() && !DravonGameController.Instance.IsRaidDecided
        && DravonGameController.Instance.GetMode() != DravonGameController.GameMode.Tutorial; // that waits by itself

    bool IsPaused => uiButtonPaused.Visibility == UIElement.VisibilityType.Visible;

    protected override void OnAppPause(bool paused)
    {
        if (paused && CanPause)
            SetPaused(true);
    }

    void BindPause()
    {
        uiButtonPaused = Host.Need<UIButton>("Button: Paused");
        uiTextBlockPausedTime = uiButtonPaused.Host.Need<UITextBlock>("TextBlock: Time");
        uiButtonPaused.OnClickEvent += _ => SetPaused(false); // the same press steers on
    }

    void UpdatePause()
    {
        if (IsPaused && Input.YesPressed)
            SetPaused(false);
        else if (IsPaused)
            ShowTime();
        else if (Window.InBackground && CanPause)
            SetPaused(true);
    }

    void SetPaused(bool paused)
    {
        if (paused == IsPaused)
            return;

        (surrenderAreYouSure, shownSeconds) = (0, null);
        uiButtonPaused.SetShown(paused);
        hintBox.Cover(paused);
        PauseManager.PauseGame(paused);
        PauseManager.PauseSoundGroups(paused);
    }
}
