namespace Dravon.Bench;

/// <summary>What 100 shots in flight add to a step of twelve animated figures, with their firing and their hits.</summary>
static class ShotBench
{
    const int Figures = 12, Shots = 100;
    const float Lane = 1.5f, Distance = 25;

    [Measurement("shots")]
    static void Measure()
    {
        using var loop = FigureBench.Field();
        var figures = FigureBench.Line(FigureBench.Node("enemy:tollclerk|H:9999999"), Figures, Lane);
        WeaponManager.Instance.Run(WeaponManager.Instance.AddCharacterViewerWeaponAsync("carbine_BLUE"));
        ProjectileManager.Instance.LoadProjectiles(_ => { });
        loop.Step(120);

        var idle = Probe.Time(() => loop.Step(), 3000);
        var idleBytes = HeartBench.Allocated(() => loop.Step(600));
        var guns = figures.Select(Aimed).ToArray();
        Action step = () =>
        {
            foreach (var gun in guns)
            {
                gun.ForceFullReload();
                gun.FireAutomatic();
            }

            loop.Step();
        };

        Probe.Time(step, 1000);
        Probe.Report("step_us", Probe.Time(step, 3000) - idle);
        Probe.Report("in_flight", ProjectileManager.Instance.FriendlyProjectiles.Count);
        Probe.Report("hits", WeaponStatManager.GetRawWeaponStats(Weapon.OwnerType.PlayerHuman).Sum(stat => stat.ShotsHit));
        Probe.Report("step_alloc_bytes", (Bytes() - idleBytes) / 600);

        double Bytes() => HeartBench.Allocated(() =>
        {
            for (var i = 0; i < 600; i++)
                step();
        });
    }

    /// <summary>Its shots take a second to the figure; two kinds, since a pool holds 64.</summary>
    static WeaponProjectile Aimed(EnemyBaseController figure, int lane)
    {
        var weapon = WeaponDatabase.CreateWeaponInstance("carbine_BLUE");
        (weapon.BulletSpeed, weapon.BulletsPerSecond) = (Distance, 1.05f * Shots / Figures);
        weapon.ProjectileID = lane % 2 == 0 ? "round" : "dart";
        var gun = WeaponManager.Instance.CreateWeapon(weapon, Weapon.OwnerType.PlayerHuman, 0)!.Get<WeaponProjectile>()!;
        gun.Transform.Position = figure.Transform.Position + new Vector3(0, 1, -Distance - 2);
        figure.Host.SetLayer((int)Layers.User_Enemy, below: true);
        EnemyManager.SetWeaponDPS(gun.Host, 50, DamageElement.BLUE, [], "", DamageHandlerBase.Owner.Player, null);
        return gun;
    }
}
