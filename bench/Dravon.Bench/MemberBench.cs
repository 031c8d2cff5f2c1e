using Dravon.Server;

namespace Dravon.Bench;

/// <summary>A veteran swipes through all two dozen members, round after round.</summary>
static class MemberBench
{
    const int Rounds = 4, StepsPerSwipe = 45, DragSteps = 8, RestSteps = 120;

    [Measurement("members")]
    static void Members()
    {
        using var game = new PreparedGame(PreparedPlayers.Veteran);
        var (loop, driver) = (game.Loop, game.Driver);
        var members = ProfileManager.Instance.Rules.Cards("squad");
        MenuMode_SquadMember.SquadCardList = [.. members.Select(card => card.IID)];
        MenuController.TransitionToMode(MenuController.MenuModes.SquadMember);
        driver.WaitFor("Button:FireToggle");
        driver.Wait(1);

        for (var round = 0; round < Rounds; round++)
        {
            var steps = Enumerable.Range(0, members.Length * StepsPerSwipe).Select(step => Step(step % StepsPerSwipe)).ToList();
            Probe.Report("swipe_99_us", Probe.Quantile(steps, 0.99), $"round {round}");
            Probe.Report("swipe_worst_us", steps.Max(), $"round {round}");
            Probe.Report("heap_mb", GC.GetTotalMemory(forceFullCollection: true) / 1e6, $"round {round}");
            Probe.Report("objects", SceneObject.All<Transform>().Length, $"round {round}");
        }

        driver.Wait(4);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        loop.Step(RestSteps);
        Probe.Report("rest_alloc_bytes", (GC.GetAllocatedBytesForCurrentThread() - allocated) / RestSteps);

        double Step(int ofSwipe)
        {
            if (ofSwipe <= DragSteps)
            {
                var finger = new Vector2((0.8f - 0.07f * ofSwipe) * Window.Width, 0.4f * Window.Height);
                Input.SimulateFinger(0, finger, down: ofSwipe < DragSteps);
            }

            var start = Probe.ThreadNs();
            loop.Step();
            return (Probe.ThreadNs() - start) / 1e3;
        }
    }
}
