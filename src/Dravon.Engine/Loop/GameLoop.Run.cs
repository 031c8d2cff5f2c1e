using System.Runtime;
using static SDL.SDL3;

namespace Dravon.Engine;

public static partial class GameLoop
{
    /// <summary>What runs so long after the first picture still counts as part of the start.</summary>
    const int StartMs = 6000;

    /// <summary>
    /// The player waits for the game: steps follow each other without a pause, and only frames keep to the clock.
    /// </summary>
    public static bool Hurried { get; set; }

    /// <summary>The program: opens the window and steps by the clock until the player quits.</summary>
    /// <returns>The exit code: 0, or 1 if there can be no window.</returns>
    public static int Run(LoopOptions options)
    {
        CompileAhead(options.DataFolder);
        Begin(options, null);
        Rng.Seed(Environment.TickCount); // only runs on a set clock repeat their chances
        Window.Plan(options with { Display = Display.Window });

        // The driver takes its time over the window. Reading runs no hook and shares nothing with that.
        var firstScene = Task.Factory.StartNew(() => ReadFirstScene(options), TaskCreationOptions.LongRunning);
        try
        {
            Window.Open(fitDesktop: options.PictureSize == null);
        }
        catch (IOException e)
        {
            Log.Error("The window cannot be opened", e);
            Window.Apologise(
                $"Dravon needs a screen with OpenGL 3.3. A newer graphics driver may help.\n\n{e.Message}");
            firstScene.Wait();
            End();
            return 1;
        }

        Mixer.WantsDevice = true;

        // The first picture needs only what is seen of the scene, so its scripts come to life after that.
        var roots = firstScene.GetAwaiter().GetResult();
        Scene.FillMain(options.FirstScene, Array.FindAll(roots, root => !HasScripts(root)));
        Step(1f / Clock.Rate, drawn: true);
        Window.Show();
        options.FirstPictureShown?.Invoke();
        Scene.FillMain(options.FirstScene, Array.FindAll(roots, HasScripts));
        Window.Decorate();

        // Ending the notes writes them. Left open they would hold a whole evening's play, or be lost with a crash.
        CodeAhead.IsDue = true;
        using var endOfStart = new Timer(_ =>
        {
            ProfileOptimization.StartProfile(null);
            CodeAhead.Prepare(options.Content[0]);
        }, null, StartMs, Timeout.Infinite);
        RunPaced();
        End();
        return 0;
    }

    static bool HasScripts(SceneObject root) => root.AllBelow<Script>().Length > 0;

    /// <summary>
    /// Notes which code a start needs. From the second start on, an idle core compiles it before it is called.
    /// </summary>
    static void CompileAhead(string? dataFolder)
    {
        if (dataFolder == null || !Directory.Exists(dataFolder))
            return;

        ProfileOptimization.SetProfileRoot(dataFolder);
        ProfileOptimization.StartProfile("start.profile");
    }

    /// <summary>A processor that draws takes several cores, which nobody should pay for pictures that nobody watches.</summary>
    static int StepsPerPicture()
    {
        const float TouchedSeconds = 1, RestingSeconds = 10;
        var software = GraphicsDevice.Current!.IsSoftware;
        if (Window.InBackground && Input.IdleSeconds > TouchedSeconds)
            return software ? 20 : 4;
        return software && Input.IdleSeconds > RestingSeconds ? 8 : 1;
    }

    /// <param name="precisely">Spins for the last moment.</param>
    static void Sleep(double seconds, bool precisely)
    {
        if (precisely)
            SDL_DelayPrecise((ulong)(seconds * 1e9));
        else
            SDL_DelayNS((ulong)(seconds * 1e9));
    }

    static void Hurry()
    {
        const double ShortestStep = 0.001; // spares a core that has only transfers and other cores to wait for
        const double RestAfterPicture = 3; // times as long as showing it took: a processor that draws has more to do
        var (last, nextPicture) = (Clock.Real - Pacer.StepSeconds, 0.0);
        while (Hurried && !Window.Asking && !Paused && !Window.QuitAsked)
        {
            if (last + ShortestStep - Clock.Real is > 0 and var left && !Texture.UploadExpected())
                Sleep(left, precisely: false);

            var now = Clock.Real;
            var drawn = now >= nextPicture;
            Step((float)(now - last), drawn);
            last = now;
            if (!drawn)
                continue;

            var shown = Clock.Real;
            Window.Show();
            nextPicture = Math.Max(now + Pacer.StepSeconds, Clock.Real + (Clock.Real - shown) * RestAfterPicture);
        }

        Texture.Expected.Clear();
    }

    static void RunPaced()
    {
        const uint PausedNapMs = 50;
        var (pacer, governor) = (new Pacer(Clock.Real), new DetailGovernor());
        var lastDrawn = 0;
        while (!Window.QuitAsked)
        {
            if (Paused)
            {
                SDL_Delay(PausedNapMs);
                Window.Pump();
                Idle();
                pacer = new(Clock.Real); // the next step does not make up for the pause
                continue;
            }

            if (Hurried && !Window.Asking)
            {
                Hurry();
                (pacer, lastDrawn) = (new(Clock.Real), Clock.Frame);
                continue;
            }

            // The monitor gives the beat only while every step waits for it with a picture.
            var stepsPerPicture = StepsPerPicture();
            var monitorBeat = Window.MonitorSetsBeat && stepsPerPicture == 1;
            if (pacer.TimeLeft(Clock.Real, monitorBeat) is > 0 and var left)
                Sleep(left, precisely: stepsPerPicture == 1);

            var began = Clock.Real;
            var (steps, seconds) = pacer.Take(began, monitorBeat);
            var drawn = Clock.Frame + steps - lastDrawn >= stepsPerPicture;
            for (var i = 1; i <= steps && !Paused && !Window.QuitAsked; i++)
                Step(seconds, drawn: drawn && i == steps, stepsDue: steps - i + 1);

            if (!drawn)
                continue;

            lastDrawn = Clock.Frame;
            Window.Show();
            if (Screen.Current!.ShowedWorld)
                governor.Note(Clock.Real - began, Window.MonitorSeconds);
        }
    }
}
