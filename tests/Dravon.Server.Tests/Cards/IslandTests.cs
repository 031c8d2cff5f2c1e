namespace Dravon.Server.Tests;

public sealed class IslandTests : IDisposable
{
    readonly TestPlayer player = new();

    public void Dispose() => player.Dispose();

    [Theory]
    [InlineData("buildingGoldMine", 5, 13, null)]
    [InlineData("buildingGoldMine", 6, 11, "no room there")] // the headquarters' rim
    [InlineData("buildingGoldMine", 7, 14, "no room there")] // a palm
    [InlineData("buildingGoldMine", 6, 5, "no room there")] // land not yet opened
    [InlineData("buildingGuardWave", 5, 13, "MaximumQuantityReached")]
    [InlineData("buildingGunCoil", 5, 13, "MissingDependency")] // lacks oil too, which gems could buy
    [InlineData("attributeSkAim", 0, 0, "not possible for this card")]
    public void A_building_needs_free_open_land_and_leave_to_be_built(string kind, int column, int row, string? refusal)
    {
        player.Holds("Oil:0");

        var reply = player.Build(kind, column, row);

        Assert.Equal(refusal, reply.Refusal);
        Assert.Equal(refusal == null, reply.Cards.Exists(card => card.FID == $"{kind}_0" && card.T != null));
    }

    [Fact]
    public void A_mine_produces_from_its_completion_and_keeps_what_finds_no_room()
    {
        var mine = player.Build("buildingGoldMine", 5, 13).Cards.Single(card => card.ValidPosition).IID;
        player.Holds("Gold:4500");
        player.Waits(5 + 2 * 3600);

        player.Send("CollectCommodity", ids: [mine, mine]);
        Assert.Equal((4700, 100f), (player.Amount(Commodities.Gold), player.Stored(mine).ValueStore));

        // The better mine's rate counts only from the end of the upgrade.
        player.Holds("Gold:90");
        player.LevelUp(mine);
        player.Waits(20 + 3600);
        player.Send("CollectCommodity", ids: [mine]);
        Assert.Equal(100 + 396, player.Amount(Commodities.Gold));
    }

    [Fact]
    public void Builders_are_hired_for_gems()
    {
        player.Holds("Gem:350");
        player.Build("attributeBuilders", 0, 0);
        player.Build("attributeBuilders", 0, 0);
        player.LevelUp(player.Card("attributeBuilders_1").IID, immediate: true);

        Assert.Equal((3, 0), (player.Read(profile => profile.Context.NumBuilders()), player.Amount(Commodities.Gem)));
    }

    [Fact]
    public void A_move_onto_another_building_is_undone_with_its_land()
    {
        var hut = player.Card("buildingGuardWave_1").IID;
        Move(0, hut, [5, 13, 2, 0], "[5,13,2,99,99,1]");

        var refused = Move(0, hut, [6, 11, 0, 0], "[5,13,3]");

        Assert.Equal(new GridLocation(13, 5), refused.Cards.Single(card => card.IID == hut).Location);
        Assert.Equal([2], refused.Cards.Single(card => card.FID == "islandHome").A!);
    }

    [Fact]
    public void A_saved_layout_is_edited_apart_and_goes_live_only_when_it_is_whole()
    {
        var hut = player.Card("buildingGuardWave_1").IID;
        player.Send("CopyLandNItems", ints: [0, 2]);
        Move(2, hut, [6, 13, 0, 1], "[5,13,2]");
        Assert.Equal(["", "[]", "[5,13,2]", "[]"], player.Card("islandHome").Collection!);
        Assert.NotNull(player.Send("CopyLandNItems", ints: [2, 0]).Refusal);

        Move(2, hut, [5, 13, 0, 0], "[]");
        player.Send("CopyLandNItems", ints: [2, 0]);

        Assert.Equal([5, 0, 5, 0], player.Stored(hut).X!);
        Assert.Equal([2], player.Card("islandHome").A!);
    }

    [Fact]
    public void Locked_land_and_the_ground_under_the_headquarters_keep_their_height_and_angles_are_sixths()
    {
        var (hut, hq) = (player.Card("buildingGuardWave_1").IID, player.Card("buildingHQ_1").Location);

        Move(0, hut, [5, 13, -7, 0], $"[{hq.Column},{hq.Row},3,{hq.Column},{hq.Row - 3},3,5,13,1,6,13,5]");

        Assert.Equal([1], player.Card("islandHome").A!);
        Assert.Equal(5, player.Stored(hut).GridA);
    }

