using SDL;

namespace Dravon.Engine;

/// <summary>The game's one window.</summary>
public static unsafe partial class Window
{
    public static int Width => 540;

    public static int Height => 960;

    /// <summary>Null in a headless run.</summary>
    internal static SDL_Window* Handle => null;

    internal static Vector2 ToPicture(float windowX, float windowY) => new(windowX, Height - windowY);
}
