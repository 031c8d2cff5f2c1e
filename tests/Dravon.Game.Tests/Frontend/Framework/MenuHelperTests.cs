using static Dravon.MenuMode_Helpers;
using static Dravon.ModalToolTipDialog;

namespace Dravon.Game.Tests;

/// <summary>What the helpers make of the game's own texts and cards.</summary>
public sealed class MenuHelperTests
{
    [Fact]
    public void Numbers_are_cut_and_times_name_their_two_largest_units()
    {
        using var game = new ConnectedGame();

        Assert.All<(long Number, string Text)>(
            [
                (999, "999"), (1000, "1.0k"), (1999, "1.9k"), (99_999, "99.9k"), (100_000, "100k"), (999_999, "999k"),
                (1_000_000, "1.0M"), (100_000_000, "100M"), (-1500, "-1.5k"), (long.MinValue, "-9223372036854M"),
            ],
            row => Assert.Equal(row.Text, FormatNumberToMinimal(row.Number)));

        Assert.All<(string Span, string Long, string Short, string Ago)>(
            [
                ("0:0:0", "0s", "0s", "0s ago"), ("0:0:59.9", "59s", "59s", "59s ago"),
                ("0:1:0", "1 minute", "1m", "1m ago"), ("0:1:1", "1m 1s", "1m 1s", "1m ago"),
                ("2:0:30", "2 hours", "2h", "2h ago"), ("1.0:5:0", "1 day", "1d", "1d ago"),
                ("1824.21:0:0", "1824d 21h", "1824d 21h", "1824d ago"),
                ("1825.0:0:0", "1825 days", "1825d", "ages ago"),
            ],
            row =>
            {
                var span = TimeSpan.Parse(row.Span);
                Assert.Equal(
                    (row.Long, row.Short, row.Ago), (FormatTime(span), FormatTimeShort(span), FormatTimeAgo(span)));
            });
    }

    [Fact]
    public void Experience_climbs_the_levels_and_stops_where_the_chain_is_broken()
    {
        using var game = new ConnectedGame();
        var (first, second) = (Hero(1), Hero(2));
        (first.LevelUpCost, second.LevelUpCost) =
            ([new(Commodities.Gold, 5), new(Commodities.XP, 100)], [new(Commodities.XP, 250)]);

        Assert.Equal(
            [(1, 0, 100), (1, 99, 100), (2, 0, 250), (2, 249, 250)], ((long[])[0, 99, 100, 349]).Select(Progress));

        second.LevelUpCost = [CommodityAmount.Parse("commodityXP:many")];
        Assert.Equal((2, 900, 0), Progress(1000));
        (second.LevelUpCost, second.LevelUpID) = ([new(Commodities.XP, 1)], "heroNobody");
        Assert.Equal((2, 900, 0), Progress(1000));
        (first.LevelUpCost, second.LevelUpCost, second.LevelUpID) =
            ([new(Commodities.XP, 0)], [new(Commodities.XP, 0)], first.FriendlyID);
        Assert.Equal(5, Progress(5).Progress);

        static HeroCardDefinition Hero(int level) =>
            CardDefinitionManager.Instance.CardDefinition<HeroCardDefinition>($"heroHero_1_{level}")!;

        static (int Level, long Progress, int Required) Progress(long xp)
        {
            GetXPProgress(xp, out var level, out var progress, out var required, out _);
            return (level, progress, required);
        }
    }

    [Fact]
    public void A_reward_is_hidden_by_its_kind_or_by_the_strongest_filter()
    {
        using var game = new ConnectedGame();
        var tunables = MetaConstsManager.MetaConsts;
        (tunables.FilterRewardCards, tunables.FilterRewardCards_ForceIn) = (["commodity"], ["commodityG"]);
        tunables.FilterRewardCards_ForceOut = ["commodityGem"];

        string[] rewards =
            ["commodityGold:5", "commodityGem", "commodityOil", "commodityXP:5", "heroHero_1_2", "buildingHQ_1", ""];
        Assert.Equal(
            ["commodityGold:5", "commodityXP:5", "heroHero_1_2"],
            rewards.Where(id => ShouldShowCard(id, ["commodityXP", "commodityGem", "building"])));
    }

    [Theory]
    [InlineData(0, "LeagueLarge_0", "")]
    [InlineData(1, "LeagueLarge_1", "LeagueLarge_LVL3")]
    [InlineData(21, "LeagueLarge_7", "LeagueLarge_LVL1")]
    [InlineData(99, "LeagueLarge_8", "")]
    public void Three_steps_make_a_league(int index, string major, string minor)
    {
        GetLeagueIconsFromIndex(index, out var majorIcon, out var minorIcon);

        Assert.Equal((major, minor), (majorIcon, minorIcon));
    }

    [Theory]
    [InlineData("1, 3 - 5,8", 5)]
    [InlineData("-4,5-3,x,1-2-3,", 0)]
    [InlineData("2147483646-2147483647", 2)]
    [InlineData("0-2147483647", 10_000)]
    public void A_list_of_indices_skips_nonsense_and_has_an_end(string text, int count) =>
        Assert.Equal(count, ExtractIndicesFromCommaSeparatedString(text).Count);

    [Theory]
    [InlineData(HorizontalLayout.Auto, 20, 20, 0)]
    [InlineData(HorizontalLayout.Auto, 560, 200, 1)]
    [InlineData(HorizontalLayout.Auto, 290, 240, 0)] // from its left edge it would leave the screen
    [InlineData(HorizontalLayout.Right, 560, 600, 0)]
    [InlineData(HorizontalLayout.Beside, 20, 60, 0)]
    [InlineData(HorizontalLayout.Beside, 560, 160, 1)]
    [InlineData(HorizontalLayout.DockCentre, 0, 0, 0.5f)]
    [InlineData(HorizontalLayout.DockCentre, 600, 240, 0.5f)]
    [InlineData((HorizontalLayout)9, 20, 20, 0)]
    public void A_tip_stands_by_its_target_and_on_the_screen(
        HorizontalLayout layout, float x, float left, float pivot) =>
        Assert.Equal((left, pivot), PlaceAcross(layout, new(x, 0, 40, 40), bubble: 400, screen: 640));
}
