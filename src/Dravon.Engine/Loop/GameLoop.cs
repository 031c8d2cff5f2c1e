using System.Diagnostics;

namespace Dravon.Engine;

/// <summary>The one loop that steps everything, sixty times a second.</summary>
public static partial class GameLoop
{
    static readonly List<Action> Resets = [];
    static bool running;
    static double fixedDebt;
    static long stepStart;

    /// <summary>Raised every so often while the window is minimised, when nothing steps.</summary>
    public static event Action? WhilePaused;

    /// <summary>The window is minimised.</summary>
    public static bool Paused { get; private set; }

    /// <summary>The program is ending: nothing new should be made.</summary>
    public static bool Quitting { get; private set; }

    /// <summary>
    /// Whether long work is put off so that no step takes long. A run on a set clock does without, unless it measures:
    /// there the machine's speed must not decide what happens in which step.
    /// </summary>
    public static bool EvensSteps { get; set; }

    /// <summary>How long the current step has taken so far.</summary>
    internal static TimeSpan StepTime => Stopwatch.GetElapsedTime(stepStart);

    /// <summary>
    /// Begins a run on a set clock, and unless the options ask for one, without a display. Only one run exists at a
    /// time.
    /// </summary>
    public static LoopSession Headless(LoopOptions? options = null)
    {
        options ??= new LoopOptions();
        Begin(options, options.StartTime ?? TimeProvider.System.GetUtcNow().UtcDateTime);
        try
        {
            Window.Plan(options);
            Window.Open(fitDesktop: false);
            Scene.FillMain(options.FirstScene, ReadFirstScene(options));
            return new LoopSession();
        }
        catch
        {
            End(); // nobody has a session yet that could end it
            throw;
        }
    }

    /// <summary>
    /// Registers what puts static state back at the end of every run. Call it from a static constructor.
    /// </summary>
    public static void OnReset(Action reset)
    {
        lock (Resets)
            Resets.Add(reset);
    }

    /// <param name="drawn">False for a step whose picture nobody will see.</param>
    /// <param name="stepsDue">How many run before the devices are read again, this one included.</param>
    internal static void Step(float seconds, bool drawn, int stepsDue = 1)
    {
        stepStart = Stopwatch.GetTimestamp();
        Clock.Advance(seconds);

        // 1. Arrivals
        Window.Pump();
        Screen.Current?.BeginStep(drawn);
        Input.Step(Clock.UnscaledDelta, stepsDue);
        WebCall.CatchUp();
        Scene.AdvanceLoads();

        // 2. Physics
        Stepper.StartPass();
        RunFixedSteps();

        // 3. Steps
        Stepper.StartPass();
        Stepper.Run(StepHook.Step);
        Scene.FinishLoads();

        // 4. Tweens, then routines
        Tween.AdvanceAll();
        Routine.ResumeAll(RoutinePhase.Step);

        // 5. Animation
        Animated.AnimateAll();
        ParticleEffect.AdvanceAll();

        // 6. Late steps
        Stepper.StartPass();
        Stepper.Run(StepHook.Late);
        Audio.Step(Clock.UnscaledDelta);

        // 7. Sweep
        Sweeper.Sweep();

        // 8. Drawing
        Screen.Current?.BeginPicture();
        Camera.RenderAll();

        // 9. End of frame
        Routine.ResumeAll(RoutinePhase.EndOfFrame);
        Sweeper.Sweep();
        Screen.Current?.FinishPicture();
        if (EvensSteps)
            GarbageBreaks.Step();
    }

    internal static void SetPaused(bool paused)
    {
        if (Paused == paused)
            return;

        Paused = paused;
        Mixer.SetPaused(paused);
        TellScripts(script => script.TellPause(paused));
        if (paused)
            Prefs.Save();
    }

    internal static void Idle() => WhilePaused?.Invoke();

    internal static void End()
    {
        SetPaused(true);
        Quitting = true;
        TellScripts(script => script.TellQuit());
        Scene.DestroyAll();
        Sweeper.Sweep();
        Prefs.Save();

        Routine.Reset();
        Tween.Reset();
        Input.Reset();
        Window.ResetServices();
        Packaged.Reset();

        // A reset may touch a class for the first time, which then adds its own.
        for (var i = 0; i < Resets.Count; i++)
            Resets[i]();

        Window.Close();
        Scene.Reset();
        Sweeper.Reset();
        Stepper.Reset();
        ComponentRegister.Reset();
        Prefs.Reset();
        Files.Close();
        Clock.Reset(null);
        Rng.Seed(0);
        QOR.Rand.Reset();
        running = Paused = Quitting = Hurried = false;
    }

    /// <param name="setClock">The first moment of a clock that moves with the steps; null for the real one.</param>
    static void Begin(LoopOptions options, DateTime? setClock)
    {
        if (running)
            throw new InvalidOperationException("A loop is already running: dispose its session first.");

        running = true;
        fixedDebt = 0;
        Log.ClaimMainThread();
        Clock.Reset(setClock);
        EvensSteps = setClock == null;
        Files.Open(options.DataFolder, options.Content.Count > 0 ? options.Content[0] : AppContext.BaseDirectory);
    }

    /// <summary>Mounts the content and builds the first scene's objects, without bringing them to life.</summary>
    static SceneObject[] ReadFirstScene(LoopOptions options)
    {
        options.BeforeContent?.Invoke();
        foreach (var folder in options.Content)
            Packaged.Mount(new FolderSource(folder, options.ContentParts));
        return options.FirstScene == null ? [] : Scene.ReadRoots(options.FirstScene) ?? [];
    }

    static void RunFixedSteps()
    {
        var delta = Clock.Delta;
        fixedDebt += delta;
        while (Clock.Reached(fixedDebt, Clock.FixedDelta))
        {
            fixedDebt -= Clock.FixedDelta;
            Clock.Delta = Clock.FixedDelta;
            Stepper.Run(StepHook.Fixed);
            Simulation.Step();
            Routine.ResumeAll(RoutinePhase.Fixed);
        }

        // Physics is switched off by a step of many seconds: that time is not owed when it comes back.
        fixedDebt = Math.Min(fixedDebt, 1);
        Clock.Delta = delta;
    }

    static void TellScripts(Action<Script> notice)
    {
        foreach (var script in SceneObject.All<Script>(inactive: false))
        {
            if (script != null && script.IsCreated)
                notice(script);
        }
    }
}
