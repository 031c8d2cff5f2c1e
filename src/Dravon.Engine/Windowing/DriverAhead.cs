using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>
/// Loads the graphics driver on another core while the program starts. Nothing takes longer before the first picture,
/// and the window's library does it only when it makes the window.
/// </summary>
public static partial class DriverAhead
{
    const string X11 = "libX11.so.6", OpenGl = "libGL.so.1";

    static Task<nint>? loading;

    /// <summary>The earlier it is called, the more it spares. Where nobody can tell the driver, it does nothing.</summary>
    public static void Load()
    {
        // A thread of its own, because the pool would first have to be set up.
        if (OperatingSystem.IsLinux() && Window.UsesX11)
            loading = Task.Factory.StartNew(ConnectToScreen, TaskCreationOptions.LongRunning);
    }

    /// <summary>Once the window has the driver, nobody else needs to hold it.</summary>
    internal static void LetGo()
    {
        if (loading?.Result is { } display and not 0)
            _ = CloseDisplay(display);
        loading = null;
    }

    /// <summary>OpenGL loads a screen's driver when it is asked what that screen can do.</summary>
    /// <returns>The connection that keeps it loaded, or 0: then the window will tell what is wrong.</returns>
    static nint ConnectToScreen()
    {
        try
        {
            _ = InitThreads();
            Window.OutliveDisplayErrors();
            var display = OpenDisplay(0);
            if (display != 0)
                _ = QueryExtensions(display, DefaultScreen(display));
            return display;
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            return 0;
        }
    }

    [LibraryImport(X11, EntryPoint = "XInitThreads")]
    private static partial int InitThreads();

    [LibraryImport(X11, EntryPoint = "XOpenDisplay")]
    private static partial nint OpenDisplay(nint name);

    [LibraryImport(X11, EntryPoint = "XDefaultScreen")]
    private static partial int DefaultScreen(nint display);

    [LibraryImport(X11, EntryPoint = "XCloseDisplay")]
    private static partial int CloseDisplay(nint display);

    [LibraryImport(OpenGl, EntryPoint = "glXQueryExtensionsString")]
    private static partial nint QueryExtensions(nint display, int screen);
}
