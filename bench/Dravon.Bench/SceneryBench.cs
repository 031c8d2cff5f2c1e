namespace Dravon.Bench;

/// <summary>
/// Fifty moving components as the islands have them, less a step without them; and one beam of 300 points.
/// </summary>
static class SceneryBench
{
    [Measurement("scenery")]
    static void Measure()
    {
        using var loop = GameLoop.Headless();
        var idle = Probe.Time(() => loop.Step(), 5000);
        var island = new SceneObject("Island");
        List<Transform?> nodes = [.. Enumerable.Range(0, 6).Select(_ => Child().Transform)];
        foreach (var node in nodes)
            node!.Position = Rng.OnSphere * 20;

        for (var i = 0; i < 5; i++)
        {
            for (var twice = 0; twice < 2; twice++)
            {
                var gull = Child().Add<ObjectPathFollower>();
                (gull.PathList, gull.TurnRate) = (nodes, 60);
                Child().Add<BounceMe>().RelativeToParent = true;
            }

            Child().Add<RotateObjectSin>();
            Child().Add<RotateObject>();
            Child().Add<HelicopterRotor>();
            Child().Add<SpinXYZ>().SpinRateX = 30;
            Child().Add<OscillateObject>().Offsetamount = 1;
            var timer = Child().Add<TriggerTimer>();
            timer.Loop = true;
            timer.StartTimer();
        }

        var busy = Probe.Time(() => loop.Step(), 5000);
        Probe.Report("fifty_us", busy - idle);
        Child().Add<LineWave>().WalkAuto = 2;
        Probe.Report("beam_us", Probe.Time(() => loop.Step(), 5000) - busy);
        Probe.Report("alloc_bytes", HeartBench.Allocated(() => loop.Step(200)));

        SceneObject Child()
        {
            var child = new SceneObject("Part");
            child.Transform.SetParent(island.Transform);
            return child;
        }
    }
}