    [Fact]
    public void Themes_and_weathers_must_be_owned()
    {
        string[] looks = ["""["TRO","TRO","ICE","TRO"]""", """["Day","Night","Day","Day"]"""];
        player.Owns("attributeThemeICE_0");
        Assert.NotNull(player.Send("SetIslandData", looks, [2]).Refusal);

        player.Owns("attributeWeatherNight_0");
        Assert.NotNull(player.Send("SetIslandData", ["""["DES","TRO","ICE","TRO"]""", looks[1]], [2]).Refusal);
        var island = player.Send("SetIslandData", looks, [2]).Cards.Single();
        Assert.Equal((2, "ICE", "Night"), (island.V, island.GSA![2], island.GSA2![1]));
    }

    [Fact]
    public void Routes_that_cannot_be_read_leave_the_old_ones()
    {
        player.Send("MovePaths", ints: [-1, 4, 1, -1, 1, -1, 3, 1, 16, 6]);

        var reply = player.Send("MovePaths", ints: [-1, 4, 1, -1, 1]);

        Assert.Null(reply.Error);
        Assert.Equal([-1, 1, 1, 3, 16], reply.Cards.Single().X!);
    }

    [Fact]
    public void A_gun_pays_for_what_is_missing_and_the_headquarters_for_what_is_new()
    {
        var gun = player.Build("buildingGunSprinkler", 5, 13).Cards.Single(card => card.ValidPosition).IID;
        player.Edit(profile => profile.Find(gun)!.AA = [40]);
        player.Send("AssignConsumable2", ["attributeTurBlue_1"], ids: [gun]);
        Assert.Equal((500 - 36, 100), (player.Amount(Commodities.Oil), player.Stored(gun).AA![0]));
        Assert.NotNull(player.Send("AssignConsumable2", ["attributeTurBlue_1", "attributeTurBlue_1"], ids: [gun]).Refusal);

        const string Empty = "attributeTurEmpty";
        var hq = player.Card("buildingHQ_1").IID;
        player.Owns("attributeHQMechCrab_1");
        player.Send("AssignConsumable2", [Empty, "attributeHQMechCrab_1", Empty, Empty, Empty], ids: [hq]);
        player.Send(
            "AssignConsumable2",
            ["attributeTurBlue_1", Empty, Empty, Empty, "attributeHQMechCrab_1"],
            ids: [hq]);
        Assert.Equal(500 - 36 - 40 - 60, player.Amount(Commodities.Oil));

        Assert.NotNull(player.Send("AssignConsumable2", ["attributeTurRed_1"], ids: [hq]).Refusal);
        Assert.NotNull(
            player.Send("AssignConsumable2", ["attributeTurBlue_1", "attributeTurBlue_1"], ids: [hq]).Refusal);
    }

    [Fact]
    public void A_slot_that_is_not_named_cannot_be_copied_for_nothing()
    {
        const string Blue = "attributeTurBlue_1";
        var hq = player.Card("buildingHQ_1").IID;
        player.Owns(Blue);
        player.Owns("attributeHQTurrets_2");
        player.Send("AssignConsumable2", ["attributeTurEmpty", Blue], ids: [hq]);
        player.Send("AssignConsumable2", [Blue], ids: [hq]);

        Assert.Equal([Blue, Blue], player.Stored(hq).AF!);
        Assert.Equal(500 - 2 * 60, player.Amount(Commodities.Oil));

        player.Send("AssignConsumable2", ["attributeTurEmpty", Blue], ids: [hq]);
        player.Send("AssignConsumable2", [Blue, Blue], ids: [hq]);
        Assert.Equal(500 - 3 * 60, player.Amount(Commodities.Oil));
    }

    [Fact]
    public void Land_is_bought_once_and_comes_with_its_obstacles_and_the_chests_of_its_pier()
    {
        Assert.NotNull(player.Send("PurchaseItem", ["land4"]).Refusal);
        player.Holds("LandUnlock:2");

        var cards = player.Send("PurchaseItem", ["land4"]).Cards;

        Assert.Contains(cards, card => card.FID == HomeLand.DeedOf(4));
        Assert.Equal(5, cards.Count(card => card.FID.HasPrefix("miscPierReward_1")));
        Assert.Contains(cards, card => card.FID == "placementWreck_0" && card.ValidPosition);
        foreach (var item in (string[])["land4", "land3", "moon"])
            Assert.NotNull(player.Send("PurchaseItem", [item]).Refusal);
        Assert.Equal(1, player.Amount("commodityLandUnlock"));
    }

    [Fact]
    public void Land_is_sold_only_in_its_order()
    {
        player.Holds("LandUnlock:2");

        Assert.NotNull(player.Send("PurchaseItem", ["land0"]).Refusal);
        Assert.NotNull(player.Send("PurchaseItem", ["land2"]).Refusal);
        Assert.Null(player.Send("PurchaseItem", ["land4"]).Refusal);
        Assert.Null(player.Send("PurchaseItem", ["land2"]).Refusal);
    }

