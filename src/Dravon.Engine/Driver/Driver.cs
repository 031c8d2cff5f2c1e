namespace Dravon.Engine;

/// <summary>
/// Plays the game from outside, through touches and keys only. Waits count game time, so a headless run goes as
/// fast as it can. What fails throws a <see cref="DriverException"/>.
/// </summary>
/// <param name="pictures">The folder for screenshots.</param>
public sealed partial class Driver(LoopSession loop, string pictures = ".")
{
    public const float PatienceSeconds = 30;

    const int StepsToAnswer = 4; // touches are reported a step late, and handlers often start routines

    const int MostLeads = 100;
    const float LongPatienceSeconds = 360, GlanceSeconds = 0.4f, ChaseShare = 0.1f;

    MouseButton? heldButton;

    static Driver() => GameLoop.OnReset(() => (Locate, Touchable) = (null, null));

    /// <summary>Set by the game: where an element of this name can be touched now, in pixels.</summary>
    public static Func<string, Rect?>? Locate { get; set; }

    /// <summary>Set by the game: the names of all that can be touched now, to tell a script's author.</summary>
    public static Func<IEnumerable<string>>? Touchable { get; set; }

    public bool Sees(string name) => Find(name) != null;

    /// <summary>Waits until the element can be touched and stands still, then taps its middle.</summary>
    public void Tap(string name) => Touch(Reach(name), 0);

    /// <summary>Shares of the picture, from the bottom left.</summary>
    public void Tap(float x, float y) => Touch(ToPixels(x, y), 0);

    /// <summary>In pixels, and at once: also what does not stand still, or goes away in a moment.</summary>
    public void TapAt(Vector2 pixel) => Touch(pixel, 0);

    public void Hold(string name, float seconds) => Touch(Reach(name), seconds);

    public void Drag(string from, string to, float seconds = 0.3f) => Slide(Reach(from), Reach(to), seconds);

    /// <summary>Shares of the picture, from the bottom left. The finger leaves at full speed.</summary>
    public void Drag(Vector2 from, Vector2 to, float seconds = 0.3f) =>
        Slide(ToPixels(from.X, from.Y), ToPixels(to.X, to.Y), seconds);

    /// <summary>Puts a mouse button down on the element, and keeps it down until <see cref="Release"/>.</summary>
    public void Press(string name, MouseButton button = MouseButton.Left) => PressAt(Reach(name), button);

    /// <summary>Shares of the picture, from the bottom left.</summary>
    public void Press(float x, float y, MouseButton button = MouseButton.Left) => PressAt(ToPixels(x, y), button);

    /// <summary>Moves the pointer there in a straight line, whether or not a button is down.</summary>
    public void Move(string name, float seconds = 0.3f) => MoveTo(Reach(name), seconds);

    /// <summary>Shares of the picture, from the bottom left. With no time it takes one step.</summary>
    public void Move(float x, float y, float seconds = 0.3f) => MoveTo(ToPixels(x, y), seconds);

    public void Release()
    {
        Input.SimulateButton(heldButton ?? throw new DriverException("no button is down"), down: false);
        heldButton = null;
        Pass(StepsToAnswer);
    }

    /// <summary>Taps whichever of the leads comes up, the first before the others, until the goal does.</summary>
    public void Follow(IReadOnlyList<string> leads, string goal)
    {
        for (var taps = 0; !Sees(goal); taps++)
        {
            if (taps > MostLeads)
                throw new DriverException($"{MostLeads} leads have not led to \"{goal}\"");

            WaitUntil(() => Sees(goal) || leads.Any(Sees), $"a lead to \"{goal}\"", LongPatienceSeconds);
            Wait(GlanceSeconds);
            if (!Sees(goal) && leads.Select(Find).FirstOrDefault(place => place != null) is { } lead)
                Touch(lead.Center, 0);
        }
    }

    /// <summary>Holds the button down, and moves after the quarry whenever it is to be seen, until the goal is.</summary>
    public void Chase(string quarry, string goal)
    {
        PressAt(Find(quarry)?.Center ?? ToPixels(0.5f, 0.2f), MouseButton.Left);
        WaitUntil(
            () =>
            {
                if (Find(quarry) is { } place)
                    Input.SimulateMouse(Vector2.Lerp(Input.Mouse, place.Center, ChaseShare));
                return Sees(goal);
            },
            $"\"{goal}\"", LongPatienceSeconds);
        Release();
    }

    /// <summary>Nothing steps until <see cref="Restore"/>; only <see cref="Skip"/> lets time pass.</summary>
    public void Minimise() => loop.Pause(true);

    public void Restore()
    {
        loop.Pause(false);
        Pass(StepsToAnswer);
    }

    /// <summary>Moves the calendar of game and server on at once. The game's own seconds stay where they are.</summary>
    public void Skip(TimeSpan time)
    {
        Clock.Skip(time);
        if (GameLoop.Paused)
            GameLoop.Idle();
        else
            Pass(StepsToAnswer);
    }

