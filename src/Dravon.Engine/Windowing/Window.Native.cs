using System.Runtime.InteropServices;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Dravon.Engine;

public static unsafe partial class Window
{
    const string Title = "Dravon", IconPath = "app/icon.png";
    const string LeftKey = "Window_Left", TopKey = "Window_Top", WidthKey = "Window_Width", HeightKey = "Window_Height";
    const string MaximisedKey = "Window_Maximised", FullScreenKey = "Window_FullScreen";
    const int LeastHeight = 480;

    /// <summary>The shape in which it first opens on a desktop that is wider than high.</summary>
    const float Usual = 16 / 10f;

    static SDL_GLContextState* context;

    /// <summary>Null without a display.</summary>
    internal static SDL_Window* Handle { get; private set; }

    /// <summary>Showing a picture waits for a monitor that beats about as the game steps.</summary>
    internal static bool MonitorSetsBeat { get; private set; }

    /// <summary>
    /// How long the monitor shows each picture, or 0 if it does not tell. Null where nobody waits for it.
    /// </summary>
    internal static double? MonitorSeconds { get; private set; }

    /// <summary>Another window has the keyboard.</summary>
    public static bool InBackground { get; internal set; }

    /// <summary>The session is an X11 one, so there is no need to look for another kind.</summary>
    internal static bool UsesX11 => IsSet("DISPLAY") && !IsSet("WAYLAND_DISPLAY");

    static bool IsMaximised => SDL_GetWindowFlags(Handle).HasFlag(SDL_WindowFlags.SDL_WINDOW_MAXIMIZED);

    /// <summary>
    /// The desktop keeps the window in the game's shape, neither too small nor too large. Under Wayland a window that is
    /// maximised or tiled would be held to that too, in a corner of its frame, and the desktop ends a program that then
    /// changes the limits.
    /// </summary>
    static bool HasLimits => SDL_GetCurrentVideoDriver() != "wayland";

    /// <summary>Says what the window will be, for those who need to know before it is open.</summary>
    internal static void Plan(LoopOptions options)
    {
        var (width, height) = options.PictureSize ?? (UsualWidth, UsualHeight);
        (Area, HasBars, Display) = (new RectInt(0, 0, width, height), false, options.Display);
    }

