namespace Dravon;

/// <summary>Runs the screens of the front end.</summary>
public sealed partial class MenuController : ResourceController<MenuController>
{
    public enum MenuModes
    {
        MainMenu,
        NoMode = 40,
    }

    MenuModes mode = MenuModes.NoMode;
    bool menuRunning;

    public static float SpinnerVisDelay { get; set; }

    public static bool MenuRunning => CachedInstance.Alive?.menuRunning ?? false;

    /// <summary>The game is restarting: whatever the menus are doing is to be dropped.</summary>
    public bool IsPanicExit { get; private set; }

    public static void PanicExit()
    {
        CachedInstance.Alive?.IsPanicExit = true;
        Activate(false);
    }

    public static void Activate(bool state) => CachedInstance.Alive?.menuRunning = state;

    public static MenuModes GetMode() => Instance.mode;

    public static Steps SetFrontendInitialMode()
    {
        Instance.mode = MenuModes.MainMenu;
        yield break;
    }

    public static Steps UnloadScenes(bool destroy)
    {
        yield break;
    }

    public static void OnBeginBootFlow()
    {
    }

    protected override void OnStarted() => EventManager.BroadcastEvent("OnSceneReady", this);
}
