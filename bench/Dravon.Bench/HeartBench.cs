namespace Dravon.Bench;

/// <summary>The bare loop: 10,000 objects of which 2,000 step, and what starting routines costs.</summary>
static class HeartBench
{
    const int Routines = 1000;

    [Measurement("heart")]
    static void Measure()
    {
        using var loop = GameLoop.Headless();
        for (var i = 0; i < 10_000; i++)
            _ = new SceneObject("Object", i % 5 == 0 ? [typeof(Counter)] : []);

        Probe.Report("step_us", Probe.Time(() => loop.Step(), 2000));
        Probe.Report("step_alloc_bytes", Allocated(() => loop.Step()));

        var owner = SceneObject.First<Counter>()!;
        Probe.Report("start_routines_us", Probe.Time(StartAndFinish, 200));
        Probe.Report("routine_alloc_bytes", Allocated(StartAndFinish) / Routines);

        void StartAndFinish()
        {
            for (var i = 0; i < Routines; i++)
                owner.Run(OneFrame());
            loop.Step();
        }
    }

    public static double Allocated(Action work)
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        work();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }

    static Steps OneFrame()
    {
        yield return Wait.Frame;
    }

    sealed class Counter : Script
    {
        int steps;

        protected override void OnStep() => steps++;
    }
}
