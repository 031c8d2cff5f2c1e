namespace Dravon.Game.Tests;

public sealed class RangePictureTests() : FiringRange(pictures: true)
{
    [Fact]
    public void All_seven_guns_of_the_squad_flash_sound_and_hit_through_a_whole_burst()
    {
        string[] models = ["popgun", "carbine", "scatter", "rattler", "burner", "needle", "lobber"];
        var lanes = models.Select((model, lane) =>
        {
            var kinds = WeaponDatabase.WeaponList.Where(gun =>
                gun.FriendlyID!.StartsWith(model, StringComparison.Ordinal)).ToList();
            var x = (lane - 3) * 1.8f;
            return (Gun: Gun(kinds[lane % kinds.Count].FriendlyID!, x: x), Target: Dummy(x, 10),
                Heard: new List<bool>());
        }).ToList();

        foreach (var (gun, target, heard) in lanes)
        {
            gun.OnFireEvent += (_, _) => heard.Add(Audio.IsPlaying(gun.AudioShot!, gun.Host));
            gun.FireMultiple(ChestOf(target), 99);
        }

        foreach (var (shot, steps) in (ReadOnlySpan<(int, int)>)[(0, 3), (1, 5), (2, 16)])
        {
            Loop.Step(steps);
            Loop.Screenshot(Path.Combine(Repository.Pictures, $"range-{shot}.png"));
        }

        Loop.Step(120);
        Assert.All(lanes, lane => Assert.True(
            Lost(lane.Target) > 0 && lane.Gun.WeaponTipLocator!.Transform.ChildCount > 0 && lane.Heard.Count > 1
            && !lane.Heard.Contains(false),
            lane.Gun.Name));
        Assert.Empty(Problems);
    }

    [Fact]
    public void The_widest_ring_shows_all_its_shots()
    {
        var gun = Gun("flakgun_PUR", Weapon.OwnerType.EnemyTurret);
        gun.SetBulletPattern(PatternNamed("ring_8"));
        gun.EnableBulletPatternFiring(true);
        Loop.Step(26);
        Loop.Screenshot(Path.Combine(Repository.Pictures, "range-ring.png"));

        Assert.Equal(18, InFlight.Count);

        static string PatternNamed(string name) => Json
            .Read<List<ProjectilePattern>>(
                File.ReadAllText(Path.Combine(Repository.Content, "server", "ProjectilePatterns.JSON")))
            .Single(preset => preset.PatternPreset == name).Pattern;
    }

    [Fact]
    public void The_shots_of_guards_and_towers_can_be_told_apart()
    {
        string[] ids =
            ["turret_BLU", "turret_RED", "turret_YEL", "turret_GRN", "turret_PUR", "foe_boom_YEL", "foe_carbine_GRN"];
        var guns = ids.Select((id, lane) => Gun(id, Weapon.OwnerType.EnemyTurret, (lane - 3) * 1.8f)).ToList();
        foreach (var gun in guns)
            gun.FireMultiple(gun.Transform.Position + Vector3.Forward * 12, 99);

        foreach (var (shot, steps) in (ReadOnlySpan<(int, int)>)[(0, 24), (1, 40)])
        {
            Loop.Step(steps);
            Loop.Screenshot(Path.Combine(Repository.Pictures, $"range-foes-{shot}.png"));
        }

        Assert.Empty(Problems);
    }
}
