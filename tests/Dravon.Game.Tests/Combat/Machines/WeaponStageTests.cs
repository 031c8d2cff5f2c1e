namespace Dravon.Game.Tests;

public sealed class WeaponStageTests : FiringRange
{
    /// <returns>The machine, and for each of its three weapons 1 if it is armed.</returns>
    (AIBrain Brain, Func<string> Armed) Machine(string settings)
    {
        var body = Dummy(0, 5);
        var guns = Array.ConvertAll([0, 1, 2], x => Gun("buggygun", Weapon.OwnerType.EnemyVehicle, x));
        foreach (var gun in guns)
            gun.Transform.SetParent(body.Transform);
        Loop.Step();

        var brain = body.Host.Add<AIBrain>();
        brain.SetAIActions($"weaponstages:{settings}");
        brain.PostWeaponAdd();
        return (brain, () => string.Concat(guns.Select(gun => gun.Host.Active && gun.GetBulletPattern()!.IsFiring() ? 1 : 0)));
    }

    [Theory]
    [InlineData("stageValues=1,0.6,0.3", "100 110 111")]
    [InlineData("stageValues=1,0.6,0.3:single=true", "100 010 001")]
    [InlineData("stageValues=1,0.6", "100 100 100")] // a threshold is missing: it stays as it was armed
    public void Weapons_come_out_as_the_health_falls(string settings, string expected)
    {
        var (brain, armed) = Machine(settings);

        var seen = Array.ConvertAll([1000, 600, 100], health =>
        {
            brain.OwnerChar!.HealthComponent!.SetHealth(health);
            Loop.Step(2);
            return armed();
        });

        Assert.Equal(expected, string.Join(' ', seen));
    }

    [Fact]
    public void A_countdown_changes_the_weapons_without_silencing_them()
    {
        var (_, armed) = Machine("stageType=1:countdown=4:stageValues=1,0.5,0.1:single=true");

        Loop.Step(110);
        Assert.Equal("100", armed());
        Assert.InRange(InFlight.Count, 14, 18); // the two rails of a single one
        Loop.Step(20);
        Assert.Equal("010", armed());
    }
}
