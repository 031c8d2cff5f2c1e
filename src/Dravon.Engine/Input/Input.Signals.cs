/*
 * Queues what the devices report and applies it step by step to the state that the game reads from
 * Input. The Simulate methods and Compose only enqueue; Step clears the changes of the last step,
 * then passes signals in order to Apply, which picks a handler by kind. A handler that returns
 * false leaves its signal at the head of the queue, so that a change the game has yet to see is
 * not overwritten. The mouse also acts as finger 0, and as finger 1 too when mirrored.
 */
namespace Dravon.Engine;

// The real devices, tests and the driver all report here. What they report is seen from the next step on.
public static partial class Input
{
    static readonly Queue<Signal> Waiting = new(256);
    /// <summary>
    /// While pointerDown is set, the mouse holds finger 0 down. While turning is set, the right
    /// button turns a view and does not count as a hard press.
    /// </summary>
    static bool pointerDown, mirrored, turning;

    static bool PressesHard => Buttons[(int)MouseButton.Right].Down && !turning;

    /// <summary>Puts a finger down, moves it while it is down, or lifts it.</summary>
    public static void SimulateFinger(int finger, Vector2 position, bool down, bool hard = false) =>
        Waiting.Enqueue(new(Kind.Finger, finger, down, position, hard ? 1 : 0));

    public static void SimulateMouse(Vector2 position) => Waiting.Enqueue(new(Kind.Mouse, Position: position));

    public static void SimulateButton(MouseButton button, bool down) =>
        Waiting.Enqueue(new(Kind.Button, (int)button, down));

    public static void SimulateWheel(float notches) => Waiting.Enqueue(new(Kind.Wheel, Amount: notches));

    /// <remarks>A key that goes down again without having come up repeats.</remarks>
    public static void SimulateKey(Key key, bool down) => Waiting.Enqueue(new(Kind.Key, (int)key, down));

    /// <summary>Types into the open text line.</summary>
    public static void SimulateText(string text) => Waiting.Enqueue(new(Kind.Text, Text: text));

    public static void SimulateFocusLoss() => Waiting.Enqueue(new(Kind.FocusLoss));

    /// <summary>What an input method has gathered but not yet committed.</summary>
    internal static void Compose(string text) => Waiting.Enqueue(new(Kind.Composition, Text: text));

    /// <param name="stepsDue">
    /// Steps that run before the devices are read again, this one included. They share what has gathered, so that
    /// a hand keeps its speed when pictures are slow.
    /// </param>
    internal static void Step(float seconds, int stepsDue)
    {
        // Touches age before any signal is applied, so that JustChanged speaks of this step alone.
        OnPicture.BeginStep(seconds);
        foreach (ref var button in Buttons.AsSpan())
            button.Changed = false;
        foreach (ref var key in Keys.AsSpan())
            key.Changed = false;
        (Wheel, Turn, BackPressed) = (0, 0, false);

        var touched = Waiting.Count > 0 || OnPicture.Touches.Length > 0;
        IdleSeconds = touched ? 0 : IdleSeconds + seconds;

        // Rounded up, so that the last due step empties the queue unless a signal must wait: 7
        // signals over 3 steps go as 3, 2 and 2. stepsDue must be at least 1.
        var share = (Waiting.Count + stepsDue - 1) / stepsDue;
        while (share-- > 0 && Apply(Waiting.Peek()))
            Waiting.Dequeue();

        OnPicture.EndStep(Window.Asking, Window.Covers);
        if (OnPicture.Touches is [var first, ..])
            Window.TouchOverlay(first.Position, first.Phase);
    }

    /// <returns>False if it would undo what this step has yet to show; then it and all after it wait.</returns>
    static bool Apply(in Signal signal) => signal.Kind switch
    {
        Kind.Finger => OnPicture.Set(signal.Number, signal.Position, signal.Down, signal.Amount),
        Kind.Mouse => MovePointer(signal.Position),
        Kind.Button => PressButton(signal.Number, signal.Down),
        Kind.Wheel => TurnWheel(signal.Amount),
        Kind.Key => PressKey((Key)signal.Number, signal.Down),
        Kind.Text or Kind.Composition => Type(signal.Text, committed: signal.Kind == Kind.Text),
        Kind.FocusLoss => LoseFocus(),
    };

