namespace Dravon.Game.Tests;

public sealed class PatternFiringTests : FiringRange
{
    readonly List<(int Step, int Yaw)> fired = [];
    readonly WeaponProjectile gun;
    int start;

    public PatternFiringTests()
    {
        gun = Gun("flakgun_RED", Weapon.OwnerType.EnemyTurret);
        gun.OnCreateProjectile += (shot, _) =>
            fired.Add((Clock.Frame - start, (int)MathF.Round(shot.Transform.Forward.Heading)));
        Loop.Step();
    }

    [Theory]
    [InlineData("C:3,A:-40,A+:20,AB+:10,X:2,P:100,K:2", "-30 -10 10 -20 0 20")]
    [InlineData("C:4,A:20,AS+:90,K:2", "20 0 -20 0")]
    [InlineData("A:5,P:50|X:0,P:50|A:7,K:2", "5 7")]
    [InlineData("A:5,P:50|nonsense", "5")]
    [InlineData("A:5,P:600", "5 5")]
    public void Waves_and_volleys_leave_at_their_angles(string pattern, string yaws)
    {
        Fire(pattern, 60);

        Assert.Equal(yaws, string.Join(' ', fired.Select(shot => shot.Yaw)));
    }

    [Theory]
    [InlineData("C:3,RD:110,K:2", "7 14 20")] // what a delay runs over is taken off the next
    [InlineData("C:3,RD:110,S:-1,K:2", "0 0 0")]
    [InlineData("PI:210,P:410", "13 38")]
    [InlineData("C:1", "0 1 2 3")] // would hang if it did not wait by itself
    public void Shots_keep_their_delays_and_pauses(string pattern, string steps)
    {
        Fire(pattern, 45);

        Assert.Equal(steps, string.Join(' ', fired.Take(4).Select(shot => shot.Step)));
    }

    [Fact]
    public void Who_is_stopped_in_a_pause_waits_all_of_it_when_he_fires_again()
    {
        Fire("X:0,P:410|C:1,P:1000", 20);
        gun.EnableBulletPatternFiring(false);
        start = Clock.Frame;
        gun.EnableBulletPatternFiring(true);
        Loop.Step(45);

        Assert.Equal([25], fired.Select(shot => shot.Step));
    }

    [Fact]
    public void A_changing_flow_never_repeats_a_wave_and_the_clip_is_empty_after_each_pass()
    {
        List<int> clips = [];
        gun.OnFireEvent += (_, _) => clips.Add(gun.GetCurrentClipAmmo());
        Fire("A:1,P:30,FLOW:FRC|A:2,P:30|A:3,P:30", 60);

        Assert.All(fired.Zip(fired.Skip(1)), pair => Assert.NotEqual(pair.First.Yaw, pair.Second.Yaw));
        Assert.Equal([100, 100, 0, 100, 100, 0], clips.Take(6));
    }

    [Fact]
    public void Patterns_that_start_apart_fall_into_one_beat()
    {
        var (late, steps) = (Gun("flakgun_BLU", Weapon.OwnerType.EnemyTurret), new List<int>());
        late.OnCreateProjectile += (_, _) => steps.Add(Clock.Frame - start);
        late.SetBulletPattern("SYNCH:510");
        Fire("SYNCH:510", 11);
        late.EnableBulletPatternFiring(true);
        Loop.Step(100);

        Assert.Equal(fired.Skip(1).Select(shot => shot.Step), steps.Skip(1));
    }

    [Fact]
    public void A_weapon_that_puts_itself_away_falls_silent_and_fires_again_in_its_next_use()
    {
        gun.BindWeaponDB(WeaponDatabase.CreateWeaponInstance("foe_carbine_RED"));
        Fire("C:3,RD:100,K:1", 10);
        Assert.True(Audio.IsPlaying(gun.AudioShot!, gun.Host) && gun.IsBulletPatternFiring());
        Loop.Step(30);
        Assert.False(Audio.IsPlaying(gun.AudioShot!) || gun.IsBulletPatternFiring() || gun.Host.ActiveInHierarchy);

        Assert.Same(gun, Gun("flakgun_RED", Weapon.OwnerType.EnemyTurret));
        gun.EnableBulletPatternFiring(true);
        Loop.Step(10);
        Assert.True(gun.IsBulletPatternFiring());
    }

    [Fact]
    public void The_preview_fires_each_new_text_at_its_target_until_it_is_off()
    {
        var preview = new SceneObject("Preview").Add<ViewProjectilePatterns>();
        preview.AimAtObject = new SceneObject("Target").Transform;
        preview.AimAtObject.Position = new Vector3(10, Chest, 10);
        gun.Transform.SetParent(preview.Transform);
        Loop.Step();

        foreach (var text in (string[])["A:5,P:1000", "OFF", "A:5,P:1000", "A:-5,K:2"])
        {
            preview.SetAttackPattern(0, text);
            Loop.Step(30);
        }

        Assert.Equal([50, 40], fired.Select(shot => shot.Yaw));
    }

    void Fire(string pattern, int steps)
    {
        start = Clock.Frame;
        gun.SetBulletPattern(pattern);
        gun.EnableBulletPatternFiring(true);
        Loop.Step(steps);
    }
}
