using static Dravon.Game.Tests.SkillRaid;

namespace Dravon.Game.Tests;

public sealed class PetTests
{
    const int Lighthouse = 31, Sunny = 32, Fuse = 19;

    [Theory]
    [InlineData(Lighthouse, 0f)]
    [InlineData(Sunny, 1.5f)]
    public void A_pet_fights_beside_its_keeper_and_leaves_with_him(int keeper, float height)
    {
        using var raid = new SkillRaid([keeper, 1], pictures: true);
        var (game, pet) = (raid.Game, Leader.GetPlayerSpawner()!.SidekickController()!);
        Leader.GetWeaponProjectile()!.ForceDisabled = true;
        MissionManager.Instance.Mission_dmgdt = 0;
        game.Run($"move to 0.75 0.2 in 0.3\nwait 1.5\nscreenshot pet-{keeper}.png");
        Assert.True(pet.AiBrain!.IsOnScreen(0, 0));
        Assert.Equal(height, pet.Transform.Position.Y - Leader.Transform.Position.Y, tolerance: 0.3f);

        game.Run("move to 0.5 0.2 in 0.3");
        game.WaitUntil(() => MissionManager.Instance.Mission_dmgdt > 0, "the pet's first hit", seconds: 15);

        raid.Swap(1);
        game.Run("wait 3");
        Assert.True(!pet.AiBrain.IAmActive && pet.AiBrain.IsOffScreen(0, 0));

        raid.Swap(0);
        game.Run("wait 3");
        Assert.True(pet.AiBrain.IsOnScreen(0, 0));
        Assert.Empty(game.Problems);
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
