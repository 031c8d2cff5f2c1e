namespace Dravon.Bench;

/// <summary>What it costs to pass a figure through the buffs, and to resolve a hit.</summary>
static class BuffsBench
{
    const int Buffs = 30, Calls = 10_000;

    [Measurement("buffs")]
    static void Run()
    {
        GameTypes.Register();
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content] });
        LocalData.Load();
        var buffs = BuffManager.Instance;
        for (var i = 0; i < Buffs; i++)
            buffs.EquipGeneralBuff(i % 5 == 0 ? "buffRed" : "buffSquadHealth"); // buffRed has a condition

        var (attacker, receiver) = (new DamageAttacker(), new DamageReceiver());
        attacker.ParseAttacker(DamageElement.GREEN, 55, "vehicle%+50");
        receiver.ParseReceiver(DamageElement.RED, " vehicle_ON");

        Report("stat", () => buffs.ModifyStat(420, BuffManager.SquadHPHash, receiver));
        Report("untouched_string", () => buffs.ModifyDamageString("RED=5", BuffManager.SkillAttackHash, attacker));
        Report("hit", () => attacker.ApplyToReceiver(receiver));
    }

    static void Report(string name, Action call)
    {
        Probe.Report($"{name}_ns", Probe.Time(CallMany, repeats: 20) * 1000 / Calls);
        var before = GC.GetAllocatedBytesForCurrentThread();
        CallMany();
        var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        Probe.Report($"{name}_bytes", allocated / (double)Calls);

        void CallMany()
        {
            for (var i = 0; i < Calls; i++)
                call();
        }
    }
}
