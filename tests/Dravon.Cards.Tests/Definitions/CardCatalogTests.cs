using System.Text.Json;
using static Dravon.Cards.Tests.World;

namespace Dravon.Cards.Tests;

public class CardCatalogTests
{
    [Fact]
    public void An_id_known_twice_belongs_to_the_earlier_list_and_the_later_entry()
    {
        var catalog = CatalogOf("squad", "'friendlyID':'hero','rank':1", "'friendlyID':'hero','rank':2");

        Assert.IsType<HeroCardDefinition>(catalog.CardDefinition("hero"));
        Assert.Equal(2, catalog.CardDefinition<SquadCardDefinition>("hero")!.Rank);
        Assert.Equal([1, 2], catalog.CardDefinitions<SquadCardDefinition>().Select(step => step.Rank));
    }

    [Theory]
    [InlineData]
    [InlineData("'level':1")]
    [InlineData("'friendlyID':'x','level':'high'")]
    [InlineData("'friendlyID':'x','layout':3")]
    public void A_broken_list_fails_the_file(params string[] buildings) =>
        Assert.ThrowsAny<JsonException>(() => CatalogOf("building", buildings));

    [Fact]
    public void Walks_along_a_circle_of_levels_end()
    {
        var catalog = CatalogOf(
            "squad",
            "'friendlyID':'a','rank':3,'levelUpID':'b'",
            "'friendlyID':'b','rank':3,'levelUpID':'a'");

        Assert.Equal(3, SquadCardDefinition.GetMaxRank(catalog.CardDefinition<SquadCardDefinition>("a")!));
    }

    [Theory]
    [InlineData("commodityGold:250", "commodityGold", 250)]
    [InlineData("squad0001_1_1:2", "squad0001_1_1:2", 0)]
    [InlineData("buildingHQ_1", "", 0)]
    public void Cards_to_show_are_made_from_ids(string id, string friendlyID, int value)
    {
        var card = Catalog.InstanceCardFromFriendlyID(id)!;

        Assert.Equal((friendlyID, value, '-'), (card.FID, card.Value, card.IID.ID![0]));
    }

    [Theory]
    [InlineData("squad0026_2_7", CardRarity.Legendary)]
    [InlineData("commodityTicket", CardRarity.Epic)]
    [InlineData("nothing", CardRarity.Rare)]
    public void Rarity_comes_from_the_base_or_the_id(string id, CardRarity rarity) =>
        Assert.Equal(rarity, Catalog.GetRarity(id, CardRarity.Rare));

    [Theory]
    [InlineData("CardFID:squad0001_1_1:2", "squad0001_1_1", 3, "")]
    [InlineData("CardFID:squad0001_1_1:2-4", "squad0001_1_1", -1, "2-4")]
    [InlineData("CardFID:commodityGold:500", "commodityGold:500", 1, "")]
    [InlineData("CardRarity:Epic:2", "", 0, "2")]
    [InlineData("CardColour:Red:x", "", 0, "x")]
    [InlineData("CardRarity:epic:2", null, null, null)]
    [InlineData("CardRarity:Epic", null, null, null)]
    public void Reward_texts_are_taken_apart(string text, string? id, int? count, string? countText)
    {
        Assert.Equal(id != null, FriendlyIDData.DecodeCustomCard(text, out var data));
        Assert.Equal((id, count, countText), (data?.CardID, data?.CardCount, data?.CardCountAsString));
    }

    [Theory]
    [InlineData(0, 0, 200)]
    [InlineData(5, 0, 300)]
    [InlineData(15, 0, 400)]
    [InlineData(0, 2, 240)]
    public void A_members_health_grows_towards_the_next_step(int levels, int prestige, int health)
    {
        var catalog = CatalogOf(
            "squad",
            "'friendlyID':'s','initialHitPoints':[200]",
            "'friendlyID':'s_10','baseID':'s','level':10,'hitPointsMod':100,'levelUpID':'s_20'",
            "'friendlyID':'s_20','baseID':'s','level':20,'hitPointsMod':200");

        Assert.Equal(
            health,
            SquadCardDefinition.GetHP(new MetaCard { FID = "s_10", V = levels, P = prestige }, Player(catalog)));
    }

    [Fact]
    public void Only_the_bank_that_raids_counts_and_an_empty_one_never_does()
    {
        var boat =
            new MetaCard { FID = "barrackSquadGull", AI = ["squad0001_2_6", "", "", "", "gone", "squad0002_1_1"] };
        var player = Player(boat, Card("squad0001_2_6"), Card("squad0002_1_1"));
        var (_, level) = BarrackCardDefinition.BuildBarrackList(player)[0];
        (bool, bool) Bank(int bank)
        {
            boat.Value = bank;
            return (
                BarrackCardDefinition.GetIsMaxRankExceeded(boat, level, player),
                BarrackCardDefinition.GetIsEmpty(boat, level, player));
        }

        Assert.Equal([(true, false), (false, false), (true, false)], [Bank(0), Bank(1), Bank(2)]);
        Assert.Equal(
            (false, true),
            (BarrackCardDefinition.Outgrows(level.MaximumRank, player),
                BarrackCardDefinition.Outgrows(level.MaximumRank + 1, player)));
        boat.AI = ["gone"];
        Assert.Equal((false, true), Bank(0));
    }

    [Theory]
    [InlineData("commodityGold:0 commodityGem:5 commodityOil:7", "commodityGem")] // nothing is no reward
    [InlineData("commodityOil:1", "commodityOil")]
    public void The_first_reward_of_a_card_is_shown(string rewards, string shown)
    {
        List<string> taken = [];

        new MiscCardDefinition { SellReward = rewards.Split(' ') }
            .ProcessAnyRewards(null, firstRewardOnly: true, (commodity, _) => taken.Add(commodity));

        Assert.Equal([shown], taken);
    }

    [Theory]
    [InlineData(new int[0], new string[0], false, 5, "a")]
    [InlineData(new[] { 10, 5 }, new string[0], false, 20, "c")]
    [InlineData(new[] { 5, 10, 20 }, new string[0], true, 20, "")]
    [InlineData(new[] { 5, 10 }, new[] { "g:100", "o:1", "g:50" }, false, 10, "g:150")]
    public void A_collection_shows_what_waits_or_comes_next(
        int[] collected, string[] waiting, bool complete, int rank, string reward)
    {
        var catalog =
            CatalogOf("collection", "'friendlyID':'c','collectionRanks':[10,5,20],'collectionRewards':['a','b','c']");
        var player = Player(catalog, new MetaCard { FID = "c", CR = collected, R = waiting });

        Assert.Equal(
            new(waiting.Length > 0, complete, rank, reward),
            catalog.CardDefinition<CollectionCardDefinition>("c")!.GetUIInfo(player));
    }
}
