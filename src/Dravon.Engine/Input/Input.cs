namespace Dravon.Engine;

/// <summary>What the player's fingers, mouse and keys do in this step.</summary>
public static partial class Input
{
    /// <summary>A second press that comes so soon, no further away than a hand trembles, belongs to a double click.</summary>
    public const float DoubleClickSeconds = 0.5f;

    /// <summary>So long the player gets to see that something has come up, and no press is meant for it yet.</summary>
    public const float FirstMoment = 0.8f;

    const int KeyCount = 256;

    static readonly Fingers OnPicture = new();
    static readonly Switch[] Buttons = new Switch[3];
    static readonly Switch[] Keys = new Switch[KeyCount];

    public static bool TouchSupported => true;

    public static bool PressureSupported => true;

    /// <summary>In the order in which the fingers came down. Good until the next step.</summary>
    public static ReadOnlySpan<Touch> Touches => OnPicture.Shown;

    /// <summary>Pixels from the bottom left.</summary>
    public static Vector2 Mouse { get; private set; }

    /// <summary>Notches turned in this step, positive away from the player.</summary>
    public static float Wheel { get; private set; }

    /// <summary>
    /// Asked as the right button goes down on a pixel: where it answers yes, the button turns a view. Elsewhere it is a
    /// finger that presses hard.
    /// </summary>
    public static Func<Vector2, bool>? TurnsAt { get; set; }

    /// <summary>Pixels to the right by which the button has turned the view in this step.</summary>
    public static float Turn { get; private set; }

    /// <summary>Escape or the mouse's back button went down in this step.</summary>
    public static bool BackPressed { get; private set; }

    /// <summary>Enter or Space went down in this step, and nothing is being typed.</summary>
    public static bool YesPressed => Pressed(Key.Enter) || Pressed(Key.Space);

    /// <summary>Since a device last reported anything, or a finger was down.</summary>
    internal static float IdleSeconds { get; private set; }

    internal static bool ShortcutHeld =>
        IsDown(Key.LeftCommand) || IsDown(Key.RightCommand)
        || ((IsDown(Key.LeftControl) || IsDown(Key.RightControl)) && !IsDown(Key.RightAlt)); // AltGr writes letters

    static bool KeysAreTaken => Window.Asking || TextEntry.Current != null;

    public static bool Held(MouseButton button) =>
        !Window.Asking && Buttons[(int)button] is { Down: true, Taken: false };

    public static bool Pressed(MouseButton button) => Held(button) && Buttons[(int)button].Changed;

    public static bool Released(MouseButton button) =>
        !Window.Asking && Buttons[(int)button] is { Down: false, Changed: true, Taken: false };

    public static bool Held(Key key) => !KeysAreTaken && Keys[(int)key] is { Down: true, Taken: false };

    public static bool Pressed(Key key) => Held(key) && Keys[(int)key].Changed;

    static bool IsDown(Key key) => Keys[(int)key].Down;

    internal static void Reset()
    {
        Waiting.Clear();
        OnPicture.Clear();
        Array.Clear(Buttons);
        Array.Clear(Keys);
        (Mouse, Wheel, Turn, TurnsAt, BackPressed) = (default, 0, 0, null, false);
        (pointerDown, mirrored, turning, IdleSeconds) = (false, false, false, 0);
    }

    /// <param name="Taken">The press went to a question or the text line, so the game never sees it.</param>
    record struct Switch(bool Down, bool Changed, bool Taken = false);
}
