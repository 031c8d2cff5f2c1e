namespace Dravon.Tests;

public class RoutineManagerTests : CoreTest
{
    readonly Controller controller = new SceneObject("Level").Add<Controller>();

    [Fact]
    public void The_count_falls_to_zero_also_after_a_failure()
    {
        controller.StartCoroutine(Frames(0));
        controller.StartCoroutine(Frames(1, () => throw new InvalidOperationException("broken")));
        controller.StartCoroutine(Frames(2));
        Assert.Equal(2, controller.RunningCoroutines());

        Loop.Step();
        Assert.Equal(1, controller.RunningCoroutines());
        Assert.Contains("broken", Assert.Single(Logged.Problems));

        Loop.Step();
        Assert.False(controller.ResourceBusy());
    }

    [Fact]
    public void A_routine_outlives_its_controller_and_the_proxy_goes_after_both()
    {
        var finished = false;
        controller.StartCoroutine(Frames(5, () => finished = true));
        EngineObject.DestroyNow(controller.Host);
        Assert.True(SceneObject.Named("LevelCoroutineProxy") != null);

        Loop.Step(7);
        Assert.True(finished && SceneObject.Named("LevelCoroutineProxy") == null);
    }

    [Fact]
    public void Waiting_costs_no_memory()
    {
        controller.StartCoroutine(Forever());
        Loop.Step(5);

        var before = GC.GetAllocatedBytesForCurrentThread();
        Loop.Step(100);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        static Steps Forever()
        {
            while (true)
            {
                yield return Core.WaitForEndOfFrame;
                yield return Wait.Frame;
            }
        }
    }

    [Fact]
    public void Work_of_one_queue_runs_in_turn_and_queues_side_by_side()
    {
        var (start, ends) = (Clock.Frame, new List<string>());
        controller.QueueWorkItem(Frames(2, () => ends.Add($"first {Clock.Frame - start}")));
        controller.QueueWorkItem(Frames(0, () => ends.Add($"second {Clock.Frame - start}")));
        controller.QueueWorkItem("other", Frames(0, () => ends.Add($"other {Clock.Frame - start}")));
        Loop.Step(10);

        Assert.Equal(["other 1", "first 3", "second 4"], ends);
    }

    [Fact]
    public void Routines_can_be_timed_out_held_and_asked_for_a_result()
    {
        var calls = new List<string>();
        controller.StartCoroutine(Frames(100, () => calls.Add("too late")), 0.1f, () => calls.Add("timed out"));
        var held = new ExtCoroutine(Frames(2, () => calls.Add("resumed")));
        held.Start();
        held.Suspend();
        var answer = controller.StartCoroutine<int>(new object?[] { Wait.Frame, 42 }.AsEnumerable().GetEnumerator());
        Assert.Equal(0, answer.Value);

        Loop.Step(120);
        held.Resume();
        Loop.Step(3);

        Assert.Equal(["timed out", "resumed"], calls);
        Assert.Equal(42, answer.Value);
    }

    sealed class Controller : ResourceController<Controller>;
}
