using QOR;

namespace Dravon.Bench;

/// <summary>500 playing timelines, each with four shown threads of two curves.</summary>
static class TimelineBench
{
    [Measurement("timelines")]
    static void Measure()
    {
        using var loop = GameLoop.Headless();
        var template = SceneObject.NewTemplate("Timeline");
        template.Add<TimeModifier>().ClampMode = TimeModifier.ClampModes.Loop;
        template.Add<TimelineController>().EndTime = 2;
        for (var i = 0; i < 4; i++)
        {
            SceneObject.NewTemplate("Thread", template).Add<TimelineThread>().Properties =
                [new() { PropertyName = "transform.localPosition", X = KeyCurve.Parse("0:0 1:5 2:0"), Y = KeyCurve.Parse("0:1 2:3") }];
        }

        for (var i = 0; i < 500; i++)
            template.Copy();

        Probe.Report("step_us", Probe.Time(() => loop.Step(), 1000));
        Probe.Report("alloc_bytes", HeartBench.Allocated(() => loop.Step(200)));
    }
}
