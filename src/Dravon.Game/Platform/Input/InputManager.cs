namespace QOR;

/// <summary>
/// Turns the engine's touches into one history for each finger. Answers are one step late, so that a pause of the
/// hand can be smoothed with the sample after it. With touches switched off, the mouse answers instead.
/// </summary>
/// <remarks>Everybody asks the class. Its one instance is only there to be stepped.</remarks>
[StepOrder(-900)]
public sealed partial class InputManager : MonoSingletonAuto<InputManager>
{
    const int MouseFinger = 99;

    static readonly List<TouchInformation> Histories = [];
    static readonly Stack<TouchInformation> IdleHistories = [];
    static readonly List<InputTouch> Gathered = [];
    static readonly List<int> UsedFingerIDs = [];

    static Vector3 currMousePosition;
    static Vector3 lastMousePosition;
    static Vector3 startPosition;

    static InputManager() => GameLoop.OnReset(() =>
    {
        Histories.Clear();
        UsedFingerIDs.Clear();
        currMousePosition = lastMousePosition = startPosition = default;
        (UseTouches, Orientation, GatherTouchesEvent) = (false, default, null);
    });

    /// <summary>Supplies further touches for each step.</summary>
    public static event Func<List<InputTouch>?>? GatherTouchesEvent;

    public static bool UseTouches { get; set; }

    public static bool TouchControlsEnabled => Input.TouchSupported && UseTouches;

    public static bool TouchPressureAvailable => Input.PressureSupported;

    public static ScreenOrientation Orientation { get; private set; }

    public static int TouchCount
    {
        get
        {
            if (!TouchControlsEnabled)
                return !MouseIs(Input.Held, 0) ? 0 : Input.Held(Key.LeftAlt) || Input.Held(Key.RightAlt) ? 2 : 1;

            var count = 0;
            foreach (var history in Histories)
                count += history.ReadIndex >= 0 ? 1 : 0;
            return count;
        }
    }

    /// <summary>With the fingers that are too new to be reported.</summary>
    public static int TouchCountRaw => TouchControlsEnabled ? Histories.Count : TouchCount;

    static Vector3 Mouse => new(Input.Mouse, 0);

    /// <returns>-1 if there is no such touch.</returns>
    public static int FingerID(int index) => TouchControlsEnabled ? At(index)?.FingerID ?? -1 : index;

    /// <returns>-1 if that finger is not down.</returns>
    public static int FingerIndex(int fingerId)
    {
        for (var i = 0; i < Histories.Count; i++)
        {
            if (Histories[i].FingerID == fingerId)
                return i;
        }

        return -1;
    }

    /// <summary>A touch anywhere, or a key that stands for it where there is nothing to choose.</summary>
    public static bool GoesOn => TouchBegan(0) || Input.BackPressed || Input.YesPressed;

    public static bool TouchBegan(int index) =>
        TouchControlsEnabled ? At(index)?.TouchBegan == true : MouseIs(Input.Pressed, index);

    public static bool TouchEnded(int index) =>
        TouchControlsEnabled ? At(index)?.TouchEnded == true : MouseIs(Input.Released, index);

    public static bool TouchActive(int index) =>
        TouchControlsEnabled ? At(index)?.TouchActive == true : MouseIs(Input.Held, index);

    /// <summary>Where touch 0 began, whatever the index; the mouse's place while there is none.</summary>
    public static Vector3 TouchStartPosition(int index) => startPosition;

    public static Vector3 TouchPosition(int index)
    {
        if (TouchControlsEnabled)
            return At(index)?.Position ?? currMousePosition;

        return index == 0 ? currMousePosition : new Vector3(Window.Width, Window.Height, 0) - currMousePosition;
    }

    public static Vector3 AverageTouchPosition()
    {
        var sum = Vector3.Zero;
        for (var i = 0; i < Histories.Count; i++)
            sum += TouchPosition(i);
        return sum / int.Max(Histories.Count, 1);
    }

    /// <summary>Pixels a second.</summary>
    public static Vector3 TouchVelocity(int index)
    {
        if (TouchControlsEnabled)
            return At(index)?.Velocity ?? Vector3.Zero;

        return index == 0 ? (currMousePosition - lastMousePosition) / Clock.UnscaledDelta : Vector3.Zero;
    }

    public static float TouchPressure(int index)
    {
        if (TouchControlsEnabled)
            return At(index)?.TouchPressure ?? 0;

        return MouseIs(Input.Held, index) && Input.Held(Key.RightAlt) ? 1 : 0;
    }

