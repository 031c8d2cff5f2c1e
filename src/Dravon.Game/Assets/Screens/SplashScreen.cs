/*
 * Plays the boot's first screen. When the object starts, PlaySplash runs as a coroutine: it holds
 * the logo until its second timeline range has ended, swaps cameras and fades the picture in,
 * waits for the audio scene and only then shows the bar. Alongside it, OnStep moves the bar
 * towards a weighted sum of three sources and changes the hints. Callers feed the patch and extra
 * progress through the setters, while the server data's share is polled from the managers.
 */
namespace Dravon;

/// <summary>The first screen of every boot: the logo, then a picture with the boot's progress.</summary>
public sealed class SplashScreen : MonoSingleton<SplashScreen>
{
    public enum ProgressStage { None, ServerData, ContentUpdate, PatchUpdate }

    public enum ProgressBarState { Hidden, Showing, Complete }

    public const string SceneName = "SplashScreen";

    // Shares of the bar. The rest of it belongs to the patch.
    const float ServerDataRatio_patch = 0.3f, ExtraDataRatio_patch = 0.1f;
    /// <summary>
    /// These two add up to 1, so nothing is left for the patch; the pair above leaves it 1 - 0.3 -
    /// 0.1 = 0.6.
    /// </summary>
    const float ServerDataRatio_noPatch = 0.8f, ExtraDataRatio_noPatch = 0.2f;
    /// <summary>
    /// At this rate the server data's share needs about 0.36 seconds from 0.3 to 0.8.
    /// </summary>
    const float RatioGrowthPerSecond = 1.4f;

    /// <summary>How much of the way to its target the bar goes in each step.</summary>
    const float BarPull = 0.45f;

    /// <summary>One unit of the logo's animation is so many of the screen's.</summary>
    const float LogoUnit = 4;

    const float PictureFadeSeconds = 0.25f;

    public SceneObject QorLogoRoot = null!;
    public Camera LogoCamera = null!, UiCamera = null!;
    public SoundPlayer? LogoAudioSting;
    public TimelineController LogoTimeline = null!;

    /// <summary>The login begins at the end of the first, the picture shows at the end of the second.</summary>
    public TimelineRange? LogoTimelineAnimRange, LogoTimelineCompleteRange;

    public UIImage UiImage_loadingScreen = null!, UiImage_progressFill = null!;
    public UIGrid UiGrid_progressBar = null!, UiGrid_spinnerBG = null!, UiGrid_hints = null!;
    public UISystemText UiTextBlock_progressText = null!, UiTextBlock_hints = null!, UiLegalText = null!;

    /// <summary>
    /// The keys still to come in the present round; ShowNextHint refills the list once it is empty.
    /// </summary>
    readonly List<string> hintKeys = [];
    ProgressStage progressBarStage;
    bool canUpdateProgressBar, hintsActive;
    bool contentDataUpdateValid = true;
    float patchProgress, serverExtraProgress;
    float serverDataProgressRatio = ServerDataRatio_patch, serverExtraProgressRatio = ExtraDataRatio_patch;
    /// <summary>
    /// Starts at the earliest date, so the first hint is due as soon as the hints are active.
    /// </summary>
    DateTime hintShowTime;

    /// <summary>What the bar shows, from 0 to 1.</summary>
    public float ProgressBarCurrent { get; private set; }

    public bool SpinnerState { get; private set; }

    /// <summary>
    /// Sound is allowed while there is no MissionManager to ask for the setting.
    /// </summary>
    public static bool CanPlayBootAudio() => !MissionManager.ValidInstance || MissionManager.Instance.GameMusicOn;

    /// <summary>
    /// Null anywhere between the range and its entry gives false, so PlaySplash stays on the logo
    /// until the range has an entry whose end has passed.
    /// </summary>
    public static bool RangeComplete(TimelineRange? range, TimelineController timeline) =>
        range.Alive?.Get<TimelineThread>().Alive?.GetTimelineController()
            .Alive?.GetTimelineRangeEntry(range) is { } entry
        && entry.EndTime <= timeline.Time;

    /// <summary>The share of the boot's data files that has arrived.</summary>
    public static float GetServerDataProgress()
    {
        var files = ProfileManager.Instance.BootFileCount();
        // With no files counted yet, 0 / 0 would give NaN, which would then stick in
        // ProgressBarCurrent, as each step builds on the last value. 30 of 40 files give 0.75.
        return files == 0 ? 0 : MathF.Min(1, (float)ServerDataManager.Instance.LoadedDataFiles / files);
    }

