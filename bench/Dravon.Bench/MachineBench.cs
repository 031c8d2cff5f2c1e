namespace Dravon.Bench;

/// <summary>What six machines add to a step: four turrets with their patterns, a tank and a gyro, all on the move.</summary>
/// <remarks>They are unarmed: what shots cost is measured by "shots".</remarks>
static class MachineBench
{
    const string Turret = "turretbehaviour:attackPatterns=fight.idle turrethit turretdeath";

    static readonly (string Template, string Actions)[] Machines =
    [
        ("gun_sprinkler_gun", Turret), ("gun_kettle_gun", Turret), ("gun_coil_gun", Turret), ("gun_anchor_gun", Turret),
        ("tank", "turretbehaviour turrethit turretdeath turretfrontend vehicleweapons"),
        ("gyro", "turretbehaviour helimove heliattack hit death2"),
    ];

    [Measurement("machines")]
    static void Measure()
    {
        using var loop = FigureBench.Field();
        var node = FigureBench.Node("enemy:tollclerk");
        var empty = Probe.Time(() => loop.Step(), 3000);

        foreach (var (template, actions) in Machines)
        {
            var machine = Packaged.Load<SceneObject>($"Assets/World/Machines/{template}.prefab")!.Copy();
            EnemyManager.AddBaseEnemyComponents(machine);
            machine.Get<Health>()!.SetFullHealth(100, 100);
            machine.Get<AIBrain>()!.SpawnNode = node;
            machine.Get<AIBrain>()!.SetAIActions(actions);
        }

        loop.Step(600);
        Probe.Report("step_us", Probe.Time(() => loop.Step(), 3000) - empty);
        Probe.Report("step_alloc_bytes", HeartBench.Allocated(() => loop.Step(600)) / 600);
    }
}
