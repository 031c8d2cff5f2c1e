namespace Dravon.Bench;

/// <summary>Forty of the game's figures, each blending three clips and moved by their root motion.</summary>
static class AnimationBench
{
    const int Figures = 40;

    const string Controller = """
        <AnimatorGraph clips="Assets/Models/Characters/moves.glb">
          <Parameter name="Right" default="0.4" /> <Parameter name="Ahead" default="0.4" />
          <Layer name="Base Layer">
            <Blend name="Move" x="Right" y="Ahead">
              <At clip="aim" /> <At y="1" clip="run_f" /> <At x="1" clip="run_r" />
            </Blend>
          </Layer>
        </AnimatorGraph>
        """;

    [Measurement("animation")]
    static void Measure()
    {
        using var loop = GameLoop.Headless(new() { Content = ["content"] });
        var start = Probe.ThreadNs();
        var controller = new GraphReader(
            new ContentFile("bench.controller", System.Text.Encoding.UTF8.GetBytes(Controller))).Read();
        Probe.Report("first_load_ms", (Probe.ThreadNs() - start) / 1e6);

        for (var i = 0; i < Figures; i++)
        {
            var animator = Packaged.Load<SceneObject>("Assets/Models/Characters/rig_heavy.glb")!.Copy().Add<Animator>();
            (animator.Controller, animator.ApplyRootMotion, animator.Speed) = (controller, true, 0.8f + i * 0.01f);
        }

        Probe.Report("step_us", Probe.Time(() => loop.Step(), 1000));
        if (SceneObject.First<Animator>()!.Transform.Position.Length() < 1)
            throw new InvalidOperationException("The figures have not moved: nothing was measured.");

        var allocated = GC.GetAllocatedBytesForCurrentThread();
        loop.Step(Clock.Rate);
        Probe.Report("alloc_bytes", (GC.GetAllocatedBytesForCurrentThread() - allocated) / (double)Clock.Rate);
    }
}
