using SDL;

namespace Dravon.Engine;

/// <summary>Reports what the window hears of mouse, keys and touch screen to <see cref="Input"/>.</summary>
static unsafe class InputEvents
{
    const ulong EchoNs = 25_000_000;

    // The system's fingers have arbitrary numbers; the game's are the lowest that are free.
    static readonly SDL_FingerID?[] FingerIds = new SDL_FingerID?[10];
    static (SDLButton Button, ulong AtNs) lastRelease;
    static (Rect Line, int Caret) typedPlace;

    // Buttons let go where the window did not hear it: SDL takes them for held still, and keeps back their next press.
    static SDL_MouseButtonFlags unheard;

    public static void Take(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION when e.motion.which != SDL3.SDL_TOUCH_MOUSEID:
                if (unheard != 0)
                    HearPresses();
                Input.SimulateMouse(Window.ToPicture(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP
                when e.button.which != SDL3.SDL_TOUCH_MOUSEID:
                TakeButton(e.button);
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                Input.SimulateWheel(e.wheel.y);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN or SDL_EventType.SDL_EVENT_FINGER_MOTION
                or SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                TakeFinger(e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                Input.SimulateKey(KeyOf(e.key), e.key.down);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                Input.SimulateText(e.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                Input.Compose(e.edit.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                Array.Clear(FingerIds);
                Input.SimulateFocusLoss();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EventType.SDL_EVENT_WINDOW_MOUSE_ENTER:
                NoticeReleases();
                break;
        }
    }

    /// <summary>Text arrives only while it is asked for; input methods open their lists beside the caret.</summary>
    public static void FollowTextEntry()
    {
        if (Window.Handle == null)
            return;

        var wanted = Window.TypedLine != null;
        var active = (bool)SDL3.SDL_TextInputActive(Window.Handle);
        if (wanted)
            TellTypedPlace(anew: !active);
        if (wanted && !active)
            SDL3.SDL_StartTextInput(Window.Handle);
        else if (active && !wanted)
            SDL3.SDL_StopTextInput(Window.Handle);
    }

    static void TellTypedPlace(bool anew)
    {
        var line = Window.FromPicture(Window.TypedPlace);
        var caret = (int)(Overlay.CaretX / SDL3.SDL_GetWindowPixelDensity(Window.Handle));
        if (typedPlace == (line, caret) && !anew)
            return;

        typedPlace = (line, caret);
        var area = new SDL_Rect { x = (int)line.X, y = (int)line.Y, w = (int)line.Width, h = (int)line.Height };
        SDL3.SDL_SetTextInputArea(Window.Handle, &area, caret);
    }

    static Key KeyOf(in SDL_KeyboardEvent e) => e.key switch
    {
        >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z and var letter => Key.A + (int)(letter - SDL_Keycode.SDLK_A),
        SDL_Keycode.SDLK_KP_ENTER => Key.Enter,
        _ => (Key)e.scancode,
    };

    static void TakeButton(in SDL_MouseButtonEvent e)
    {
        // Under some X11 window managers a very short click arrives twice. No hand presses again that fast.
        if (e.down && e.Button == lastRelease.Button && e.timestamp - lastRelease.AtNs < EchoNs)
            return;
        if (!e.down)
            lastRelease = (e.Button, e.timestamp);

        Input.SimulateMouse(Window.ToPicture(e.x, e.y));
        var button = (SDL_MouseButtonFlags)(1 << (e.button - 1));
        if (!e.down)
            SimulateButtons(button & unheard, down: true);
        unheard &= ~button;
        SimulateButtons(button, e.down);
    }

    static void NoticeReleases()
    {
        var held = SDL3.SDL_GetGlobalMouseState(null, null);
        SDL3.SDL_PumpEvents(); // a release that was on its way is heard

        // The click that brings the window to the front may have begun, so what was unheard stays so.
        unheard |= SDL3.SDL_GetMouseState(null, null) & ~held;
        SimulateButtons(unheard, down: false);
    }

    static void HearPresses()
    {
        var pressed = unheard & SDL3.SDL_GetGlobalMouseState(null, null);
        unheard &= ~pressed;
        SimulateButtons(pressed, down: true);
    }

    static void SimulateButtons(SDL_MouseButtonFlags buttons, bool down)
    {
        if (buttons.HasFlag(SDL_MouseButtonFlags.SDL_BUTTON_LMASK))
            Input.SimulateButton(MouseButton.Left, down);
        if (buttons.HasFlag(SDL_MouseButtonFlags.SDL_BUTTON_RMASK))
            Input.SimulateButton(MouseButton.Right, down);
        if (buttons.HasFlag(SDL_MouseButtonFlags.SDL_BUTTON_MMASK))
            Input.SimulateButton(MouseButton.Middle, down);
        if (buttons.HasFlag(SDL_MouseButtonFlags.SDL_BUTTON_X1MASK))
            Input.SimulateKey(Key.Escape, down);
    }

    static void TakeFinger(in SDL_TouchFingerEvent e)
    {
        // A track pad reports fingers too, but they are not on the picture.
        if (SDL3.SDL_GetTouchDeviceType(e.touchID) != SDL_TouchDeviceType.SDL_TOUCH_DEVICE_DIRECT)
            return;

        var begins = e.type == SDL_EventType.SDL_EVENT_FINGER_DOWN;
        var finger = Array.IndexOf(FingerIds, begins ? null : e.fingerID);
        if (finger < 0)
            return;

        var down = begins || e.type == SDL_EventType.SDL_EVENT_FINGER_MOTION;
        var place = new Vector2(e.x, e.y) * WindowSize();
        FingerIds[finger] = down ? e.fingerID : null;
        Input.SimulateFinger(finger, Window.ToPicture(place.X, place.Y), down);
    }

    static Vector2 WindowSize()
    {
        int width, height;
        SDL3.SDL_GetWindowSize(Window.Handle, &width, &height);
        return new(width, height);
    }
}
