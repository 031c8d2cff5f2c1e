/*
 * Checks when routines resume, end and let go of what they hold, by running iterator methods on
 * one script and stepping a headless loop by hand. The iterators write to a shared log through
 * Note, which adds the frame number, so an assertion on the log compares order and timing at once.
 * The loop field is set before the constructor body runs, so the owner is created inside a
 * session, and Dispose ends that session after the test.
 */
using System.Runtime.CompilerServices;

namespace Dravon.Engine.Tests;

public sealed class RoutineTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless();
    readonly Script owner;
    readonly List<string> log = [];

    public RoutineTests() => owner = new SceneObject("owner").Add<Idle>();

    public void Dispose() => loop.Dispose();

    [Fact]
    public void Each_wait_ends_in_its_own_step()
    {
        owner.Run(Waits());
        loop.Step(40);

        // Run executes up to the first yield at once, hence frame 0. A condition that is already
        // met costs no step, but a second wait for the end of a frame lasts until the next frame.
        // Half a second is 30 steps of 1/60 s, from frame 2 to 32, and the outer routine resumes
        // in the same step in which the inner one ends.
        Assert.Equal(
            ["begun 0", "frame 1", "met 1", "end of frame 1", "again 2", "seconds 32", "inner 33", "outer 33"], log);

        Steps Waits()
        {
            Note("begun");
            yield return Wait.Frame;
            Note("frame");
            yield return Wait.While(() => false);
            Note("met");
            yield return Wait.EndOfFrame;
            Note("end of frame");
            yield return Wait.EndOfFrame;
            Note("again");
            yield return Wait.Seconds(0.5f);
            Note("seconds");
            yield return owner.Run(After(null, "inner"));
            Note("outer");
        }
    }

    [Fact]
    public void A_stopped_clock_holds_timed_waits_and_tweens_but_not_frames()
    {
        // The clock stands for 10 steps and then runs for 10. A wait of 0.1 s takes 6 steps, so
        // the real one ends at frame 6 and the scaled one, like the tween, at 10 + 6 = 16.
        Clock.Scale = 0;
        owner.Run(After(Wait.Seconds(0.1f), "scaled"));
        owner.Run(After(Wait.RealSeconds(0.1f), "real"));
        Tween.Move(owner.Host, Vector3.One, 0.1f).Ease(Ease.OutCubic).Then(() => Note("moved"));
        loop.Step(10);
        Clock.Scale = 1;
        loop.Step(10);

        Assert.Equal(["real 6", "moved 16", "scaled 16"], log);
        Assert.Equal(Vector3.One, owner.Transform.Position);
    }

    [Fact]
    public void Deactivating_ends_routines_through_their_finally_blocks_without_waking_each_other()
    {
        owner.Run(Outer());
        // Disabling the script does not end its routines, only deactivating the host does, so
        // nothing is released yet.
        owner.Enabled = false;
        loop.Step();
        Assert.Empty(log);

        owner.Host.Active = false;
        owner.Host.Active = true;
        // A hundred steps outlast the inner wait of 60, so a routine that had survived would show
        // up in the log.
        loop.Step(100);
        Assert.Equal(["released 1"], log);

        Steps Outer()
        {
            try
            {
                yield return owner.Run(After(Wait.Seconds(1), "inner"));
                Note("woken");
            }
            finally
            {
                Note("released");
            }
        }
    }

    [Fact]
    public void A_routine_that_fails_or_never_waits_harms_nobody_else()
    {
        using var watch = new LogWatch();
        var failing = owner.Run(Failing());
        owner.Run(After(failing, "woken"));
        // Declared apart from Run because GoesOn captures it and may be called while Run has not
        // yet returned. It is null then and the wait goes on; later the routine is stopped from
        // inside its own wait, and "never" must not be logged although the wait reports its end.
        Routine? stoppedByItsWait = null;
        stoppedByItsWait = owner.Run(After(Wait.While(GoesOn), "never"));
        var spinning = owner.Run(Spinning());
        loop.Step();

        Assert.Equal(["woken 1"], log);
        Assert.Equal((false, true, "Failing"), (failing.Running, spinning.Running, failing.Name));
        Assert.Contains(watch.Problems, line => line.Contains("owner") && line.Contains("on purpose"));

        bool GoesOn()
        {
            stoppedByItsWait?.Stop();
            return stoppedByItsWait == null;
        }

        static Steps Failing()
        {
            yield return null;
            throw new InvalidOperationException("on purpose");
        }

        // The condition is met at once each time, so the loop must break off by itself for the
        // step to return.
        static Steps Spinning()
        {
            while (true)
                yield return Wait.While(() => false);
        }
    }

    [Fact]
    public void Who_keeps_a_routine_that_has_ended_keeps_nothing_of_its_owner()
    {
        var (kept, owner) = Begin();
        // Two steps are far less than the wait of one second, so the routine has ended through the
        // destruction of its host.
        loop.Step(2);
        GC.Collect();

        Assert.Equal((false, false), (kept.Running, owner.IsAlive));

        // Inlined, the local variable could stay reachable from the test's own frame and keep the
        // script alive through the collection.
        [MethodImpl(MethodImplOptions.NoInlining)]
        (Routine, WeakReference) Begin()
        {
            var passing = new SceneObject("passing").Add<Idle>();
            EngineObject.Destroy(passing.Host);
            return (passing.Run(After(Wait.Seconds(1), "never")), new WeakReference(passing));
        }
    }

    /// <summary>
    /// A null wait lasts until the next step.
    /// </summary>
    Steps After(Wait? wait, string what)
    {
        yield return wait;
        Note(what);
    }

    void Note(string what) => log.Add($"{what} {Clock.Frame}");
}
