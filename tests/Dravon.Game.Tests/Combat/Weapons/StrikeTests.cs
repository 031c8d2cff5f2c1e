using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class StrikeTests
{
    [Fact]
    public void A_mine_lies_on_the_squads_line_goes_off_underfoot_and_is_disarmed_with_its_building()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("tut1");
        var hut = game.WaitForFight();
        game.WaitUntil(ProjectileTargetArea.ActiveOk, "the fight");
        var member = SquadController.Instance.GetActiveSquadMember()!;
        var layer = new SceneObject("Layer").Add<WeaponProjectile>();
        layer.Owner = Weapon.OwnerType.Enemy;
        layer.BindWeaponDB(WeaponDatabase.CreateWeaponInstance("foe_boom_YEL"));

        var (near, far) = (Lay(), Lay());
        Assert.Equal(hut.Transform.Position.Y, near.Transform.Position.Y, 0.01f);
        Assert.Equal(0, Vector3.Dot(near.Transform.Position - member.Transform.Position, hut.Transform.Forward), 1f);

        (near.Transform.Position, far.Transform.Position) =
            (member.Transform.Position + Vector3.Up * 9, hut.Transform.Position);
        var health = member.GetHealth();
        game.WaitUntil(() => !near.Host.ActiveInHierarchy, "the blast", seconds: 1);
        Assert.InRange(health - member.GetHealth(), 15, 100);

        var timeline = far.Get<TimelineController>()!;
        Assert.Equal("Announce", timeline.ActiveRange!.Identifier);
        hut.SetDestroyed(true);
        game.WaitUntil(() => timeline.ActiveRange!.Identifier == "Disarm", "the disarming", seconds: 0.1f);

        ProjectileTargetArea Lay()
        {
            var template = Packaged.Load<SceneObject>("Range/Strike.prefab");
            var mine = Pooled.Show(template, hut.Transform.Position)!.Get<ProjectileTargetArea>()!;
            mine.OnFire(layer);
            mine.AttackDamageHandler = FigureFixture.Shot(DamageElement.YELLOW, 30).AttackDamageHandler;
            return mine;
        }
    }
}