    /// <param name="fitDesktop">It opens as the player left it, or else nearly as high as the desktop.</param>
    /// <exception cref="IOException">There is no screen, or no OpenGL 3.3.</exception>
    internal static void Open(bool fitDesktop)
    {
        if (Display == Display.None)
            return;

        if (OperatingSystem.IsLinux())
            PassOverAbsentServices();
        if (Display == Display.Window && OperatingSystem.IsLinux())
            OutliveDisplayErrors();
        if (Display == Display.Offscreen && OperatingSystem.IsLinux())
            SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "offscreen"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8); // else a finger also clicks
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        Require(SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO));

        if (fitDesktop)
            Create(PlaceOnDesktop(), StateLeft());
        else
            Create(new() { x = Centred(0), y = Centred(0), w = Width, h = Height }, 0);
        var device = new GraphicsDevice(GL.GetApi(name => SDL_GL_GetProcAddress(name)));
        Machine.Graphics = device.Name;
        _ = new Screen(device);
        if (Display == Display.Window)
            NoticeShape();
    }

    internal static void Close()
    {
        Screen.Current?.Dispose();
        GraphicsDevice.Current?.Dispose();
        if (context != null)
            SDL_GL_DestroyContext(context);

        // A full screen is left only with the desktop's consent, and one that has ended never gives it. Then the window
        // goes with the program.
        if (Display != Display.None && !FullScreen)
        {
            SDL_DestroyWindow(Handle);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
        }

        context = null;
        Handle = null;
        resized = null;
        (Area, Display) = (new RectInt(0, 0, UsualWidth, UsualHeight), Display.None);
        HasBars = QuitAsked = StayAwake = MonitorSetsBeat = InBackground = false;
        MonitorSeconds = null;
    }

    /// <summary>Takes the events that have come since the last step.</summary>
    internal static void Pump()
    {
        if (Display != Display.Window)
            return;

        InputEvents.FollowTextEntry();
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            Take(e);
            InputEvents.Take(e);
        }
    }

    /// <summary>Shows the last step's picture, if it drew one.</summary>
    internal static void Show()
    {
        if (Display == Display.Window && Screen.Current is { HasPicture: true })
            SDL_GL_SwapWindow(Handle);
    }

    /// <summary>Not part of opening: nothing may come before the first picture that can come after it.</summary>
    internal static void Decorate()
    {
        DriverAhead.LetGo();
        if (HasLimits)
        {
            SDL_SetWindowMinimumSize(Handle, (int)(LeastHeight * Narrowest), LeastHeight);
            SDL_SetWindowAspectRatio(Handle, Narrowest, Widest);
            KeepOnDesktop();
        }

        if (Packaged.ReadBytes(IconPath) is not { } file || ImageFile.Decode(file) is not var (width, height, rows))
            return;

        ImageFile.Flip(rows, height);
        fixed (byte* first = rows)
        {
            var surface =
                SDL_CreateSurfaceFrom(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888, (nint)first, width * 4);
            SDL_SetWindowIcon(Handle, surface);
            SDL_DestroySurface(surface);
        }
    }

    /// <summary>X11's library ends the program at the first error, such as a broken driver's, before we can say why.</summary>
    internal static void OutliveDisplayErrors()
    {
        if (!NativeLibrary.TryLoad("libX11.so.6", out var library))
            return;

        var setHandler = (delegate* unmanaged<delegate* unmanaged<nint, nint, int>, nint>)NativeLibrary.GetExport(
            library, "XSetErrorHandler");
        setHandler(&GoOn);

        [UnmanagedCallersOnly]
        static int GoOn(nint display, nint error) => 0; // the call that caused it fails, and tells its caller
    }

    /// <summary>From the window's own units, which count from the top left, to pixels of the game area.</summary>
    internal static Vector2 ToPicture(float windowX, float windowY)
    {
        int width, height;
        SDL_GetWindowSizeInPixels(Handle, &width, &height);
        var density = SDL_GetWindowPixelDensity(Handle);
        return new Vector2(windowX * density - Area.X, height - windowY * density - Area.Y);
    }

    /// <summary>The way back, for a box: its top left corner and its size in the window's own units.</summary>
    internal static Rect FromPicture(Rect place)
    {
        int width, height;
        SDL_GetWindowSizeInPixels(Handle, &width, &height);
        var density = SDL_GetWindowPixelDensity(Handle);
        return new((place.X + Area.X) / density, (height - place.YMax - Area.Y) / density,
            place.Width / density, place.Height / density);
    }

    /// <summary>Says why the game cannot start. It needs no window, and blocks until the player has read it.</summary>
    public static void Apologise(string text)
    {
        Console.Error.WriteLine(text); // there may be no screen for the box
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, Title, text, null);
    }

    static void Require(bool done)
    {
        if (!done)
            throw new IOException(SDL_GetError());
    }

    /// <summary>Searching for what the session does not have would hold up the first picture.</summary>
    static void PassOverAbsentServices()
    {
        const string BusAddress = "DBUS_SESSION_BUS_ADDRESS";
        if (UsesX11)
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11,wayland"u8);

        // Where it finds no message bus, the bus's library runs a program to start one.
        var usualBus = Path.Join(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR"), "bus");
        if (!IsSet(BusAddress) && !Path.Exists(usualBus))
            _ = SDL_setenv_unsafe(BusAddress, "disabled:", overwrite: 0);
    }

    static bool IsSet(string variable) => Environment.GetEnvironmentVariable(variable) is { Length: > 0 };

    static SDL_WindowFlags StateLeft() =>
        (Prefs.GetInt(MaximisedKey) != 0 ? SDL_WindowFlags.SDL_WINDOW_MAXIMIZED : 0)
        | (Prefs.GetInt(FullScreenKey) != 0 ? SDL_WindowFlags.SDL_WINDOW_FULLSCREEN : 0);

    /// <summary>That of the loose window, which a maximised one goes back to, on the monitor where it was left.</summary>
    static SDL_Rect PlaceOnDesktop()
    {
        SDL_Rect left = new()
        {
            x = Prefs.GetInt(LeftKey),
            y = Prefs.GetInt(TopKey),
            w = Prefs.GetInt(WidthKey),
            h = Prefs.GetInt(HeightKey),
        };
        var isKnown = Prefs.Has(LeftKey);
        var monitor = isKnown ? SDL_GetDisplayForRect(&left) : SDL_GetPrimaryDisplay();
        var desktop = RoomOn(monitor);
        var usual = EasySize(desktop);
        var (width, height) = left.w > 0 && left.h > 0 ? (left.w, left.h) : usual;

        // Left on a larger desktop, it keeps its shape. There must be room for what the desktop does not tell of.
        if (width > desktop.w || height > desktop.h)
        {
            var share = MathF.Min((float)usual.Height / height, 0.9f * desktop.w / width);
            (width, height) = ((int)(width * share), (int)(height * share));
        }

        height = Math.Max(height, LeastHeight);
        width = Math.Max(width, (int)MathF.Round(height * Narrowest));

        // One that filled its monitor has left no more than which monitor that was. So has one under Wayland, as that
        // monitor's corner: there X11 would put the title bar above the screen.
        var fits = isKnown && StateLeft() == 0 && left.x >= desktop.x && left.x + width <= desktop.x + desktop.w
            && left.y > desktop.y && left.y + height <= desktop.y + desktop.h;
        var middle = Centred(monitor);
        return new() { x = fits ? left.x : middle, y = fits ? left.y : middle, w = width, h = height };
    }

    /// <summary>What the desktop leaves free. One that is switched off has no room, and then the main one counts.</summary>
    static SDL_Rect RoomOn(SDL_DisplayID monitor)
    {
        SDL_Rect room;
        return (SDL_GetDisplayUsableBounds(monitor, &room) && room.h > 0)
            || SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &room)
            ? room
            : new() { w = UsualWidth, h = UsualHeight };
    }

    /// <summary>In the middle of a monitor, and of the main one for 0.</summary>
    static int Centred(SDL_DisplayID monitor) => (int)SDL_WINDOWPOS_CENTERED_DISPLAY(monitor);

    /// <summary>Wide on a wide desktop, and upright on a tall one.</summary>
    static (int Width, int Height) EasySize(SDL_Rect desktop)
    {
        var height = EasyHeight(desktop.h);
        return desktop.w < desktop.h
            ? ((int)MathF.Round(height * Narrowest), height)
            : (Math.Min((int)MathF.Round(height * Usual), desktop.w * 9 / 10), height);
    }

    /// <summary>Leaves room for the title bar, and makes the width a whole number.</summary>
    static int EasyHeight(int desktopHeight) => desktopHeight * 9 / 10 / 16 * 16;

    /// <summary>The window keeps within its shapes, so a side that is dragged could push its foot off the screen.</summary>
    static void KeepOnDesktop()
    {
        if (FullScreen)
            return;

        var desktop = RoomOn(SDL_GetDisplayForWindow(Handle));
        if (!HasLimits)
        {
            int windowHeight;
            SDL_GetWindowSize(Handle, null, &windowHeight);
            if (windowHeight > desktop.h)
                SDL_SetWindowSize(Handle, EasySize(desktop).Width, EasySize(desktop).Height);
            return;
        }

        if (IsMaximised)
        {
            SDL_SetWindowMaximumSize(Handle, 0, 0); // the desktop knows, and without a frame there is more room
            return;
        }

        int top = 0, left = 0, bottom = 0, right = 0;
        SDL_GetWindowBordersSize(Handle, &top, &left, &bottom, &right);

        // Windows holds a maximised one to this as well, with its frame beyond the screen's sides.
        if (OperatingSystem.IsWindows())
            (top, left, bottom, right) = (top - bottom, 0, 0, 0);
        var height = Math.Max(desktop.h - top - bottom, LeastHeight);
        var width = Math.Max(desktop.w - left - right, (int)(height * Narrowest));

        // Setting it also puts the window where it is, which under Wine is still the place of a minimised one.
        int widest, highest;
        SDL_GetWindowMaximumSize(Handle, &widest, &highest);
        if ((width, height) != (widest, highest))
            SDL_SetWindowMaximumSize(Handle, width, height);
    }

    static void Create(SDL_Rect place, SDL_WindowFlags state)
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG); // for macOS
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_ALPHA_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);

        var flags = Display == Display.Window
            ? SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY
            : SDL_WindowFlags.SDL_WINDOW_HIDDEN;
        var wishes = SDL_CreateProperties();
        SDL_SetStringProperty(wishes, SDL_PROP_WINDOW_CREATE_TITLE_STRING, Title);
        SDL_SetNumberProperty(wishes, SDL_PROP_WINDOW_CREATE_X_NUMBER, place.x);
        SDL_SetNumberProperty(wishes, SDL_PROP_WINDOW_CREATE_Y_NUMBER, place.y);
        SDL_SetNumberProperty(wishes, SDL_PROP_WINDOW_CREATE_WIDTH_NUMBER, place.w);
        SDL_SetNumberProperty(wishes, SDL_PROP_WINDOW_CREATE_HEIGHT_NUMBER, place.h);
        SDL_SetNumberProperty(
            wishes, SDL_PROP_WINDOW_CREATE_FLAGS_NUMBER, (long)(flags | state | SDL_WindowFlags.SDL_WINDOW_OPENGL));
        Handle = SDL_CreateWindowWithProperties(wishes);
        SDL_DestroyProperties(wishes);
        Require(Handle != null);
        context = SDL_GL_CreateContext(Handle);
        Require(context != null);
    }

    static void NoticeShape()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(Handle, &width, &height);
        Fit(width, height);

        // A processor that draws has no time to wait for the monitor.
        var waits = !GraphicsDevice.Current!.IsSoftware;
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Handle));
        var rate = mode != null ? mode->refresh_rate : 0;
        MonitorSetsBeat = SDL_GL_SetSwapInterval(waits ? 1 : 0) && waits && rate is >= 58 and <= 62;
        MonitorSeconds = waits ? rate > 0 ? 1 / rate : 0 : null;
    }

    static void Take(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                Quit();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                GameLoop.SetPaused(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                GameLoop.SetPaused(false);
                if (!FullScreen) // which a maximised one comes back from as it was
                    Prefs.Set(MaximisedKey, e.Type == SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED ? 1 : 0);
                KeepOnDesktop();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED:
                NoticeShape();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED:
                KeepOnDesktop();
                NoticeShape();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                // A script goes on, whatever its spectator does meanwhile.
                InBackground = e.Type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST && !Clock.IsSet;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOVED:
                Prefs.Set(LeftKey, e.window.data1);
                Prefs.Set(TopKey, e.window.data2);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESIZED when !FullScreen && !IsMaximised:
                Prefs.Set(WidthKey, e.window.data1);
                Prefs.Set(HeightKey, e.window.data2);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN or SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN:
                Prefs.Set(FullScreenKey, e.Type == SDL_EventType.SDL_EVENT_WINDOW_ENTER_FULLSCREEN ? 1 : 0);
                KeepOnDesktop();
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED when !e.adevice.recording:
                Mixer.NoticeNewDevice();
                break;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_REMOVED when !e.adevice.recording:
                Mixer.NoticeLostDevice();
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when e.key.key == SDL_Keycode.SDLK_F11 && !e.key.repeat:
                FullScreen = !FullScreen;
                break;
        }
    }
}
