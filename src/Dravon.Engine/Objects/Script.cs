namespace Dravon.Engine;

/// <summary>
/// A component that is stepped and can run routines. Only the hooks that a class overrides cost anything.
/// </summary>
public abstract partial class Script : Component
{
    bool started;

    /// <summary>Its place in each of the three step lists, or -1.</summary>
    internal StepSlots Slots = StepSlots.None;

    /// <summary>It waits for the next start pass.</summary>
    internal bool Joining { get; set; }

    /// <summary>The newest of its running routines, which lead on to each other.</summary>
    internal Routine? NewestRoutine { get; set; }

    /// <summary>Starts a routine; its first part runs inside this call.</summary>
    public Routine Run(Steps steps) => Routine.Start(this, steps);

    public void Stop(Routine? routine) => routine?.Stop();

    /// <summary>Stops its routines that were made by the iterator method of this name.</summary>
    public void Stop(string name) => Routine.StopOwnedBy(this, name);

    public void StopAll() => Routine.StopOwnedBy(this, null);

    /// <summary>Calls after so much scaled time, unless the object is deactivated first.</summary>
    public void CallLater(Action what, float seconds) => Run(Later(what, seconds));

    /// <summary>Once, before its first step. Whoever made the component has filled it by then.</summary>
    protected virtual void OnStarted()
    {
    }

    protected virtual void OnFixedStep()
    {
    }

    protected virtual void OnStep()
    {
    }

    protected virtual void OnLateStep()
    {
    }

    protected virtual void OnAppPause(bool paused)
    {
    }

    protected virtual void OnAppQuit()
    {
    }

    internal bool CanRunRoutines => Host.ActiveInHierarchy && !Ending;

    internal void StartOnce()
    {
        if (started)
            return;

        started = true;
        Tell(static (script, _) => script.OnStarted(), 0, nameof(OnStarted));
    }

    internal void Step(StepHook hook)
    {
        if (hook == StepHook.Step)
            OnStep();
        else if (hook == StepHook.Late)
            OnLateStep();
        else
            OnFixedStep();
    }

    internal void TellPause(bool paused) =>
        Tell(static (script, p) => script.OnAppPause(p), paused, nameof(OnAppPause));

    internal void TellQuit() => Tell(static (script, _) => script.OnAppQuit(), 0, nameof(OnAppQuit));

    /// <summary>Runs a hook so that its failure is logged and goes no further.</summary>
    internal void Tell<T>(Action<Script, T> hook, T argument, string name)
    {
        try
        {
            hook(this, argument);
        }
        catch (Exception e)
        {
            Log.Error($"{this}: {name}", e);
        }
    }

    private protected override void Switched(bool on)
    {
        WatchTouches(on);
        if (on)
            Stepper.Join(this);
        else
            Stepper.Leave(this);
    }

    private protected override void Deactivated() => StopAll();

    static Steps Later(Action what, float seconds)
    {
        yield return Wait.Seconds(seconds);
        what();
    }
}
