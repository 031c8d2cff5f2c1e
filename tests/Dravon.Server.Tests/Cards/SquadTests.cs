namespace Dravon.Server.Tests;

public sealed class SquadTests : IDisposable
{
    readonly TestPlayer player = new();

    public void Dispose() => player.Dispose();

    [Fact]
    public void A_level_comes_at_once_and_a_rank_takes_time()
    {
        player.Holds("MedalBlue:236");
        var pip = player.Has("squad0001_1_4", instead: "squad0001_1_1");

        Assert.Equal("squad0001_1_5", Promote(pip).FID);
        Assert.Equal(("squad0001_1_5", true), (Promote(pip).FID, player.Stored(pip).ValidTimeTillUpgrade));
        Assert.Equal((0, 150), (player.Amount("commodityMedalBlue"), player.Amount(Commodities.Gem)));

        player.Holds("MedalRed:999");
        var second = player.Owns("squad0002_1_5");
        Assert.NotNull(player.Send("LevelUpSpecific", ints: [0], ids: [second]).Refusal);
    }

    [Fact]
    public void The_top_rank_brings_a_buff_that_can_be_spun()
    {
        player.Holds("Gem:9999");
        var pip = player.Has("squad0001_5_25", instead: "squad0001_1_1");
        var first = Promote(pip, immediate: true).Buffs!.Single();

        player.Send("BuffSpin", ids: [pip]);

        Assert.NotEqual(first, player.Stored(pip).Buffs!.Single());
    }

    [Theory]
    [InlineData("Prestige", "squad0001_5_25", "squad0001_1_1", 3)]
    [InlineData("Prestige", "squad0001_1_2", "squad0001_1_2", 2)]
    [InlineData("Transmute", "squad0001_3_15", "squad0011_1_1", 0)]
    [InlineData("Transmute", "squad0001_3_14", "squad0001_3_14", 2)]
    public void Other_paths_open_only_at_their_step(string command, string from, string to, int prestige)
    {
        player.Holds("MedalBlue:400");
        var pip = player.Has(from, instead: "squad0001_1_1");
        player.Edit(profile => profile.Find(pip)!.PrestigeLevel = 2);

        player.Send(command, ids: [pip]);

        Assert.Equal((to, prestige), (player.Stored(pip).FID, player.Stored(pip).PrestigeLevel));
    }

    [Fact]
    public void Nobody_evolves_into_a_member_who_is_there_already()
    {
        player.Holds("MedalBlue:400");
        var pip = player.Has("squad0001_3_15", instead: "squad0001_1_1");
        player.Edit(profile => profile.Add("squad0011_2_7"));

        player.Send("Transmute", ids: [pip]);

        Assert.Equal(("squad0001_3_15", 400), (player.Stored(pip).FID, player.Amount("commodityMedalBlue")));
    }

    [Fact]
    public void One_seat_buys_one_member_and_a_second_copy_turns_into_medals()
    {
        player.Holds("PickSquad:1");
        player.Send("PickSquad", ["squad0026_1_1"]);
        player.Send("PickSquad", ["squad0012_1_1"]);
        player.Send("PickSquad", ["squad0013_1_1"]);
        player.Send("DebugAddReward", ["squad0012_1_1:1"]);

        Assert.Equal("squad0012_1_1", player.Cards.Where(card => card.FID.HasPrefix("squad")).Skip(4).Single().FID);
        Assert.Equal((1, 120), (player.Card("commodityPickSquad").ValueUsed, player.Amount("commodityMedalRed")));
    }

