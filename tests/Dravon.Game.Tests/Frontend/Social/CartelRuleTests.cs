/*
 * Checks the rules behind the cartel screens by calling them directly. The trophy steps and the
 * sorting need nothing but plain objects. The rules on invitations and the cached member list ask
 * about the player's own cartel, so those tests first start a game as a member.
 */
using static Dravon.Cards.MetaCartel.Accessibility;

namespace Dravon.Game.Tests;

public sealed class CartelRuleTests
{
    [Theory]
    [InlineData(50, 0, true, 50)]
    [InlineData(50, 120, true, 150)]
    [InlineData(50, 120, false, 100)]
    [InlineData(50, 0, false, 1000)]
    [InlineData(50, 1000, true, 0)]
    [InlineData(0, 7, true, 8)] // a step of 0 in the data
    public void Required_trophies_step_to_multiples_and_come_round(int step, int from, bool up, int expected)
    {
        // With a step of 50, 120 goes up to 150 and down to 100, the nearest multiples on either
        // side. Past either end it wraps: 0 goes down to the maximum of 1000, and 1000 goes up to
        // 0.
        var tunables = new MetaConsts { CartelCreateMinTrophyStep = step, CartelCreateMaxPlayerTrophy = 1000 };

        Assert.Equal(expected, tunables.StepRequiredTrophies(from, up));
    }

    [Fact]
    public void Open_cartels_come_first_then_those_that_ask_less_then_the_fuller()
    {
        MetaCartel[] sorted =
        [
            new() { NumMembers = 25 },
            new() { NumMembers = 10 },
            new() { MinTrophies = 200, NumMembers = 29 },
            new() { Access = InviteOnly, NumMembers = 29 },
        ];

        // The array is written in the expected order and reversed before sorting, so a comparer
        // that calls everything equal fails. The 29 members of the third entry don't lift it above
        // the 10 of the second, since the trophies asked for weigh more.
        Assert.Equal(sorted, Enumerable.Reverse(sorted).Order(Comparer<MetaCartel>.Create(CartelHelpers.Compare)));
    }

    [Fact]
    public void A_member_may_invite_anybody_from_another_cartel_and_loners_from_the_cartels_level_on()
    {
        using var game = PlayedGame.Start(CartelSteps.Member);
        // The slice hero[..1] used below keeps just the gold card: without a hero to judge by, the
        // answer is no even for a captain of another cartel.
        MetaCard[] hero = [new() { FID = Commodities.Gold }, new() { FID = "heroHero_1_8" }];

        Assert.True(CartelHelpers.GetCanInvitePlayerToCartelByLevel("cartel1", 1));
        Assert.False(CartelHelpers.GetCanInvitePlayerToCartelByLevel("cartel0", 30));
        Assert.False(CartelHelpers.GetCanInvitePlayerToCartelByLevel(null, 7));
        Assert.True(CartelHelpers.GetCanInvitePlayerToCartelByCards(MetaID.None, hero));
        Assert.False(CartelHelpers.GetCanInvitePlayerToCartelByCards("cartel1", hero[..1]));
    }

    [Fact]
    public void Members_are_fetched_again_only_when_their_list_is_older_than_its_lifetime()
    {
        using var game = PlayedGame.Start(CartelSteps.Member);
        var first = Fetch(minutes: 5);

        // The list is now four minutes old: young enough for a lifetime of five, which gives the
        // same instance, and too old for one of three, which gives a new one.
        game.Run("skip 4m");
        Assert.Same(first, Fetch(minutes: 5));
        Assert.NotSame(first, Fetch(minutes: 3));

        List<MetaCartelMember> Fetch(float minutes)
        {
            var done = new ServerWait();
            CartelDataManager.Instance.CachePlayerCartelMembers(minutes, done.Done);
            game.WaitUntil(() => !done.Holds, "the members");
            return CartelDataManager.Instance.GetCachedPlayerCartelMembers()!;
        }
    }
}
