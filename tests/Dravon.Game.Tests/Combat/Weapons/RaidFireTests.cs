using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class RaidFireTests
{
    readonly FairPlayer player = new();

    [Fact]
    public void The_first_hut_stops_shots_and_falls_when_its_guards_are_shot()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("tut1");
        var hut = game.WaitForFight();
        PlayUntil(game, () => ProjectileManager.Instance.EnemyProjectiles.Count > 0, "the guards' fire");
        PlayUntil(game, () => ProjectileManager.Instance.FriendlyProjectiles.Count > 1, "the squad's fire");
        game.Run("screenshot guns-tut1.png");

        var ahead =
            new Ray(hut.Transform.Position + hut.Transform.Forward * 8 + Vector3.Up * 2, -hut.Transform.Forward);
        Assert.True(
            Physics.Ray(ahead, 8, 1 << (int)Layers.Default, out var hit)
            && hit.Collider.Transform.IsBelow(hut.Transform));

        PlayUntil(game, () => hut.GetCurrentHealth() <= 0, "the fall of the hut");
        Assert.InRange(WeaponStatManager.GetShotHitPercentage(Weapon.OwnerType.PlayerHuman), 1, 100);
        Assert.Contains(WeaponStatManager.CopyKillList(), kill => kill.WeaponID.Length > 0);
    }

    [Fact]
    public void A_blast_of_the_squad_hurts_a_wall_and_one_of_the_guards_does_not()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        game.StartMission("isle05");
        BuildingDestructibleGroup? wall;
        while ((wall = game.WaitForFight().Host.Below<BuildingDestructibleGroup>()) == null)
            game.WinFight();

        var receiver = wall.ReceiverDamageHandler!; // attacks may ask what it is
        Assert.All(["BUILDING", "DEFENCE", "WALL"], key => Assert.True(receiver.IsKeyActive(key, receiver), key));

        var part = wall.FindNearestDestructibleToPosition(wall.Transform.Position)!.Get<Collider>()!;
        var (full, place) = (wall.CurrentHealth, part.Bounds.Max + Vector3.Right * 2);
        foreach (var (source, damage) in (ReadOnlySpan<(Weapon.AttackSource, bool)>)
            [(Weapon.AttackSource.Enemy, false), (Weapon.AttackSource.Crew_Slot0, true)])
        {
            VolumeDamage.Spawn(
                place, FigureFixture.Shot(DamageElement.RED, 10).AttackDamageHandler, 3, 0, source, "egg", null);
            Assert.Equal(damage, wall.CurrentHealth < full);
        }

        var member = SquadController.Instance.GetActiveSquadMember()!;
        var lobber = Gun(game, "lobber_RED", Weapon.OwnerType.PlayerHuman, member.Transform.Position + Vector3.Up);
        var before = (Wall: wall.CurrentHealth, Member: member.GetHealth());
        member.AiBrain!.Enabled = false;
        lobber.AttackDamageHandler = FigureFixture.Shot(DamageElement.RED, full / 2).AttackDamageHandler;
        lobber.FireSingle(part.Bounds.Center);
        game.WaitUntil(() => wall.CurrentHealth < before.Wall - full / 4, "the egg", seconds: 1);
        Assert.Equal(before.Member, member.GetHealth());
    }

    [Fact]
    public void A_bomb_bursts_on_the_island_beside_the_squad()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1");
        var hut = game.WaitForFight();
        var member = SquadController.Instance.GetActiveSquadMember()!;
        var tower = Gun(game, "turret_YEL", Weapon.OwnerType.EnemyTurret, Vector3.Zero);
        tower.Transform.Position = member.Transform.Position + Vector3.Up * 4 - hut.Transform.Forward * 5;
        tower.AttackDamageHandler = FigureFixture.Shot(DamageElement.YELLOW, 60).AttackDamageHandler;
        var health = member.GetHealth();

        tower.FireSingle(member.Transform.Position + hut.Transform.Right * 2);
        game.WaitUntil(() => health - member.GetHealth() >= 30, "the bomb", seconds: 1.5f);
    }

    /// <summary>One that the mission has not brought along.</summary>
    static WeaponProjectile Gun(PlayedGame game, string id, Weapon.OwnerType owner, Vector3 place)
    {
        var loading = WeaponManager.Instance.Run(WeaponManager.Instance.AddCharacterViewerWeaponAsync(id));
        var loaded = false;
        ProjectileManager.Instance.LoadProjectiles(_ => loaded = true);
        game.WaitUntil(() => loaded && !loading.Running, id);

        var gun = WeaponManager.Instance.CreateWeapon(WeaponDatabase.CreateWeaponInstance(id), owner, 0)!;
        gun.Transform.Position = place;
        return gun.Get<WeaponProjectile>()!;
    }

    void PlayUntil(PlayedGame game, Func<bool> done, string what) => game.WaitUntil(() =>
    {
        player.Step();
        return done();
    }, what);
}