    /// <summary>The player sets the machine's clock on, or back by a negative time.</summary>
    public void AdjustClock(TimeSpan change)
    {
        Clock.Adjust(change);
        Pass(StepsToAnswer);
    }

    /// <summary>Turns the mouse wheel over a point given in shares of the picture.</summary>
    public void Wheel(float notches, float x = 0.5f, float y = 0.5f)
    {
        Input.SimulateMouse(ToPixels(x, y));
        Pass(1); // what the wheel does depends on what the pointer is over
        Input.SimulateWheel(notches);
        Pass(StepsToAnswer);
    }

    /// <summary>Turns two fingers about the middle of the picture, anticlockwise.</summary>
    public void Twist(float degrees, float seconds = 0.5f)
    {
        var steps = Math.Max(StepsIn(seconds), 1);
        for (var i = 0; i <= steps + 1; i++)
        {
            var (sin, cos) = MathF.SinCos(degrees * Maths.DegToRad * Math.Min(i, steps) / steps);
            var arm = new Vector2(cos, sin) * Window.Width / 4;
            Input.SimulateFinger(0, ToPixels(0.5f, 0.5f) + arm, down: i <= steps);
            Input.SimulateFinger(1, ToPixels(0.5f, 0.5f) - arm, down: i <= steps);
            Pass(1);
        }

        Pass(StepsToAnswer);
    }

    /// <summary>Types into the open text line and presses Enter.</summary>
    public void Type(string text)
    {
        Input.SimulateText(text);
        Pass(1);
        Strike(Key.Enter);
    }

    public void Back() => Strike(Key.Escape);

    public void Yes() => Strike(Key.Enter);

    public void Wait(float seconds) => Pass(StepsIn(seconds));

    public void WaitFor(string name, float seconds = PatienceSeconds) =>
        WaitUntil(() => Sees(name), $"\"{name}\"", seconds);

    public void WaitGone(string name, float seconds = PatienceSeconds) =>
        WaitUntil(() => !Sees(name), $"\"{name}\" to close", seconds);

    /// <param name="what">For the message if it does not come.</param>
    public void WaitUntil(Func<bool> done, string what, float seconds = PatienceSeconds)
    {
        if (loop.StepUntil(done, StepsIn(seconds)))
            return;

        var touchable = string.Join(", ", (Touchable?.Invoke() ?? []).Distinct().Select(name => $"\"{name}\""));
        Screenshot("failed.png");
        throw new DriverException($"Waited {seconds} s in vain for {what}. Touchable instead: {touchable}");
    }

    /// <summary>Takes one more step and saves its picture. Without a graphics device there is none.</summary>
    public void Screenshot(string file) => loop.Screenshot(Path.Combine(pictures, file));

    static Rect? Find(string name) => Window.Asking ? Window.LocateAnswer(name) : Locate?.Invoke(name);

    static int StepsIn(float seconds) => (int)MathF.Round(seconds * Clock.Rate);

    static Vector2 ToPixels(float x, float y) => new(x * Window.Width, y * Window.Height);

    void Pass(int steps) => loop.StepUntil(() => false, steps);

    Vector2 Reach(string name)
    {
        // Something that pulses never stands quite still, but its middle does.
        Vector2? before = null;
        WaitUntil(
            () =>
            {
                var (last, now) = (before, Find(name)?.Center);
                before = now;
                return now != null && last != null && Vector2.Distance(now.Value, last.Value) < 0.5f
                    && !Window.IsTooEarly(now.Value);
            },
            $"\"{name}\"");
        return before!.Value;
    }

    void Touch(Vector2 at, float seconds)
    {
        Input.SimulateFinger(0, at, down: true);
        Pass(Math.Max(StepsIn(seconds), 2));
        Input.SimulateFinger(0, at, down: false);
        Pass(StepsToAnswer);
    }

    void PressAt(Vector2 at, MouseButton button)
    {
        if (heldButton != null)
            throw new DriverException("a button is down already");

        heldButton = button;
        Input.SimulateMouse(at);
        Input.SimulateButton(button, down: true);
        Pass(2);
    }

    void MoveTo(Vector2 to, float seconds)
    {
        var (from, steps) = (Input.Mouse, Math.Max(StepsIn(seconds), 1));
        for (var i = 1; i <= steps; i++)
        {
            Input.SimulateMouse(Vector2.Lerp(from, to, (float)i / steps));
            Pass(1);
        }
    }

    void Slide(Vector2 from, Vector2 to, float seconds)
    {
        var steps = Math.Max(StepsIn(seconds), 1);
        for (var i = 0; i <= steps; i++)
        {
            Input.SimulateFinger(0, Vector2.Lerp(from, to, (float)i / steps), down: true);
            Pass(1);
        }

        Input.SimulateFinger(0, to, down: false);
        Pass(StepsToAnswer);
    }

    void Strike(Key key)
    {
        Input.SimulateKey(key, down: true);
        Pass(1);
        Input.SimulateKey(key, down: false);
        Pass(StepsToAnswer);
    }
}
