using static Dravon.Game.Tests.SkillRaid;

namespace Dravon.Game.Tests;

public sealed class PetTests
{
    const int Moss = 3, Fuse = 19, Lighthouse = 31, Sunny = 32;

    [Theory]
    [InlineData(Lighthouse, 0f)]
    [InlineData(Sunny, 1.5f)]
    public void A_pet_fights_beside_its_keeper_and_leaves_with_him(int keeper, float height)
    {
        using var raid = new SkillRaid([keeper, 1], pictures: true);
        var (game, pet) = (raid.Game, Leader.GetPlayerSpawner()!.SidekickController()!);
        raid.HoldFire();
        pet.GetWeaponProjectile()!.ForceDisabled = false;
        game.Run("wait 1");
        MissionManager.Instance.Mission_dmgdt = 0;
        game.Run($"move to 0.75 0.2 in 0.3\nwait 1.5\nscreenshot pet-{keeper}.png");
        Assert.True(pet.AiBrain!.IsOnScreen(0, 0));
        Assert.Equal(height, pet.Transform.Position.Y - Leader.Transform.Position.Y, tolerance: 0.3f);

        // The crab seeks its targets; the chick fires from its keeper's side.
        game.WaitUntil(
            () => keeper == Lighthouse ? MissionManager.Instance.Mission_dmgdt > 0 : ProjectileManager.Instance.FriendlyProjectiles.Count > 0,
            "the pet's fire", seconds: 10);

        raid.Swap(1);
        game.Run("wait 3");
        Assert.True(!pet.AiBrain.IAmActive && pet.AiBrain.IsOffScreen(0, 0));

        raid.Swap(0);
        game.Run("wait 3");
        Assert.True(pet.AiBrain.IsOnScreen(0, 0));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Each_keeper_gets_his_own_pet_in_every_raid_and_no_skill_outlasts_the_victory()
    {
        using var raid = new SkillRaid([Sunny, Fuse, Lighthouse, Moss], pictures: true);
        var game = raid.Game;
        ExpectPets();
        raid.SkipTo(building => building.BuildingSubType == Cards.BuildingCardDefinition.BuildingSubTypeHomeBase);
        raid.HoldFire();

        EquippedSkill[] running = [raid.Fire(2), raid.Fire(3)];
        game.Run("wait 0.6\nscreenshot skills-hq.png\nrelease");
        game.WinFight();
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");
        game.Run("wait 1.5\nscreenshot skills-victory.png");
        Assert.All(running, skill => Assert.True(skill is { IsRunning: false, IndividualEffects: [] }));

        game.LeaveResults();
        game.StartMission("isle01");
        game.WaitForFight();
        ExpectPets();
        Assert.True(Skills.CanActivateSkillButton(3));
        Assert.Empty(game.Problems);

        static void ExpectPets() => Assert.Equal(
            ["petgyro", null, "petcrab", null],
            Squad.SquadSpawners.Select(node => node.SidekickController().Alive?.AiBrain!.EnemyCard!.Name));
    }

    [Fact]
    public void A_member_with_a_jetpack_hovers_and_follows_the_mouse()
    {
        using var raid = new SkillRaid([Fuse], pictures: true);
        raid.Game.Run("move to 0.8 0.2 in 0.2\nscreenshot jetpack.png\nwait 0.5");

        var place = Leader.Transform.Position;
        Assert.Equal(0.5f, place.Y - SquadGround.HeightAt(place)!.Value, tolerance: 0.01f);
        Assert.InRange(Leader.AiBrain!.VNormalisedScreen.X, 0.7f, 0.9f);
        Assert.NotNull(Leader.Host.Below("Flames"));
    }
}
