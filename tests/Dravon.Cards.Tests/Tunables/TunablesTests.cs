using System.Text.Json;

namespace Dravon.Cards.Tests;

public class TunablesTests
{
    [Fact]
    public void Keys_are_exact_and_numbers_are_rounded_to_even()
    {
        var tunables = MetaConsts.Parse(
            """{"TweakVersion":9,"bargeMax":2.5,"feedbackLen":3.5,"followRouteMinTime":60,"GPGCacheEnable":3,"liveOffers":null,"x":[{}]}""");

        Assert.Equal(
            (0, 2, 4, 60f, 3),
            (tunables.TweakVersion, tunables.BargeMax, tunables.FeedbackLen, tunables.FollowRouteMinTime,
                tunables.GPGCacheEnable));
        Assert.Equal((0, 2f), (tunables.LiveOffers.Count, tunables.FollowRouteMaxTime));
    }

    [Theory]
    [InlineData(0, true, 200)]
    [InlineData(350, false, 200)]
    [InlineData(350, true, 400)]
    [InlineData(4000, true, 0)]
    [InlineData(0, false, 4000)]
    public void The_trophies_that_a_cartel_asks_for_go_up_and_down_in_steps_and_come_round(
        int trophies, bool up, int next) =>
        Assert.Equal(next, World.Tunables.StepRequiredTrophies(trophies, up));

    [Theory]
    [InlineData("""{"bargeMax":"4"}""")]
    [InlineData("""{"bargeMax":null}""")]
    [InlineData("""{"bargeMax":1e30}""")]
    [InlineData("""{"offerIAP_DurationInMinutes":1.5}""")]
    [InlineData("""{"enablePushLoginRewards":"yes?no"}""")]
    [InlineData("""{"offerIAP_ProductID":3}""")]
    [InlineData("{} {}")]
    [InlineData("")]
    public void A_value_of_the_wrong_kind_fails_the_file(string json) =>
        Assert.ThrowsAny<JsonException>(() => MetaConsts.Parse(json));

    [Theory]
    [InlineData(-1, "a", 1.5f)]
    [InlineData(33.3f, "a", 1.5f)]
    [InlineData(33.4f, "b", 1.5f)]
    [InlineData(100, "c", 2f)]
    public void One_number_chooses_among_all_alternatives(float rand, string text, float scale)
    {
        var tunables = MetaConsts.Parse("""{"dailyLoginRewards":["a?b?c"],"damageEnemyScale":"1.5?2"}""");
        tunables.ConcreteABTests(rand);

        Assert.Equal((text, scale), (tunables.DailyLoginRewards[0].Value, tunables.DamageEnemyScale.Value));
    }

    [Theory]
    [InlineData(1000, 10)]
    [InlineData(5500, 30)]
    [InlineData(5501, 31)]
    [InlineData(19000, 90)] // the last line goes on
    [InlineData(-500, 0)]
    public void Prices_lie_on_the_lines_between_the_thresholds(int amount, int gems) =>
        Assert.Equal(gems, GemPrices.Price(amount, [0, 0, 1000, 10, 10000, 50]));
}