    [Fact]
    public void Every_pack_draws_just_the_members_that_the_shop_shows()
    {
        var shown = Json.Read<ShownPack[]>(File.ReadAllText(Path.Combine(TestServer.Data.Folder, "GachaBests2.JSON")));
        var chance = new Rand.RandClass(1);
        foreach (var (name, members) in shown)
        {
            var pack = TestServer.Data.Rules.FindPack(name)!;

            Assert.Equal(
                members.Order(),
                pack.Members(TestServer.Data.Definitions).Select(member => member.FriendlyID).Order());
            Assert.Contains(pack.Draw(TestServer.Data.Definitions, chance)!.FriendlyID, members);

            // An island shows five of them, and its pack holds one of those.
            var onShow = IslandPrize.Members(members, "isle05", TestServer.Data.Definitions);
            Assert.True(onShow.Count <= 5);
            for (var draw = 0; draw < 30; draw++)
                Assert.Contains(pack.Draw(TestServer.Data.Definitions, chance, "isle05")!.FriendlyID, onShow);
        }
    }

    /// <summary>As upgrades sell them. Nor are packs a beginner's cheap way to medals.</summary>
    [Fact]
    public void Who_draws_only_doubles_gets_medals_worth_half_the_gems()
    {
        var (data, rules) = (TestServer.Data, player.Read(profile => profile.Context));
        foreach (var offer in data.Purchases.Where(offer => offer.Context == "pack"))
        {
            if (offer.Costs is not [{ Commodity: Commodities.Gem, Amount: var price }])
                continue;

            var medals = offer.Items.Select(name => data.Rules.FindPack(name)!).Sum(pack =>
                pack.Members(data.Definitions).DistinctBy(member => member.Rarity).Sum(member =>
                    pack.WeightOf((CardRarity)member.RarityInt) * DoubleRule.Medals(member, rules).Amount) / 100);
            var worth = GemPrices.OfCommodity("commodityMedalRed", medals, data.Tunables);
            Assert.InRange(worth, price / 2, price * 5 / 4);
        }
    }

    [Fact]
    public void A_member_may_sit_in_every_bank_but_not_twice_in_one()
    {
        var boat = player.Card("barrackSquadGull").IID;

        Assert.Null(player.Send("AssignIIDs", ids: [boat, "", "", "", "s2", "s2"]).Refusal);
        Assert.NotNull(player.Send("AssignIIDs", ids: [boat, "s3", "", "", "", "s2", "", "s2"]).Refusal);
        Assert.Equal(["", "", "", "s2", "s2"], player.Stored(boat).AI!.Select(id => id.ID));
    }

    [Fact]
    public void A_boat_keeps_its_empty_seats_its_bank_and_at_most_four_gold_squares()
    {
        player.Holds("Gem:9999");
        var boat = player.Card("barrackSquadGull").IID;
        player.LevelUp(boat);
        player.Send("AssignIIDs", ids: [boat, "", "s3", "h1", "s2"]);
        player.Send("UseBarracks2", ints: [2], ids: [boat]);
        for (var square = 0; square < 5; square++)
            player.Send("GoldBarracks", ids: [boat]);

        var card = player.Stored(boat);
        Assert.Equal(["", "s3", "", "s2"], card.AI!.Select(id => id.ID));
        Assert.Equal(
            ("barrackSquadGull_1", 2, 4, 9999 - 600),
            (card.FID, card.V, card.U![0], player.Amount(Commodities.Gem)));
    }

    [Fact]
    public void A_blocker_bars_only_rarities_of_its_level()
    {
        var blocker = player.Owns("buildingBlocker_1");

        Assert.NotNull(player.Send("AssignIIDs", ids: [blocker, player.Owns("squad0011_1_1")]).Refusal);
        Assert.Null(player.Send("AssignIIDs", ids: [blocker, "s2"]).Refusal);
        Assert.Empty(player.Send("AssignIIDs", ids: [blocker]).Cards.Single().AI!);
    }

    MetaCard Promote(MetaID card, bool immediate = false) =>
        player.Send(
            "LevelUpSpecific",
            ints: [immediate ? 1 : 0],
            ids: [card]).Cards.Single(changed => changed.IID == card);

    sealed record ShownPack(string Name, string[] Rewards);
}
