using SDL;
using static SDL.SDL3;

namespace Dravon.Engine;

/// <summary>The game's one window. In a headless run it still has a size.</summary>
public static unsafe partial class Window
{
    const int UsualWidth = 540, UsualHeight = 960;
    const float UsualDpi = 96;

    /// <summary>Width by height. Monitors that are sold as 21:9 have up to 2.39.</summary>
    const float Widest = 2.4f;

    /// <summary>Width by height: the shape that screens and fights are made for.</summary>
    public const float Narrowest = 9 / 16f;

    static Action? resized;

    /// <summary>Raised once the new size can be read.</summary>
    public static event Action Resized
    {
        add => resized += value;
        remove => resized -= value;
    }

    /// <summary>Pixels of the game's part, without the bars in a window that is still narrower or wider.</summary>
    public static int Width => Area.Width;

    public static int Height => Area.Height;

    public static float Dpi => Handle == null ? UsualDpi : UsualDpi * SDL_GetWindowDisplayScale(Handle);

    public static Display Display { get; private set; }

    /// <summary>Keeps the screen saver away.</summary>
    public static bool StayAwake
    {
        get;
        set
        {
            field = value;
            if (Handle != null)
                _ = value ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
        }
    }

    public static bool FullScreen
    {
        get => Handle != null && SDL_GetWindowFlags(Handle).HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);
        set
        {
            if (Display != Display.Window)
                return;

            if (value && HasLimits)
                SDL_SetWindowMaximumSize(Handle, 0, 0); // some window managers would hold it to that even now
            else if (value)
                SDL_RestoreWindow(Handle); // back from full screen, a maximised one would be too high for its title bar
            SDL_SetWindowFullscreen(Handle, value);
        }
    }

    /// <summary>The player or the game has asked for the end.</summary>
    public static bool QuitAsked { get; private set; }

    /// <summary>The game's part of the window's pixels, from the bottom left.</summary>
    internal static RectInt Area { get; private set; } = new(0, 0, UsualWidth, UsualHeight);

    internal static bool HasBars { get; private set; }

    /// <summary>Ends the program after this step.</summary>
    public static void Quit() => QuitAsked = true;

    /// <summary>Hands over the next picture once it is finished, even if it would not have been drawn.</summary>
    /// <returns>False if there is no display; nothing is handed over then.</returns>
    public static bool Capture(Action<Texture> taken)
    {
        Screen.Current?.Capture(taken);
        return Screen.Current != null;
    }

    /// <summary>Writes the next picture to a PNG file.</summary>
    /// <returns>False if there is no display.</returns>
    public static bool Screenshot(string file) => Capture(picture =>
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
            File.WriteAllBytes(file, picture.ToPng());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The screenshot {file} cannot be written", e);
        }
    });

    /// <summary>Lays the game's part into the middle of a window that has so many pixels now.</summary>
    internal static void Fit(int windowWidth, int windowHeight)
    {
        var width = Math.Clamp((int)MathF.Round(windowHeight * Widest), 1, Math.Max(windowWidth, 1));
        var height = Math.Clamp((int)MathF.Round(windowWidth / Narrowest), 1, Math.Max(windowHeight, 1));

        // Window managers round in their own way, and a bar of a pixel or two would look like a fault.
        if (windowWidth - width <= 2 && windowHeight - height <= 2)
            (width, height) = (Math.Max(windowWidth, 1), Math.Max(windowHeight, 1));

        var changed = (width, height) != (Width, Height);
        Area = new RectInt((windowWidth - width) / 2, (windowHeight - height) / 2, width, height);
        HasBars = (width, height) != (windowWidth, windowHeight);
        if (changed)
            TellResized();
    }

    /// <summary>Called last in each picture that is drawn.</summary>
    internal static void PaintOwnThings() => PaintOverlay();

    static partial void PaintOverlay();

    static void TellResized()
    {
        foreach (var handler in Delegate.EnumerateInvocationList(resized))
        {
            try
            {
                if (handler.Target is EngineObject { Gone: true })
                    resized -= handler;
                else
                    handler();
            }
            catch (Exception e)
            {
                Log.Error($"{handler.Target}: {handler.Method.Name}", e);
            }
        }
    }
}