    public bool LogoAnimComplete() => RangeComplete(LogoTimelineAnimRange, LogoTimeline);

    public bool LogoComplete() => RangeComplete(LogoTimelineCompleteRange, LogoTimeline);

    /// <summary>
    /// The bar covers only a part of the remaining way in each step, so it is not compared with 1
    /// itself. From 0 towards a target of 1 it passes this limit at the twelfth step.
    /// </summary>
    public bool ProgressBarBusy() => ProgressBarCurrent < 0.999f;

    /// <summary>
    /// Visibility comes first: the bar may fill while hidden, and a full but hidden one still
    /// reports Hidden.
    /// </summary>
    public ProgressBarState GetProgressBarState() =>
        UiGrid_progressBar.Visibility != UIElement.VisibilityType.Visible ? ProgressBarState.Hidden
        : ProgressBarBusy() ? ProgressBarState.Showing
        : ProgressBarState.Complete;

    /// <summary>
    /// The plain progress of one source from its own start, without the weights that go into
    /// ProgressBarCurrent.
    /// </summary>
    public float GetCurrentProgress(ProgressStage stage) => stage switch
    {
        ProgressStage.ServerData => GetServerDataProgress(),
        ProgressStage.ContentUpdate => AssetManager.Instance.NormalisedContentProgress,
        ProgressStage.PatchUpdate => patchProgress,
        _ => 0,
    };

    public void SetProgressBarStage(ProgressStage stage)
    {
        // Must be stored first, because SetProgressBarText reads it. The stage chooses the text
        // and the hints; it has no part in how full the bar is.
        progressBarStage = stage;
        SetProgressBarText();
        if (stage == ProgressStage.PatchUpdate)
            ShowHints();
    }

    /// <param name="state">False gives the patch's share of the bar to the other two sources.</param>
    public void SetValidContentUpdate(bool state) => contentDataUpdateValid = state;

    /// <summary>The two parts are weighted already. Their sum never goes down.</summary>
    public void SetPatchProgress(float dlp, float app) => patchProgress = MathF.Max(patchProgress, dlp + app);

    public void SetPatchVersions(string? oldVer, string? newVer) =>
        ShowStageText(string.IsNullOrEmpty(oldVer) ? "SPLASH_InstallZeroPatch" : "SPLASH_InstallDeltaPatch");

    public void ShowStageText(string key) => UiTextBlock_progressText.Text = TextManager.Msg(key);

    public void StepServerExtraProgress(float step) => serverExtraProgress = MathF.Min(1, serverExtraProgress + step);

    public void ShowProgressBar() => UiGrid_progressBar.Visibility = UIElement.VisibilityType.Visible;

    public void ShowHints()
    {
        // Without any keys the hints stay off, so ShowNextHint never draws from an empty list.
        hintsActive = MetaConstsManager.MetaConsts.SplashHintKeys.Length > 0;
        if (hintsActive)
            UiGrid_hints.Visibility = UIElement.VisibilityType.Visible;
    }

    public void ShowSpinner(bool state)
    {
        // Passes on changes only, so repeated calls with the same state do not start or stop the
        // indicator again.
        if (state == SpinnerState)
            return;

        SpinnerState = state;
        if (state)
            ActivityIndicatorView.StartActivityIndicator(0.5f, 0.85f);
        else
            ActivityIndicatorView.StopActivityIndicator();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        UIElement[] later = [UiGrid_hints, UiGrid_progressBar, UiImage_loadingScreen, UiGrid_spinnerBG, UiLegalText];
        foreach (var element in later)
            element.Visibility = UIElement.VisibilityType.Hidden;
    }

    protected override void OnStarted()
    {
        Run(PlaySplash());

        // Another core decodes the big atlas of the page while the logo leaps.
        UiGrid_hints.Host.Below<UIBorder>().Alive?.Atlas.Alive?.LoadMaterial();
    }

    protected override void OnStep()
    {
        // ShowPicture sets the flag, so the bar stands still during the logo, and it moves only
        // while server data is loading. The hints below do not depend on this.
        if (canUpdateProgressBar && ServerDataManager.ValidInstance && GameFlowController.LoadingServerData)
            UpdateProgressBar();
        if (hintsActive && Clock.UtcNow >= hintShowTime)
            ShowNextHint();
    }

