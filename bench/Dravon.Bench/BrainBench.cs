namespace Dravon.Bench;

/// <summary>
/// Twenty guards without bodies who weigh and run the actions of their real preset, and look for a target.
/// </summary>
static class BrainBench
{
    const int Brains = 20;

    [Measurement("brains")]
    static void Measure()
    {
        using var loop = GameLoop.Headless(new() { Content = ["content"] });
        LocalData.Load();
        var empty = Probe.Time(() => loop.Step(), 2000);

        List<string> preset = ["PRESET:runner"];
        AIBrainManager.Instance.DecodeAIStrings(preset);
        for (var i = 0; i < Brains; i++)
        {
            // There is no leader, so each of them goes through all markers in every step.
            var brain = new SceneObject("Guard", typeof(EnemyBaseController), typeof(TargetMarker)).Add<AIBrain>();
            brain.Get<EnemyBaseController>()!.Enabled = false;
            brain.SetAIActions(preset[0]);
        }

        Probe.Report("step_us", Probe.Time(() => loop.Step(), 2000) - empty);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        loop.Step(Clock.Rate);
        Probe.Report("alloc_bytes", (GC.GetAllocatedBytesForCurrentThread() - allocated) / (double)Clock.Rate);
    }
}
