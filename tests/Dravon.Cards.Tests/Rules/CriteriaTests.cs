using static Dravon.Cards.Tests.World;

namespace Dravon.Cards.Tests;

public class CriteriaTests
{
    [Theory]
    [InlineData("commodityGold:1000", true)]
    [InlineData("commodityGold:1500", false)]
    [InlineData("commodityGoldUsed==7", true)]
    [InlineData("(commodityGoldPvP==3)&&(commodityGoldPvE==4)", true)]
    [InlineData("(buildingWallCount==2)&&(buildingWallLevel==4)", true)] // level 0 counts in neither
    [InlineData("(hqLevel>=3)&&(inClan==1)", false)]
    [InlineData("`miscQuest:1", true)]
    [InlineData("miscQuest:1", false)]
    [InlineData("collectedQuest_q01", true)]
    [InlineData("missionisle01_TotalWon:2", true)]
    [InlineData("daysSinceFirstLogin==0", true)] // before there is a first login
    [InlineData("unheardOf==0", true)]
    public void Names_stand_for_the_players_values(string criterion, bool holds)
    {
        MetaCard[] cards =
        [
            new() { FID = "commodityGold", V = 1200, VU = 7, VP = 3, VE = 4 }, new() { FID = "miscQuest", C = ["q01"] }, Card(
                "buildingHQ_3"),
            Card("buildingWall_0"), Card("buildingWall_2"), Card("buildingWall_4"),
        ];
        var player = new StoredPlayer(
            Catalog,
            Buffs,
            Tunables,
            cards,
            Now,
            missionStats: [new() { Hash = "isle01", TotalWon = 2 }]);

        Assert.Equal(holds, player.Criteria.Hold([criterion]));
    }

    [Theory]
    [InlineData("2021-01-02", "2021-01-03", 1, 53)] // Saturday to Sunday
    [InlineData("2021-01-03", "2021-01-09", 0, 1)]
    [InlineData("2018-12-01", "2018-12-31", 5, 53)]
    public void Weeks_are_counted_from_Sunday_and_numbered_from_Monday(
        DateTime from, DateTime to, int between, int number) =>
        Assert.Equal((between, number), (GameCalendar.WeeksBetween(from, to), GameCalendar.GetWeekNumber(to)));

    [Fact]
    public void What_is_lacking_is_told_of_the_sum_of_a_price()
    {
        CommodityAmount[] costs =
            [new("commodityGold", 600), new("commodityOil", 5), new("commodityGold", 500), new("commodityHero", 2)];
        var player = Player(Card("commodityGold", 100), Card("commodityOil", 5));

        Assert.Equal(
            [new("commodityGold", 1000), new("commodityHero", 2)],
            CommodityLists.MissingCommoditiesList(costs, player));
    }

    [Theory]
    [InlineData("[0]%", 10, 220)]
    [InlineData("%+[0]", -10, 180)]
    [InlineData("#[0]", 3, 3)]
    [InlineData("[0]", -300, 0)]
    [InlineData("#x", 1, 200)]
    public void A_buff_sets_scales_or_adds(string effect, float value, float result)
    {
        var definition = new BuffDefinition
        {
            ModifyStat = ["BuildCost", "BuildCost"],
            Effect = [effect, "#1"],
            Condition = ["", "Event=$ANY"],
        };
        var buff = new EquippedBuff("b", definition, [value], "", EquippedBuff.SourceType.Test);

        Assert.Equal((result, 200), (buff.Modify(200, Stats.BuildCost), buff.Modify(200, Stats.BuildTime)));
    }
}