    protected override void OnDestroyed()
    {
        // A loading screen has taken the spinner over.
        if (LoadingScreen.CachedInstance.Alive?.SpinnerActive != true)
            ActivityIndicatorView.StopActivityIndicator();
        base.OnDestroyed();
    }

    Steps PlaySplash()
    {
        (LogoCamera.Enabled, UiCamera.Enabled) = (true, false);
        LogoAudioSting.Alive?.Enabled = CanPlayBootAudio();
        LogoAudioSting.Alive?.Play();
        QorLogoRoot.Active = true;
        while (!LogoComplete())
        {
            // Repeated in each frame so that the logo follows a change of the window's size.
            FitLogo();
            yield return Wait.Frame;
        }

        ShowPicture();
        yield return Core.WaitForEndOfFrames(2);
        yield return Wait.While(() => !SceneManager.Instance.SceneRegistered("AudioScene"));
        yield return Core.WaitForEndOfFrames(4);
        // Asked anew, since a MissionManager may have appeared during the logo and the waits.
        if (CanPlayBootAudio())
            Audio.Post("Music/AttackOpponent");
        ShowProgressBar();
    }

    /// <summary>The logo's camera counts in pixels.</summary>
    void FitLogo()
    {
        // The orthographic size is half the visible height: 540 for a window of 1080 pixels makes
        // one unit one pixel.
        LogoCamera.OrthographicSize = Window.Height / 2f;
        LogoTimeline.Transform.Position = LogoCamera.Transform.Position with { Z = 0 };
        // At the height of UiScreenHeight the scale is 4, at half of it 2, so the logo keeps its
        // share of the window.
        LogoTimeline.Transform.LocalScale = new(LogoUnit * Window.Height / ProjectGlobals.UiScreenHeight);
    }

    void ShowPicture()
    {
        (LogoCamera.Enabled, UiCamera.Enabled, canUpdateProgressBar) = (false, true, true);
        UiImage_loadingScreen.Visibility = UIElement.VisibilityType.Visible;
        // Clears the picture at once, so that it is not seen in full before the tween's first
        // step.
        SetPictureAlpha(0);
        Tween.Value(Host, 0, 1, PictureFadeSeconds, SetPictureAlpha);

        void SetPictureAlpha(float alpha) => UiImage_loadingScreen.VertexColour = Colour.White.WithAlpha(alpha);
    }

    void SetProgressBarText() => UiTextBlock_progressText.Text = progressBarStage switch
    {
        ProgressStage.ContentUpdate => TextManager.Msg("SPLASH_UpdatingContent"),
        ProgressStage.PatchUpdate => TextManager.Msg("SPLASH_PatchUpdate"),
        _ => "",
    };

    void UpdateProgressBar()
    {
        // Once logged in, all files are there, whether they were counted on their way or not.
        var loggedIn = ProfileManager.Instance.CurrentLogInStatus == ProfileManager.LogInStatus.Ended;
        // With the starting shares, a finished login, extra progress of 0.5 and patch progress of
        // 0.5, this is 0.3 + 0.05 + 0.3 = 0.65.
        var target = serverDataProgressRatio * (loggedIn ? 1 : GetServerDataProgress())
            + serverExtraProgressRatio * serverExtraProgress
            + (1 - serverDataProgressRatio - serverExtraProgressRatio) * patchProgress;
        ProgressBarCurrent += (target - ProgressBarCurrent) * BarPull;
        UiImage_progressFill.FillAmount = ProgressBarCurrent;
        if (contentDataUpdateValid)
            return;

        var growth = RatioGrowthPerSecond * Clock.Delta;
        // The shares grow step by step so that the target does not jump. Their limits keep the sum
        // at 1 or below, and the patch's weight shrinks to 0.
        serverDataProgressRatio = MathF.Min(serverDataProgressRatio + growth, ServerDataRatio_noPatch);
        serverExtraProgressRatio = MathF.Min(serverExtraProgressRatio + growth, ExtraDataRatio_noPatch);
    }

    /// <summary>Every hint comes once before any comes again.</summary>
    void ShowNextHint()
    {
        var tunables = MetaConstsManager.MetaConsts;
        if (hintKeys.Count == 0)
            hintKeys.AddRange(tunables.SplashHintKeys);
        UiTextBlock_hints.Text = TextManager.Msg(hintKeys.PopRandom());
        hintShowTime = Clock.UtcNow.AddSeconds(tunables.SplashHintDelay);
    }
}
