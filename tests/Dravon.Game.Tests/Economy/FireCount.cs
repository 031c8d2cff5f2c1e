namespace Dravon.Game.Tests;

/// <summary>Counts what defenders fire, while nobody on either side can be hurt.</summary>
static class FireCount
{
    /// <summary>Long enough for two rounds of every pattern.</summary>
    const float Seconds = 25;

    const float Unhurt = 1_000_000;

    /// <summary>
    /// What each of them does in a second to a target that takes it in full, over whole rounds of its pattern. Who never
    /// came to fire two rounds is left out.
    /// </summary>
    public static Dictionary<EnemyBaseController, double> DamagePerSecond(
        PlayedGame game, BuildingController building, IReadOnlyList<EnemyBaseController> fighters)
    {
        List<Gun> guns = [.. fighters.SelectMany(fighter => Armed(fighter).Select(weapon => new Gun(fighter, weapon)))];
        for (var time = 0f; time < Seconds; time += Clock.Delta)
        {
            Heal(building.GetBuildingHealth());
            foreach (var fighter in fighters)
                Heal(fighter.HealthComponent);
            Pacify(SquadController.Instance.GetSquad());
            game.Loop.Step();
        }

        return guns.Where(gun => gun.DamagePerSecond > 0).GroupBy(gun => gun.Fighter)
            .ToDictionary(own => own.Key, own => own.Sum(gun => gun.DamagePerSecond));
    }

    /// <summary>The same for a mech, who fights harder as his health falls, in a fight of usual length.</summary>
    public static double OfMech(PlayedGame game, EnemyBaseController mech)
    {
        const float Length = 20;
        game.WaitUntil(() => mech.AiBrain!.OkToDamage, "its rise");
        List<Gun> arms = [.. Armed(mech).Select(weapon => new Gun(mech, weapon))];
        var health = mech.HealthComponent!;
        for (var time = 0f; time < Length; time += Clock.Delta)
        {
            health.SetFullHealth(health.MaxHealth * (1 - (time / Length)), health.MaxHealth);
            Pacify(SquadController.Instance.GetSquad());
            game.Loop.Step();
        }

        return arms.Sum(arm => arm.Damage) / Length;
    }

    static IEnumerable<WeaponProjectile> Armed(EnemyBaseController fighter) =>
        fighter.Host.AllBelow<WeaponProjectile>().Where(weapon => weapon.AttackDamageHandler != null);

    static void Pacify(IEnumerable<EnemyBaseController> squad)
    {
        foreach (var member in squad)
        {
            member.HealthComponent!.SetFullHealth(Unhurt, Unhurt); // guards rest for a moment when one falls
            member.GetWeaponProjectile().Alive?.ForceDisabled = true;
        }
    }

    static void Heal(Health? health) => health.Alive?.SetFullHealth(health!.MaxHealth, health.MaxHealth);

    sealed class Gun
    {
        (double Time, double Damage)? first, last;

        public Gun(EnemyBaseController fighter, WeaponProjectile weapon)
        {
            Fighter = fighter;
            weapon.OnFireEvent += (shots, _) =>
            {
                var target = DefenceFigures.Target(weapon.WeaponDBInstance!.GetDamageElement());
                Damage += shots * weapon.AttackDamageHandler!.ApplyToReceiver(target);
                var endsRound = weapon.GetCurrentClipAmmo() == 0 && Damage > (last?.Damage ?? 0);
                if (endsRound)
                    (first, last) = (first ?? (Clock.Now, Damage), (Clock.Now, Damage));
            };
        }

        public EnemyBaseController Fighter { get; }

        public double Damage { get; private set; }

        public double DamagePerSecond => (first, last) is ({ } from, { } to) && to.Time > from.Time
            ? (to.Damage - from.Damage) / (to.Time - from.Time)
            : 0;
    }
}
