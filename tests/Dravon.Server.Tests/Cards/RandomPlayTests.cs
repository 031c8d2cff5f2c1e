namespace Dravon.Server.Tests;

/// <summary>Sends well-formed commands in no sensible order, as a wild player might.</summary>
public class RandomPlayTests
{
    const int Commands = 1500;

    static readonly string[] OnOneCard =
    [
        "FinishLevelUp", "CollectRewards", "CollectCommodity", "SellCards", "Prestige", "Transmute", "BuffSpin",
        "GoldBarracks", "SpinBuildBuff", "Overload", "FreeSpeedup",
    ];

    static readonly string[] OnNoCard =
    [
        "PvPFindEnemy", "PvPFindEnemy", "PvPAttackStart", "PvPAttackStart", "FreeAttackBoost", "FreePvPSpin",
        "DailyStar", "DailyReward", "RetentionReward", "PostBox",
    ];

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void No_order_of_commands_breaks_the_profile_or_lets_the_client_drift(ulong seed)
    {
        using var player = new TestPlayer();
        var chance = new Rand.RandClass(seed);
        player.Holds("Gem:1000000", "XP:50000", "Tutorial:4");
        player.Owns(AttributeCardDefinition.Carrier);
        var known = player.Send("Profile").Cards.ToDictionary(card => card.IID);

        for (var sent = 0; sent < Commands; sent++)
        {
            player.Waits(chance.RandomInt(3) == 0 ? chance.RandomInt(20_000) : 1);
            var reply = SendAny(player, [.. known.Values], chance);

            Assert.True(reply.Error == null || reply.Refusal != null, reply.Error);
            reply.Removed.ForEach(id => known.Remove(id));
            reply.Cards.ForEach(card => known[card.IID] = card);
        }

        player.Server.Restart();
        Assert.Equal(known.Values.Select(WireJson.Write).Order(), player.Cards.Select(WireJson.Write).Order());
        player.Edit(profile =>
        {
            var (rules, land) = (profile.Context, HomeLand.Of(profile.Context)!);
            Assert.All(profile.Cards, card => Assert.NotNull(rules.Definitions.CardDefinition(card.FID)));
            Assert.DoesNotContain(profile.Cards, card => card.Value < 0);
            Assert.All(rules.Cards(CardTypes.Building), building => Assert.True(land.Fits(building, profile.Cards)));
            Assert.Distinct(rules.Cards(CardTypes.Attribute).Select(card => FriendlyIDs.Base(card.FID)));
            Assert.InRange(rules.BuildersAvailable(), 0, rules.NumBuilders());
            Assert.True(rules.GetHQLevel() > 2, "the play has got nowhere");
        });
    }

    static TestReply SendAny(TestPlayer player, MetaCard[] cards, Rand.RandClass chance)
    {
        var data = TestServer.Data;
        T Any<T>(IReadOnlyList<T> choices) => choices[chance.RandomInt(choices.Count)];
        string AnyOf<T>() where T : CardDefinition => Any(data.Definitions.CardDefinitions<T>()).FriendlyID;

        var card = Any(Array.FindAll(cards, card => !Commodities.IsCommodity(card.FID))).IID;
        var (column, row, layout) = (chance.RandomInt(13), 4 + chance.RandomInt(13), chance.RandomInt(4));
        var end = Json.Write(new MetaEndMissionData { W = layout > 0, I = layout, H = 100, O = row });
        MetaMultiMove2[] move = [new() { InternalID = card, XYAFs = [column, row, chance.RandomInt(6), 0] }];
        return chance.RandomInt(19) switch
        {
            0 => player.Build(FriendlyIDs.Base(AnyOf<BuildingCardDefinition>()), column, row),
            1 => player.Send("MoveLandNItems2", [Json.Write(move), $"[{column},{row},1]"], [layout]),
            2 => player.Send("CopyLandNItems", ints: [layout, chance.RandomInt(4)]),
            3 => player.Send("AssignConsumable2", [AnyOf<AttributeCardDefinition>()], ids: [card]),
            4 => player.Send("AssignIIDs", ids: [card, Any(cards).IID]),
            5 => player.Send("PurchaseItem", [Any(data.Purchases).Id]),
            6 => player.Send("SellTree", ints: [1 + chance.RandomInt(2)]),
            7 => player.Send("StartMission", [Any(data.Missions.Missions).Hash, ""]),
            8 => player.Send("EndMission3", [end, ""]),
            9 => player.Send("CollectRewards", ids: [.. cards.Select(owned => owned.IID)]),
            10 or 11 => player.Send(Any(OnOneCard), ids: [card]),
            12 or 13 => player.Send(Any(OnNoCard)),
            14 => player.Send("PvPAttackEnd3", [end, ""]),
            _ => player.LevelUp(card, immediate: layout > 1, levels: 1 + chance.RandomInt(3)),
        };
    }
}
