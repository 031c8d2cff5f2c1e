namespace Dravon;

/// <summary>Where the game begins: it starts the services and the shell, and holds the restart flags.</summary>
/// <remarks>It stands in the first scene. Without it the flags read false and cannot be set.</remarks>
public sealed partial class GameFlowController : MonoSingleton<GameFlowController>
{
    const string StoreHelperName = "AmazonGameCircleManager", AdvertHelperName = "Chartboost";

    public SceneObject? GlobalScenesPrefab;

    /// <summary>Shows the splash logo, until the boot loads the global scenes.</summary>
    public Camera? BootCamera;

    /// <summary>Draws while no level has a camera.</summary>
    public Camera? DefaultCamera;

    /// <summary>Objects that stay switched off until they are asked for.</summary>
    public List<SceneObject?> PostBootObjects = [];

    string levelToLoad = "";
    float serverBootTime;
    bool forceRestart;
    bool notifyRestart;
    bool pendingRestart = true;
    bool loadingServerData;

    /// <summary>The shell is to boot again as soon as the running stage has ended.</summary>
    public static bool ForceRestart
    {
        get => CachedInstance.Alive?.forceRestart ?? false;
        set => CachedInstance.Alive?.forceRestart = value;
    }

    public static bool NotifyRestart
    {
        get => CachedInstance.Alive?.notifyRestart ?? false;
        set => CachedInstance.Alive?.notifyRestart = value;
    }

    /// <summary>A boot is about to begin: polling and mode changes hold still.</summary>
    public static bool PendingRestart
    {
        get => CachedInstance.Alive?.pendingRestart ?? false;
        set => CachedInstance.Alive?.pendingRestart = value;
    }

    /// <summary>The level that the shell loads when the front end is left.</summary>
    public static string LevelToLoad
    {
        get => CachedInstance.Alive?.levelToLoad ?? "";
        set => CachedInstance.Alive?.levelToLoad = value;
    }

    /// <summary>True for good from the first login on.</summary>
    public static bool LoadingServerData => CachedInstance.Alive?.loadingServerData ?? false;

    /// <summary>How long all boots together have waited for the login.</summary>
    public static float ServerBootTime => CachedInstance.Alive?.serverBootTime ?? 0;

    public static void OnBeginLoadServerData() => CachedInstance.Alive?.loadingServerData = true;

    public static void UpdateServerBootTime() => CachedInstance.Alive?.serverBootTime += Clock.Delta;

    public static void ShowDefaultCamera(bool state) => CachedInstance.Alive?.DefaultCamera.Alive?.Host.Active = state;

    /// <summary>Listens to <see cref="Log.Line"/> from the start until the boot takes it off.</summary>
    public static void OnHandleLogCallback(string text, string stack, LogKind kind) => Log.Note("flow", text);

    public void OnGameShellRestart() => forceRestart = notifyRestart = pendingRestart = false;

    [Callable]
    public void QuitGame() => LevelController.QuitGame();

    public void AwakePostBootComponents() => Awake(name => name is not (StoreHelperName or AdvertHelperName));

    public void AwakeChartboost() => Awake(name => name == AdvertHelperName);

    protected override void OnStarted()
    {
        Log.Line += OnHandleLogCallback;
        Core.Init();
        Window.StayAwake = true;
        InitInactivityTimeOut();
        Run(GameFlow.GameShell());
    }

    protected override void OnStep()
    {
        ServerErrorHandler.ShowUnheededError();
        GameFlow.RepairLostContent();
    }

    protected override void OnDestroyed()
    {
        Log.Line -= OnHandleLogCallback;
        base.OnDestroyed();
    }

    void Awake(Predicate<string> isWanted)
    {
        foreach (var go in PostBootObjects)
        {
            if (go != null && isWanted(go.Name))
                go.Active = true;
        }
    }
}
