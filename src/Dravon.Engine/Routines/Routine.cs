namespace Dravon.Engine;

/// <summary>A running iterator of waits. Yield it to wait for its end.</summary>
public sealed class Routine : Wait
{
    const int MostWaitsInAStep = 10_000;

    static readonly List<Routine> Waiting = []; // in starting order
    static int pass;

    Script owner;
    Steps steps;
    Stack<Steps>? outer;
    List<Routine>? waiters;
    Routine? older; // its neighbours among the routines of its owner
    Routine? newer;
    bool executing;
    bool released;

    Wait? awaited;
    int yieldedInFrame;
    int yieldedInPass;
    double deadline;

    Routine(Script owner, Steps steps)
    {
        this.owner = owner;
        this.steps = steps;
        Kind = steps.GetType();
    }

    public bool Running { get; private set; } = true;

    public override bool Holds => Running;

    /// <summary>The class of its iterator: the same for all routines of one method.</summary>
    public Type Kind { get; }

    /// <summary>That of the iterator method.</summary>
    public string Name => field ??= MethodOf(Kind.Name);

    /// <summary>Ends it where it is; its <c>finally</c> blocks run.</summary>
    public void Stop()
    {
        Running = false;
        Release();
    }

    internal static Routine Start(Script owner, Steps steps)
    {
        var routine = new Routine(owner, steps) { older = owner.NewestRoutine };
        routine.older?.newer = routine;
        owner.NewestRoutine = routine;
        if (!owner.CanRunRoutines && !GameLoop.Quitting)
            Log.Warn($"{owner}: {routine.Name} cannot start on an inactive object.");

        Waiting.Add(routine);
        routine.Resume();
        return routine;
    }

    /// <param name="name">Null for all.</param>
    internal static void StopOwnedBy(Script owner, string? name)
    {
        if (owner.NewestRoutine == null)
            return;

        // All stop before any is released, or the end of one would wake another that waits for it.
        using var stopped = new Scratch<Routine>();
        for (var routine = owner.NewestRoutine; routine != null; routine = routine.older)
        {
            if (name != null && routine.Name != name)
                continue;

            routine.Running = false;
            stopped.List.Add(routine);
        }

        foreach (var routine in stopped.List)
            routine.Release();
    }

    internal static void ResumeAll(RoutinePhase phase)
    {
        pass++;
        for (int i = 0, count = Waiting.Count; i < count; i++)
        {
            var routine = Waiting[i];
            if (routine.Running && routine.yieldedInPass != pass && routine.IsDue(phase))
                routine.Resume();
        }

        // What yields from now on did so outside this pass.
        pass++;
        if (phase == RoutinePhase.EndOfFrame)
            Waiting.RemoveAll(static routine => !routine.Running);
    }

    internal static void Reset() => Waiting.Clear();

    // The compiler calls an iterator "<Blink>d__5", and that of a local function "<<Outer>g__Blink|0_0>d".
    static string MethodOf(string iterator) =>
        iterator.Split(["<", ">", "g__", "|"], StringSplitOptions.RemoveEmptyEntries) switch
        {
            [_, var local, _, _] => local,
            [var method, ..] => method,
            _ => iterator,
        };

    bool IsDue(RoutinePhase phase)
    {
        if (awaited == Fixed || awaited == EndOfFrame)
            return phase == (awaited == Fixed ? RoutinePhase.Fixed : RoutinePhase.EndOfFrame);

        if (phase != RoutinePhase.Step)
            return false;

        if (awaited == Frame)
            return Clock.Frame > yieldedInFrame;

        if (awaited is Span span)
            return Clock.Frame > yieldedInFrame && Clock.Reached(span.Real ? Clock.Real : Clock.Now, deadline);

        try
        {
            return !awaited!.Holds && Running; // what it asks may have stopped it
        }
        catch (Exception e)
        {
            Fail(e);
            return false;
        }
    }

    void Resume()
    {
        Running &= owner.CanRunRoutines;
        executing = true;
        try
        {
            RunToNextWait();
        }
        catch (Exception e)
        {
            Fail(e);
        }

        executing = false;
        if (!Running)
            Release();
    }

    void RunToNextWait()
    {
        for (var passed = 0; Running; passed++)
        {
            if (passed == MostWaitsInAStep)
            {
                Log.Warn($"{owner}: {Name} passed {MostWaitsInAStep} waits in one step and is held until the next.");
                Await(Frame);
                return;
            }

            if (!steps.MoveNext())
            {
                if (outer is { Count: > 0 })
                    steps = outer.Pop();
                else
                    Running = false;
            }
            else if (steps.Current is Nested nested)
            {
                (outer ??= []).Push(steps);
                steps = nested.Inner;
            }
            else if (Await(steps.Current ?? Frame))
            {
                return;
            }
        }
    }

    /// <returns>False if there is nothing to wait for.</returns>
    bool Await(Wait wait)
    {
        awaited = wait;
        yieldedInFrame = Clock.Frame;
        yieldedInPass = pass;
        if (wait is Span span)
            deadline = (span.Real ? Clock.Real : Clock.Now) + span.Length;
        else if (wait is Routine { Running: true } other)
            (other.waiters ??= []).Add(this);

        return wait == Frame || wait == EndOfFrame || wait == Fixed || wait is Span || wait.Holds;
    }

    void Fail(Exception failure)
    {
        Log.Error($"{owner}: routine {Name}", failure);
        Stop();
    }

    /// <summary>
    /// Runs the <c>finally</c> blocks and wakes the waiters. One that stops itself first runs to its next yield.
    /// </summary>
    void Release()
    {
        if (executing || released)
            return;

        released = true;
        awaited = null;
        Unlink();
        for (var next = steps; next != null; next = outer is { Count: > 0 } ? outer.Pop() : null)
        {
            try
            {
                next.Dispose();
            }
            catch (Exception e)
            {
                Log.Error($"{owner}: the end of routine {Name}", e);
            }
        }

        for (var i = 0; i < waiters?.Count; i++)
        {
            if (waiters[i] is { Running: true, executing: false } waiter && waiter.awaited == this)
                waiter.Resume();
        }

        // Many keep a routine to ask whether it still runs. That must not keep its owner in memory, nor what it used.
        (owner, steps, outer, waiters, older, newer) = (null!, null!, null, null, null, null);
    }

    void Unlink()
    {
        older?.newer = newer;
        if (newer == null)
            owner.NewestRoutine = older;
        else
            newer.older = older;
    }
}
