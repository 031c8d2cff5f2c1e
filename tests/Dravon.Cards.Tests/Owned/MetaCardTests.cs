using System.Text.Json;
using static Dravon.Cards.Tests.World;

namespace Dravon.Cards.Tests;

public class MetaCardTests
{
    const string Everything = """
        {"FID":"f","IID":"i","V":1,"VU":2,"VP":3,"VE":4,"E":"100","EV":5000000000,"EVU":6,"EVB":7,"EVI":8,"EVP":9,"EVE":10,"T":"200","P":11,"U":[1],"S":12,"X":[5,7],"Y":[3,2],"A":[1],"G":[1],"CT":"300","VS":1.5,"C":["a"],"CR":[2],"R":["r"],"AF":["x"],"AI":["s1",""],"AA":[100],"TS":["400",null],"GSA":["g"],"GSA2":["h"]}
        """;

    [Fact]
    public void A_copy_has_every_member_and_shares_no_array()
    {
        var card = WireJson.Read<MetaCard>(Everything);
        var copy = new MetaCard(card);
        (card.GridX, card.R![0], card.AI![0]) = (99, "changed", "changed");

        Assert.Equal(Everything, WireJson.Write(copy));
    }

    [Fact]
    public void Keys_are_exact_and_properties_serve_as_keys_too()
    {
        var card = WireJson.Read<MetaCard>("""{"fID":"x","v":3,"Value":7,"IID":256,"new":{"a":[1]},"X":[]}""");

        Assert.Equal(("", 7, 0), (card.FID, card.V, card.GridX));
        Assert.Equal(new MetaID(256), card.IID);
        Assert.Equal(10, card.IID.ID!.Length);
        Assert.ThrowsAny<JsonException>(() => WireJson.Read<MetaCard>("""{"V":"many"}"""));
    }

    [Fact]
    public void Free_ids_stay_below_those_in_use()
    {
        MetaID.SetMinimum("-70000");
        MetaID.SetMinimum("-3");
        MetaID.SetMinimum("abc");

        Assert.True(int.Parse(MetaID.DebugFreeID()) < -70000);
        Assert.Equal([false, false, false, true], new MetaID[] { new(), "", "0", "00" }.Select(id => id.Valid));
    }

    [Theory]
    [InlineData(-1, false, 0, 1f)]
    [InlineData(30, true, 30, 0.5f)]
    [InlineData(65, true, 60, 0f)] // two clocks never quite agree
    [InlineData(71, true, 71, 0f)]
    public void Progress_follows_the_time_left(int left, bool running, int shown, float completion)
    {
        var answer = Card("buildingHQ_1", secondsLeft: left)
            .UnderConstruction(out var remaining, out var done, Player());

        Assert.Equal((running, shown, completion), (answer, (int)remaining.TotalSeconds, done));
    }

    [Theory]
    [InlineData(-5, 0)]
    [InlineData(300, 0)]
    [InlineData(300.2f, 2)] // a started second is a whole second
    [InlineData(3600, 20)]
    [InlineData(3601, 21)] // a started gem is a whole gem
    public void Finishing_costs_by_the_time_left(float seconds, int gems) =>
        Assert.Equal(gems, Card("buildingHQ_1", secondsLeft: seconds).GetFinishCost(Player()));

    [Theory]
    [InlineData(0, "commodityGold:100")]
    [InlineData(3600, "commodityGold:100 commodityGem:20")]
    public void To_have_a_thing_at_once_costs_its_price_and_gems_for_the_time(int seconds, string price) =>
        Assert.Equal(price, string.Join(' ', CommodityAmount.AtOnce(
            [new(Commodities.Gold, 100)], TimeSpan.FromSeconds(seconds), Player(Card(Commodities.Gold, 100)))));

    [Theory]
    [InlineData(2, 310)]
    [InlineData(48, 1500)] // full
    [InlineData(-1, 10)] // resting
    public void A_producer_fills_up_by_the_hour(int hoursAgo, int amount)
    {
        var mine = new MetaCard { FID = "buildingGoldMine_1", VS = 10, CT = new ServerTime(Now.AddHours(-hoursAgo)) };

        Assert.Equal(amount, mine.ProductionValue(Player()), 0.01);
    }

    [Fact]
    public void An_upgrade_is_refused_for_the_first_reason_that_applies()
    {
        var (camp, gold, gems) = (Card("buildingBootCamp_2"), Card("commodityGold", 99999), Card("commodityGem", 999));
        var (hq, busy) = (Card("buildingHQ_3"), Card("placementPalm_0", secondsLeft: 9));

        Assert.Equal(
            ResourceErrorType.UnderConstruction,
            Card("buildingHQ_16", secondsLeft: 9).CanUpgrade(false, Player()));
        Assert.Equal(ResourceErrorType.AtMaximumLevel, Card("buildingHQ_16").CanUpgrade(false, Player()));
        Assert.Equal(
            ResourceErrorType.SubContentUnderConstruction,
            camp.CanUpgrade(false, Player(Card("attributeTroopRunner_2", secondsLeft: 9))));
        Assert.Equal(ResourceErrorType.InsufficientHeroLevel, hq.CanUpgrade(false, Player(Card("heroHero_1_4"))));
        Assert.Equal(ResourceErrorType.MissingDependency, camp.CanUpgrade(false, Player(Card("buildingHQ_2"))));
        Assert.Equal(ResourceErrorType.InsufficientBuilders, camp.CanUpgrade(false, Player(hq, busy, gold)));
        Assert.Equal(ResourceErrorType.None, camp.CanUpgrade(true, Player(hq, busy, gems)));
        Assert.Equal(ResourceErrorType.InsufficientFunds, camp.CanUpgrade(false, Player(hq, gems)));
    }

    [Theory]
    [InlineData(0, 10f, "s_5", 0, 6f)] // stops where the rank changes
    [InlineData(2, 10f, "s_5", 0, 8f)]
    [InlineData(0, 2.5f, "s_1", 2, 0.5f)]
    [InlineData(0, 0.5f, "s_1", 0, 0.5f)] // a fraction moves nothing, and must still end
    public void Stored_levels_turn_into_steps(int value, float store, string id, int valueAfter, float storeAfter)
    {
        var catalog = CatalogOf(
            "squad",
            "'friendlyID':'s_0','levelUpID':'s_1','levelUpReward':['b','c']",
            "'friendlyID':'s_1','rank':1,'level':1,'levelUpID':'s_5'",
            "'friendlyID':'s_5','rank':1,'level':5,'levelUpID':'s_6'",
            "'friendlyID':'s_6','rank':2,'level':6");
        var card = new MetaCard { FID = "s_0", V = value, VS = store, R = ["a"], T = new ServerTime(Now) };

        LevelUpRule.Complete(card, catalog);

        Assert.Equal((id, valueAfter, storeAfter, null), (card.FID, card.V, card.VS, card.T));
        Assert.Equal(["a", "b", "c"], card.R);
    }

    [Fact]
    public void The_log_text_tells_what_a_building_has_loaded()
    {
        var gun = new MetaCard { FID = "buildingGunKettle_1", IID = "b1", AF = ["x", "y"], AA = [100] };

        Assert.Equal("buildingGunKettle_1\nIntID = b1\nAssigned FID\nx : 100\ny : ????\n", gun.ToString(Player()));
    }
}
