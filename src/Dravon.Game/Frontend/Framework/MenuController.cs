namespace Dravon;

/// <summary>Runs the screens of the front end.</summary>
public sealed partial class MenuController : ResourceController<MenuController>
{
    /// <summary>The game is restarting: whatever the menus are doing is to be dropped.</summary>
    public bool IsPanicExit { get; private set; }

    public static void PanicExit() => CachedInstance.Alive?.IsPanicExit = true;

    public enum MenuModes
    {
        MainMenu,
    }
}
