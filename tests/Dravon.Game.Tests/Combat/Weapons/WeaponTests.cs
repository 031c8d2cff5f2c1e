using static Dravon.Weapon;

namespace Dravon.Game.Tests;

public sealed class WeaponTests : FiringRange
{
    [Theory]
    [InlineData("carbine_BLUE", false, true, false)]
    [InlineData("needle_RED", true, false, false)]
    [InlineData("range_burst", false, false, true)]
    public void A_weapon_takes_only_the_requests_of_its_kind(string id, bool single, bool automatic, bool burst)
    {
        Assert.Equal((single, automatic, burst), (Gun(id).FireSingle(), Gun(id).FireAutomatic(), Gun(id).FireBurst()));

        var gun = Gun(id);
        Assert.True(gun.FireMultiple(null, 2));
        Assert.False(gun.FireMultiple(null, 2));
    }

    [Theory]
    [InlineData(OwnerType.PlayerHuman)]
    [InlineData(OwnerType.Enemy)]
    public void A_burst_empties_the_clip_at_its_rate_and_a_reload_cannot_be_cut_short(OwnerType owner)
    {
        var (gun, fired) = (Gun("range_burst", owner), 0);
        gun.OnFireEvent += (shots, _) => fired += shots;
        gun.FireBurst();
        Loop.Step(15);
        Assert.Equal(3, fired);
        Loop.Step(30);
        Assert.Equal((5, 0, false), (fired, gun.GetCurrentClipAmmo(), gun.CanFire()));

        gun.Reload(0.5f);
        gun.StopFire(true);
        Loop.Step(25);
        Assert.False(gun.FireBurst());
        Loop.Step(7);
        Assert.Equal((5, true), (gun.GetCurrentClipAmmo(), gun.CanFire()));
    }

    [Theory]
    [InlineData(OwnerType.PlayerAI, 2, 0.05f)] // pays for all that is overdue
    [InlineData(OwnerType.Enemy, 4, -0.15f)] // catches up shot by shot
    public void Overdue_shots_are_carried_over(OwnerType owner, int clip, float timeout)
    {
        var gun = Gun("range_burst", owner);
        gun.FireBurst(amount: 5);
        gun.SetFireTimeOutTime(-0.25f + 1f / Clock.Rate);
        Loop.Step();

        Assert.Equal(clip, gun.GetCurrentClipAmmo());
        Assert.Equal(timeout, gun.GetFireTimeOutTime(), 0.001f);
        Assert.Single(InFlight);
    }

    [Fact]
    public void Pellets_fan_out_from_the_aim_and_count_towards_the_accuracy()
    {
        var (gun, target) = (Gun("scatter_RED"), Dummy(0, 12));
        gun.FireSingle(ChestOf(target));
        Loop.Step();
        var pellets = InFlight.OrderBy(pellet => pellet.BlastIndex).Select(pellet => pellet.Transform.Forward).ToList();
        Assert.Equal(5, pellets.Count);
        Assert.Equal(0, pellets[0].X, 0.001f);
        Assert.Equal(12 / 45f, pellets[4].X, 0.02f);

        Loop.Step(40);
        Assert.Equal(
            (1, 40f),
            (WeaponStatManager.Global_GetShotsFired(gun.Owner), WeaponStatManager.GetShotHitPercentage(gun.Owner)));
    }

    [Fact]
    public void A_gun_that_is_put_back_while_firing_is_silent_and_serves_the_other_side_as_new()
    {
        var gun = Gun("rattler_RED");
        var sound = gun.AudioShot!;
        gun.FireAutomatic();
        Loop.Step(60);
        Assert.True(Audio.IsPlaying(sound, gun.Host));

        Pooled.Release(gun.Host);
        Loop.Step(30);
        Assert.False(Audio.IsPlaying(sound));

        var next =
            WeaponManager.Instance.CreateWeapon(
                WeaponDatabase.CreateWeaponInstance("foe_fern_GRN"), OwnerType.Enemy, 0);
        Assert.Same(gun.Host, next);
        Assert.Equal((18, true, null), (gun.GetCurrentClipAmmo(), gun.CanFire(), gun.AttackDamageHandler));
    }

    [Fact]
    public void A_dropped_gun_lies_on_the_ground_until_it_goes_back_to_its_pool()
    {
        var gun = Gun("carbine_BLUE", OwnerType.Enemy);
        gun.DropWeapon(4);
        Loop.Step(230);
        Assert.InRange(gun.Transform.Position.Y, -0.1f, 0.6f);
        Loop.Step(15);
        Assert.True(gun.Get<PoolObject>()!.IsAvailable);
    }

    [Fact]
    public void A_shown_weapon_stays_loaded_until_its_last_viewer_lets_go()
    {
        var (first, second) = (Gun("popgun_RED"), Gun("popgun_RED"));
        var template = AssetManager.FindAsset(WeaponDatabase.WeaponAssetPathFromID("popgun_RED"))!;
        WeaponManager.Instance.RemoveCharacterViewerWeapon("popgun_RED");
        Loop.Step();
        Assert.True(template.Loaded && second != null);

        WeaponManager.Instance.RemoveCharacterViewerWeapon("popgun_RED");
        Loop.Step();
        Assert.True(!template.Loaded && first == null);
    }
}
