namespace Dravon;

/// <summary>The screen around the bonus game: it offers today's, shows its time and takings, and reveals what it won.</summary>
public sealed class ModalCashSwipeDialog : ModalDialogBase
{
    /// <summary>Today is in the middle of the row, once two days lie behind it.</summary>
    const int DaysShown = 5, DaysBehind = 2;

    readonly List<AssetRef> notes = [];
    CashSwipe game = null!;
    UITextBlock uiTextBlockCash = null!, uiTextBlockTime = null!;
    UIGrid uiGridHint = null!;
    (int Cash, int Seconds) shown;
    Action? onComplete;
    bool playing;

    bool CanPause => game.Mode < CashSwipe.SwipeMode.TimeUp;

    public static ModalCashSwipeDialog? FetchDialog() => Fetch<ModalCashSwipeDialog>("UIRoot:CashSwipeDialog");

    /// <param name="onComplete">Runs once, whether the game was played, declined or could not be shown.</param>
    public static void InvokeAsync(Action? onComplete) => InvokeWhenLoaded("MissionDialogs", FetchDialog, dialog =>
    {
        if (dialog != null && !dialog.Showing)
            dialog.InvokeDialog(onComplete);
        else
            onComplete?.Invoke();
    });

    protected override void BindElements()
    {
        game = Host.Need<CashSwipe>("CashSwipe");
        uiTextBlockCash = Host.Need<UITextBlock>("TextBlock: Cash");
        uiTextBlockTime = Host.Need<UITextBlock>("TextBlock: Time");
        uiGridHint = Host.Need<UIGrid>("Grid: Hint");
        BindCloseButton();
        BindButton("Button: Resume", _ => Pause(false));
        BindButton("Button: Play", _ => DailyLoginManager.Instance.RequestStartMakeItRain(error => SetPlaying(!error)));
    }

    protected override void OnStep()
    {
        base.OnStep();
        if (!playing)
            return;

        if (Window.InBackground)
            WaitForPlayer();
        if ((game.GetCashCollected(), game.GetCountDownTime()) is var now && now != shown)
            ShowScore(now);
        uiGridHint.SetShown(CanPause && !PauseManager.Instance.GamePaused);
        if (game.Finished || game.Failed)
            End();
        else if (game.Mode == CashSwipe.SwipeMode.AllOver && game.GetCashCollected() == 0)
            Offer();
        else if (game.Mode == CashSwipe.SwipeMode.AllOver && !ModalCardRewardDialog.IsExpected)
            ShowDialog(false);
        if (GameFlowController.PendingRestart)
            Resume(); // or the screen would never fade
    }

    /// <summary>A game can only be paused: leaving it would be a way to try again.</summary>
    protected override void OnAndroidBackButton()
    {
        if (!playing)
            ShowDialog(false);
        else if (CanPause)
            Pause(!PauseManager.Instance.GamePaused);
    }

    protected override void OnAppPause(bool paused)
    {
        if (paused)
            WaitForPlayer();
    }

    protected override void OnShutDown()
    {
        Resume();
        game.TidyUpEnd();
        notes.ForEach(static note => note.UnloadAsset());
        notes.Clear();
        playing = false;
    }

    protected override void OnHidden()
    {
        (var done, onComplete) = (onComplete, null);
        done?.Invoke();
    }

    void InvokeDialog(Action? onComplete)
    {
        var calendar = DailyLoginManager.Instance;
        var played = calendar.GetCompletedRewards(DaysBehind);
        var coming = calendar.GetActiveRewards(DaysShown - played.Count);
        played.Reverse();
        foreach (var (index, day) in played.Concat(coming).Index())
            ShowDay(Host.Need($"Grid: Day {index + 1}"), day, isToday: index == played.Count);

        this.onComplete = onComplete;
        Offer();
        ShowDialog(true);
        Host.Need("Works").SetLayer((int)Layers.User_Shop3D, below: true);
        UiDialogRoot.ForceUpdate();
    }

    void Offer()
    {
        ShowScore((0, DailyLoginManager.Instance.GetActiveRewards(1)[0].TimeSeconds));
        SetPlaying(false);
    }

    void ShowDay(SceneObject tile, DailyLoginDisplay day, bool isToday)
    {
        notes.Add(AssetManager.LoadAsset(day.NoteMaterialID(), asyncLoad: false));
        tile.Need<UIImage>("Image: Note").ImageMaterial = notes[^1].GetAsset<Material>();
        tile.Need<UIBorder>("Border").AtlasSprite = isToday ? "Button_MainOn" : "Button_MainOff";
        tile.Need<UIImage>("Image: Tick").SetDrawn(day.Completed);
        tile.Need<UITextBlock>("TextBlock").Text = day.Completed
            ? MenuMode_Helpers.FormatNumber(day.CashRewarded())
            : TextManager.Msg("DAILYLOGIN_Item_Day", ("<VALUE>", day.Day));
    }

    void ShowScore((int Cash, int Seconds) score)
    {
        shown = score;
        uiTextBlockCash.Text = MenuMode_Helpers.FormatNumber(score.Cash);
        uiTextBlockTime.Text = MenuMode_Helpers.FormatNumber(score.Seconds);
    }

    void SetPlaying(bool state)
    {
        playing = state;
        Host.Need<UIButton>("Button: Close").SetDrawn(!state);
        Host.Need<UIGrid>("Grid: Offer").SetShown(!state);
        uiGridHint.SetShown(state);
    }

    /// <summary>There is one game a day, so it stands still for whoever turns away.</summary>
    void WaitForPlayer()
    {
        if (playing && CanPause && !PauseManager.Instance.GamePaused)
            Pause(true);
    }

    void Resume()
    {
        if (PauseManager.Instance.GamePaused)
            Pause(false);
    }

    void Pause(bool pause)
    {
        PauseManager.PauseGame(pause);
        PauseManager.PauseAudio(pause);
        Host.Need<UIGrid>("HUD_Pause").SetShown(pause);
    }

    /// <summary>The screen stays until the reveal covers it, or the island would flash up between the two.</summary>
    void End()
    {
        if (game.Won.Count > 0)
        {
            (var done, onComplete) = (onComplete, null);
            ModalCardRewardDialog.InvokeAsync_DailyLogin(game.Won, done);
        }

        game.TidyUpEnd();
    }
}