    public static float TouchPressureMax(int index) => TouchControlsEnabled ? At(index)?.TouchPressureMax ?? 1 : 1;

    /// <summary>Claims a finger, for as long as it stays down.</summary>
    public static void LogUsedFingerID(int fingerID) => UsedFingerIDs.AddUnique(fingerID);

    public static bool GetIsUsedFingerID(int fingerID) => UsedFingerIDs.Contains(fingerID);

    protected override void OnEnabled() => lastMousePosition = Mouse;

    protected override void OnStep()
    {
        if (TouchControlsEnabled)
        {
            GatherTouches();
            MatchHistoriesToTouches();
            RefreshHistories();
        }
        else if (!MouseIs(Input.Held, 0))
        {
            UsedFingerIDs.Clear();
        }

        (lastMousePosition, currMousePosition) = (currMousePosition, Mouse);
        if (TouchBegan(0))
            startPosition = TouchPosition(0);
        else if (!TouchActive(0))
            startPosition = currMousePosition;

        // A window is never upside down: its shape is all there is to know.
        Orientation = Window.Width > Window.Height ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait;
    }

    static TouchInformation? At(int index) => (uint)index < Histories.Count ? Histories[index] : null;

    static bool MouseIs(Func<MouseButton, bool> state, int index) =>
        Enum.IsDefined((MouseButton)index) && state((MouseButton)index);

    static void GatherTouches()
    {
        Gathered.Clear();
        foreach (var touch in Input.Touches)
            Gathered.Add(new InputTouch(touch));

        // The engine makes a finger of the mouse itself. This is for a button that it reports without one.
        var lifted = Input.Released(MouseButton.Left) && FingerIndex(MouseFinger) >= 0;
        if (Gathered.Count == 0 && (Input.Held(MouseButton.Left) || lifted))
        {
            var moved = Input.Pressed(MouseButton.Left) ? Vector2.Zero : (Mouse - currMousePosition).XY;
            var phase = Input.Pressed(MouseButton.Left) ? TouchPhase.Began
                : Input.Released(MouseButton.Left) ? TouchPhase.Ended
                : moved.Length() > 0.001f ? TouchPhase.Moved : TouchPhase.Stationary;
            Gathered.Add(new InputTouch(MouseFinger, Input.Mouse, moved, Clock.UnscaledDelta, phase));
        }

        if (GatherTouchesEvent?.Invoke() is { } more)
            Gathered.AddRange(more);
    }

    static int GatheredIndex(int fingerId)
    {
        for (var i = 0; i < Gathered.Count; i++)
        {
            if (Gathered[i].FingerId == fingerId)
                return i;
        }

        return -1;
    }

    static void MatchHistoriesToTouches()
    {
        for (var i = Histories.Count - 1; i >= 0; i--)
        {
            if (!Histories[i].TouchEnded || GatheredIndex(Histories[i].FingerID) >= 0)
                continue;

            IdleHistories.Push(Histories[i]);
            Histories.RemoveAt(i);
        }

        foreach (var touch in Gathered)
        {
            if (FingerIndex(touch.FingerId) >= 0)
                continue;

            var history = IdleHistories.TryPop(out var idle) ? idle : new TouchInformation();
            Histories.Add(history.Begin(touch.FingerId));
        }

        for (var i = 0; Histories.Count == Gathered.Count && i < Histories.Count - 1; i++)
        {
            if (FingerIndex(Gathered[i].FingerId) is var at && at > i)
                Histories.Swap(i, at);
        }
    }

    static void RefreshHistories()
    {
        foreach (var history in Histories)
        {
            if (GatheredIndex(history.FingerID) is >= 0 and var at)
                history.Refresh(Gathered[at]);
            else
                history.RunOut();
        }

        UsedFingerIDs.RemoveAll(static finger => At(FingerIndex(finger))?.TouchActive != true);
    }

    /// <summary>One finger as it was reported in one step.</summary>
    public readonly record struct InputTouch(
        int FingerId,
        Vector2 Position,
        Vector2 DeltaPosition,
        float DeltaTime,
        TouchPhase Phase,
        float Pressure = 0,
        float MaximumPossiblePressure = 1)
    {
        public InputTouch(Touch touch)
            : this(
                touch.Finger,
                touch.Position,
                touch.Moved,
                touch.Seconds,
                touch.Phase,
                touch.Pressure,
                touch.MaxPressure)
        {
        }
    }
}