    static bool MovePointer(Vector2 position)
    {
        // If the finger has to wait, Mouse and Turn stay untouched, because the same signal is
        // applied again in the next step.
        if (pointerDown && !SetPointerFingers(position, down: true))
            return false;

        if (turning)
            Turn += position.X - Mouse.X;
        Mouse = position;
        return true;
    }

    static bool PressButton(int number, bool down)
    {
        if (Buttons[number].Down == down)
            return true;
        // A press and release that arrive together take two steps. Asking about finger 0 as well
        // ensures that SetPointerFingers below is not refused.
        if (Buttons[number].Changed || OnPicture.JustChanged(0))
            return false;

        // A release keeps the Taken of its press, so a click begun on a covered place stays hidden
        // from the game wherever it ends.
        Buttons[number] = new(down, Changed: true, Taken: down ? Window.Covers(Mouse) : Buttons[number].Taken);
        if (number == (int)MouseButton.Right)
            turning = down && !pointerDown && !Window.Asking && !Buttons[number].Taken && TurnsAt?.Invoke(Mouse) == true;

        // PressesHard depends on turning, which must be settled by now. If left goes up while
        // right still presses hard, finger 0 stays down.
        var touching = Buttons[(int)MouseButton.Left].Down || PressesHard;
        // Chosen only as the pointer comes down: letting go of Alt during a drag must not leave
        // finger 1 behind.
        if (touching && !pointerDown)
            mirrored = IsDown(Key.LeftAlt) || IsDown(Key.RightAlt);
        if (touching || pointerDown)
            SetPointerFingers(Mouse, touching);
        pointerDown = touching;
        return true;
    }

    static bool SetPointerFingers(Vector2 position, bool down)
    {
        var pressure = PressesHard ? 1 : 0;
        if (!OnPicture.Set(0, position, down, pressure))
            return false;

        // Mirrored through the centre: in a window of 800 by 600, (200, 100) gives (600, 500).
        if (mirrored)
            OnPicture.Set(1, new Vector2(Window.Width, Window.Height) - position, down, pressure);
        return true;
    }

    static bool TurnWheel(float notches)
    {
        if (!Window.Asking)
            Wheel += notches;
        return true;
    }

    static bool PressKey(Key key, bool down)
    {
        if ((int)key is <= 0 or >= KeyCount)
            return true;

        ref var state = ref Keys[(int)key];
        // Only a change meant for the game has to last a step. Keys that were taken may go down
        // and up within one, so typing is not held back.
        if (state.Changed && !state.Taken)
            return false;

        var fresh = state.Down != down;
        if (fresh)
            state = new(down, Changed: true, Taken: KeysAreTaken);
        if (!down)
            return true;

        if (Window.Asking)
        {
            // A question ignores repeats, whereas the text line below receives them, so a held key
            // goes on working there.
            if (fresh)
                Window.PressInQuestion(key);
        }
        else if (TextEntry.Current is { } entry)
        {
            entry.Press(key);
        }
        else if (fresh && key == Key.Escape)
        {
            BackPressed = true;
        }

        return true;
    }

    static bool Type(string text, bool committed)
    {
        Window.TypedLine?.Type(text, committed);
        return true;
    }

    static bool LoseFocus()
    {
        // A touch that has just begun must be seen before it is cancelled, so the loss of focus
        // waits a step.
        if (!OnPicture.CancelAll())
            return false;

        // Clearing leaves Changed false, so the game sees no release, and a late one from the
        // device is ignored as no change.
        Array.Clear(Buttons);
        Array.Clear(Keys);
        (pointerDown, turning) = (false, false);
        return true;
    }

    enum Kind
    {
        Finger,
        Mouse,
        Button,
        Wheel,
        Key,
        Text,
        Composition,
        FocusLoss,
    }

    /// <summary>
    /// Number is a finger, button or key depending on Kind; Amount is pressure for a finger and
    /// notches for the wheel.
    /// </summary>
    readonly record struct Signal(
        Kind Kind, int Number = 0, bool Down = false, Vector2 Position = default, float Amount = 0, string Text = "");
}