    [Fact]
    public void Routes_that_would_fill_the_memory_are_not_read()
    {
        int[] stream = [-1, 3, 9999, -1, 0, 9999, .. new int[2 * 9999]];

        Assert.Empty(player.Send("MovePaths", ints: stream).Cards);
    }

    [Fact]
    public void A_rival_is_the_same_at_every_look_and_has_a_whole_island()
    {
        var data = TestServer.Data;
        for (var number = 0; number < 30; number++)
        {
            MetaProfilePeek Look() => player.Send("ProfilePeek", ids: [$"rival{number}"]).Answer<MetaProfilePeek>();
            var peek = Look();
            Assert.Equal(WireJson.Write(peek), WireJson.Write(Look()));

            peek.UnpackCards();
            var rival = new StoredPlayer(data.Definitions, data.Buffs, data.Tunables, peek.Cards!, default);
            var (land, paths) = (HomeLand.Of(rival)!, rival.FindCard(PierPaths.CardID)!.GetPierPaths(rival));
            Assert.All(rival.Owned, card => Assert.NotNull(data.Definitions.CardDefinition(card.FID)));
            Assert.All(rival.Cards(CardTypes.Building), building => Assert.True(land.Fits(building, rival.Owned)));
            Assert.NotEmpty(paths.GetGridLocations(0, HomeLand.FirstSegment)!);
        }
    }

    [Fact]
    public void A_booster_always_draws_another_boost_and_overloads_add_up()
    {
        player.Holds("Elixir:280");
        var drum = player.Owns("buildingBoostGuard_2");
        player.Send("SpinBuildBuff", ids: [drum]);
        player.Send("Overload", ids: [drum]);
        player.Send("Overload", ids: [drum]);

        Assert.Equal((1, 0), (player.Stored(drum).ChosenBoost, player.Amount(Commodities.Elixir)));
        Assert.Equal(TimeSpan.FromHours(8), player.Stored(drum).TS![0]!.Time - player.Read(profile => profile.Now));
    }

    [Fact]
    public void The_sea_opens_cell_by_cell_as_far_as_the_plane_reaches()
    {
        Assert.NotNull(player.Send("UncoverArch", ints: [7, 4]).Refusal);
        player.Owns("buildingSearchPlane_2");
        Assert.NotNull(player.Send("UncoverArch", ints: [7, 3]).Refusal);

        player.Send("UncoverArch", ints: [7, 4]);
        player.Send("UncoverArch", ints: [7, 4]);
        player.Send("UncoverArch", ints: [7, 3]);

        Assert.Equal([4, 3], player.Card("miscArchUncover").Y!);
        Assert.Equal(1000 - 100 - 570, player.Amount(Commodities.Gold));
    }

    [Fact]
    public void Exploring_on_does_not_delay_the_crates_on_the_sea()
    {
        var hours = player.Read(profile => profile.Data.Rules.SeaFinds.DropHours);
        player.Owns("buildingSearchPlane_2");
        player.Send("UncoverArch", ints: [7, 4]);
        player.Waits((hours - 1) * 3600);
        player.Send("UncoverArch", ints: [7, 3]);

        player.Waits(3600);
        player.Send("PvPHeartBeat");

        Assert.Single(player.Cards, card => card.FID == MiscCards.SeaCrate);
    }

    [Theory]
    [InlineData("MoveLandNItems2", new[] { "[null,{}]", "{" }, new[] { 0 })]
    [InlineData("MoveLandNItems2", new[] { "[]", "[]" }, new[] { 4 })]
    [InlineData("CopyLandNItems", new string[0], new[] { 0, -1 })]
    [InlineData("SetIslandData", new[] { "[]", "null" }, new[] { 1 })]
    [InlineData("StartBuilding", new[] { "buildingWall" }, new int[0])]
    [InlineData("EndMission3", new[] { "[" }, new int[0])]
    public void A_body_that_no_client_sends_is_an_error(string command, string[] strs, int[] ints)
    {
        using var log = new LogWatch();

        Assert.Equal(ServerErrors.Refused, player.Send(command, strs, ints).Error);
        Assert.DoesNotContain(log.Problems, problem => problem.Contains(command));
    }

    TestReply Move(int layout, MetaID card, int[] place, string land) =>
        player.Send(
            "MoveLandNItems2",
            [Json.Write(new[] { new MetaMultiMove2 { InternalID = card, XYAFs = place } }), land],
            [layout]);
}
