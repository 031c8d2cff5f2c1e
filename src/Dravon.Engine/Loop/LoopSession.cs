namespace Dravon.Engine;

/// <summary>A run of the loop that its owner steps by hand, on a clock that moves only with the steps.</summary>
public sealed class LoopSession : IDisposable
{
    bool ended;

    internal LoopSession()
    {
    }

    /// <summary>Draws so often while it steps, as a window would. With 0 only when it is asked to.</summary>
    public int StepsPerPicture { get; set; }

    /// <summary>Takes each step by calling what it is given, to measure it.</summary>
    public Action<Action>? Watch { get; set; }

    bool PictureIsDue => StepsPerPicture > 0 && Clock.Frame % StepsPerPicture == 0;

    public void Step(int count = 1, float seconds = 1f / Clock.Rate)
    {
        ObjectDisposedException.ThrowIf(ended, this);
        for (var i = 0; i < count; i++)
            Advance(seconds, drawn: PictureIsDue || (i == count - 1 && Window.Display == Display.Window));
    }

    /// <summary>Takes one step and answers its picture, which is blank without a display.</summary>
    public Texture Picture()
    {
        var picture = new Texture(Window.Width, Window.Height);
        Window.Capture(taken => picture = taken);
        Step();
        return picture;
    }

    /// <summary>Takes one step and writes its picture to a PNG file.</summary>
    /// <returns>False, with nothing written, if there is no display.</returns>
    public bool Screenshot(string file)
    {
        var possible = Window.Screenshot(file);
        Step();
        return possible;
    }

    /// <returns>False if it is still not done after <paramref name="most"/> steps.</returns>
    public bool StepUntil(Func<bool> done, int most = 3600, float seconds = 1f / Clock.Rate)
    {
        ObjectDisposedException.ThrowIf(ended, this);
        for (var i = 0; i < most; i++)
        {
            if (done())
                return true;

            Advance(seconds, drawn: PictureIsDue);
        }

        return done();
    }

    /// <summary>As if the player had minimised the window, or brought it back.</summary>
    public void Pause(bool paused) => GameLoop.SetPaused(paused);

    /// <summary>As if the player had turned to another window, or back to this one.</summary>
    public void TurnAway(bool away) => Window.InBackground = away;

    /// <summary>As if the player had dragged the window's edges. What has a display keeps the size of its buffer.</summary>
    public void Resize(int width, int height) => Window.Fit(width, height);

    /// <summary>Quits as the program does, destroys all objects and resets all static state.</summary>
    public void Dispose()
    {
        if (ended)
            return;

        ended = true;
        GameLoop.End();
    }

    void Advance(float seconds, bool drawn)
    {
        if (Watch == null)
            GameLoop.Step(seconds, drawn);
        else
            AdvanceWatched(Watch, seconds, drawn);
        Window.Show();
    }

    // On its own, because what it makes would be made in every step.
    static void AdvanceWatched(Action<Action> watch, float seconds, bool drawn) =>
        watch(() => GameLoop.Step(seconds, drawn));
}
