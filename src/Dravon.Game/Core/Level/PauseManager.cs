namespace Dravon;

/// <summary>Freezes and resumes play, always after a step's work is done.</summary>
/// <remarks>
/// An error dialog freezes nothing: only <see cref="PauseGame"/> does, and a fight whose player turns away asks for it.
/// </remarks>
public sealed class PauseManager : MonoSingletonAuto<PauseManager>
{
    static readonly string[] PausedGroups = ["Group_SfxALL", "Group_Music", "Group_MusicSfx"];

    readonly List<IPauseable> pauseableObjects = [];
    bool doPause, appHasUnpaused, pausedFromErrorDialog;

    /// <summary>The state in force. A wish shows here at the end of its step.</summary>
    [Runtime]
    public bool GamePaused { get; set; }

    /// <summary>The application has gone to the background, or an error dialog has opened, in this step.</summary>
    public bool AppHasPaused { get; private set; }

    public static void PauseGame(bool pause) => Instance.doPause = pause;

    public static void PauseAudio(bool pauseGame)
    {
        if (pauseGame)
            Audio.Post("Hud/Select");
        PauseSoundGroups(pauseGame);
    }

    public static void PauseSoundGroups(bool pause)
    {
        foreach (var group in PausedGroups)
            Audio.Group(group).Paused = pause;
    }

    public void OnApplicationPause(bool pauseStatus)
    {
        Log.Info($"OnApplicationPause : {pauseStatus}");
        if (!pauseStatus)
        {
            appHasUnpaused = true;
            return;
        }

        AppHasPaused = true;
        pausedFromErrorDialog = ServerErrorHandler.DialogOpen;
        Prefs.Save();
    }

    public void EnumeratePauseableObjects()
    {
        pauseableObjects.Clear();
        pauseableObjects.AddRange(SceneObject.All<IPauseable>(inactive: false));
    }

    public void ReleasePauseableObjects() => pauseableObjects.Clear();

    /// <summary>A pause does not outlast its level.</summary>
    public void OnLevelExit()
    {
        ReleasePauseableObjects();
        doPause = GamePaused = false;
    }

    protected override void OnCreate() => EventManager.AddListener("OnLevelExit", (_, _) => OnLevelExit());

    protected override void OnAppPause(bool paused) => OnApplicationPause(paused);

    protected override void OnLateStep()
    {
        if (AppHasPaused)
        {
            Log.Info($"App paused, from error dialog : {pausedFromErrorDialog}");
            AppHasPaused = false;
        }
        else if (appHasUnpaused)
        {
            Log.Info($"App unpaused, from error dialog : {pausedFromErrorDialog}");
            appHasUnpaused = pausedFromErrorDialog = false;
        }

        UpdatePause();
    }

    void UpdatePause()
    {
        // The exit's fade goes by the game's time, and nobody would be left to resume it.
        if (doPause == GamePaused || LevelController.IsLevelExiting())
            return;

        // Those who hear of the resume are those who heard of the pause.
        GamePaused = doPause;
        AnalyticsDataManager.Instance.PauseGame(GamePaused);
        if (GamePaused)
            EnumeratePauseableObjects();
        Clock.Scale = GamePaused ? 0 : 1;
        for (var i = 0; i < pauseableObjects.Count; i++)
            pauseableObjects[i].Alive?.OnPause(GamePaused);
    }
}
