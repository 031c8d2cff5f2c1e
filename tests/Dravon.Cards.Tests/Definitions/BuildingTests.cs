using static Dravon.Cards.Tests.World;

namespace Dravon.Cards.Tests;

public class BuildingTests
{
    [Theory]
    [InlineData("'3'", 1, 3, -1)]
    [InlineData("'1:1','3:2','5:4'", 0, 30, 1)]
    [InlineData("'1:1','3:2','5:4'", 4, 2, 1)]
    [InlineData("'2:1'", 1, 0, -1)]
    [InlineData("'2:1'", 2, 1, -1)]
    public void The_limit_follows_the_headquarters(string entries, int level, int limit, int risesAt)
    {
        var catalog =
            CatalogOf("building", $"'friendlyID':'b','buildingLimit':[{entries}]", "'friendlyID':'b_0','baseID':'b'");
        var building = catalog.CardDefinition<BuildingCardDefinition>("b_0")!;

        Assert.Equal(
            (limit, risesAt),
            (building.BuildingLimit(level, Player(catalog)), building.BuildingLimitIncreasesAtLevel(Player(catalog))));
    }

    [Fact]
    public void A_level_takes_from_its_base_what_it_leaves_out()
    {
        var catalog = CatalogOf(
            "building",
            "'friendlyID':'b','deckSet':'S','enemyDecks':['a:x','b:runtimeY'],'attackableType':'RouteAndAdjacent',"
                + "'displayInBuildPanel':' FALSE ','tokenizedAssetPath':['lo:A','hi:B'],'canCollapse':true,"
                + "'buildingSubType':'Turret','layout':[-1],'range':2",
            "'friendlyID':'b_3','baseID':'b','level':3,'enemyDecks':[],'attackableType':'',"
                + "'tokenizedAssetPath':['<lo>_3','<hi>_3']");
        var level = catalog.CardDefinition<BuildingCardDefinition>("b_3")!;

        Assert.Equal(
            ("S:LVL3", "x", "PF:A_3", "PF:B_3"),
            (level.LevelledDeckSet(), level.DataDeckName("a"), level.AssetKey(0), level.AssetKey(1)));
        Assert.Equal(
            (Attackable.None, false, true),
            (level.Attackable(), level.CanDisplayInBuildPanel(), level.CanCollapse()));
        Assert.Equal(["b:runtimeY"], level.RuntimeEnemyDecks());
        Assert.Equal(("Turret", 1, 2, "PF:A_3"), (level.BuildingSubType, level.NumTiles(), level.Range, level.IconAssetKey()));
    }

    [Theory]
    [InlineData(99, true)]
    [InlineData(100, false)]
    public void Goods_that_a_building_needs_are_missing_until_the_last_one(int gold, bool missing) => Assert.Equal(
        missing,
        new BuildingCardDefinition { Requirements = ["commodityGold:100"] }
            .HasMissingDependencies(Player(Card(Commodities.Gold, gold))));

    [Fact]
    public void A_price_in_unknown_goods_does_not_make_a_building_free() =>
        Assert.False(new BuildingCardDefinition { LevelUpCost = [new("comodityGold", 9)] }.CanAffordToBuild(Player()));

    [Fact]
    public void Skills_lower_costs_and_times_and_raise_stores()
    {
        var player = Player(Card("attributeBsThrift_5"), Card("attributeBsHammer_10"), Card("attributeBsPhial_5"));
        var hq = Building("buildingHQ_2");

        Assert.Equal([new("commodityGold", 7560)], hq.GetBuildCost(player));
        Assert.Equal(TimeSpan.FromSeconds(504), hq.GetBuffedLevelUpTime(player));
        Assert.Equal([CommodityAmount.Gems(3 + 20)], hq.GetImmediateBuildCost(player));
        Assert.Equal(
            (15000, 7625),
            (hq.GetStorageCapacity(true, player), hq.GetStorageCapacities(player)["commodityElixir"]));
    }

    [Fact]
    public void A_mine_tells_its_income_per_hour_and_what_the_next_level_adds()
    {
        var mine = Building("buildingGoldMine_1");

        Assert.Equal(("150", "246"), (mine.GetProductionRateAsString(), mine.GetProductionRateUpgradeAsString()));
    }

    [Fact]
    public void A_new_level_of_the_headquarters_lists_what_is_new_and_what_is_more()
    {
        var unlocked = BuildingCardDefinition.GetHQBuildingsUnlockedAtLevel(3, Player());

        Assert.Equal(("N:1", "U:1"), (unlocked["buildingElixirStill_0"], unlocked["buildingGoldMine_0"]));
        Assert.DoesNotContain("buildingGoldVault_0", unlocked.Keys);
    }

    [Fact]
    public void Buildings_are_counted_by_level_and_state_and_never_the_one_being_placed()
    {
        var beingPlaced = new MetaCard { FID = "buildingWall_0", IID = CardExtensions.FakeCardIID };
        var player =
            Player(Card("buildingWall_2"), Card("buildingWall_3"), Card("buildingWall_4", secondsLeft: 5), beingPlaced);

        Assert.Equal(3, player.CountResources("buildingWall", includeInProgress: true, includeBaseID: true));
        Assert.Equal(2, player.CountResources("buildingWall_3", includeInProgress: true, includeBaseID: false));
        Assert.Equal(1, player.CountResources("buildingWall_3", includeInProgress: false, includeBaseID: false));
        Assert.True(player.HasResourceOfRequiredLevel("buildingWall_4") && !player.HasResourceOfRequiredLevel("buildingWall_5"));
    }

    [Fact]
    public void A_footprint_is_a_walk_that_turns_with_the_building()
    {
        var camp = new MetaCard { FID = "buildingBootCamp_1", IID = "c", X = [4], Y = [4], A = [1] };
        var end = camp.Location.GetNeighbour(1).GetNeighbour(3);

        Assert.Same(camp, Player(camp).GetBuildingCardFromLocation(end));
        Assert.Null(Player(camp).GetBuildingCardFromLocation(end, ignoreCard: camp));
        Assert.Null(Player(camp).GetBuildingCardFromLocation(camp.Location.GetNeighbour(0)));
    }

    [Fact]
    public void A_booster_offers_the_boosts_of_all_its_levels_and_each_grows_with_it()
    {
        var drum = Building("buildingBoostGuard_2");

        Assert.Equal(
            [new Boost("buffBoostHealth", 12), new Boost("buffBoostRed", 12), new Boost("buffBoostRed", 12)],
            [drum.GetBoost(0), drum.GetBoost(1), drum.GetBoost(7)]);
        Assert.Equal((1, -1), (drum.HighBoostIndex("Red"), drum.HighBoostIndex("Blue")));
        Assert.Equal((2, 2), (drum.GetNumAvailableBoosts(), Building("buildingBoostShort_2").GetNumAvailableBoosts()));
    }

    [Fact]
    public void A_booster_strengthens_itself_and_all_up_to_its_range()
    {
        var catalog = CatalogOf(
            "building",
            "'friendlyID':'b','buildingSubType':'TroopBooster','availableBoosts':['buffBoostHealth:5'],"
                + "'innerRange':1,'range':2");
        MetaCard At(int row) => new() { FID = "b", IID = $"b{row}", X = [4], Y = [row], A = [0] };
        var boosters = new Boosters([At(4)], Player(catalog));

        Assert.Equal([1, 1, 1, 0], new[] { 4, 5, 6, 7 }.Select(row => boosters.BuffsOf(At(row)).Count()));
    }

    [Theory]
    [InlineData("a_1:3", "a_1 a_2 a_3")]
    [InlineData("a_12:2", "a_1 a_2")]
    [InlineData("a", "a")]
    [InlineData("a_1:2:3", "")]
    [InlineData("a_:2", "")]
    public void Ranges_of_attributes_are_unpacked(string packed, string ids) =>
        Assert.Equal(ids, string.Join(' ', BuildingCardDefinition.ResolvePackedAttributes([packed])));

    [Theory]
    [InlineData(50, 12)] // halves go to the even neighbour
    [InlineData(30, 18)]
    [InlineData(100, 0)]
    public void Reloading_costs_what_is_missing(int ammo, int price) =>
        Assert.Equal(
            price,
            BuildingAmmo.ReloadPrice(
                new AttributeCardDefinition { Costs = [new("commodityOil", 25)] },
                ammo,
                Player())[0].Amount);

    [Theory]
    [InlineData(0, true, false)]
    [InlineData(1, false, false)]
    [InlineData(99, false, false)]
    [InlineData(100, false, true)]
    public void A_gun_is_empty_without_any_ammunition_and_full_with_all_of_it(int ammo, bool empty, bool full)
    {
        var gun = Card("buildingGunSprinkler_3");
        gun.ValidateAttributesCard([], Catalog);
        gun.AA![0] = ammo;

        Assert.Equal(
            (empty, empty, full),
            (gun.AmmoConsumed(Catalog), gun.AmmoConsumed(gun.AF![0], Catalog), gun.HasFullAmmo(Catalog)));
    }

    [Fact]
    public void A_gun_gets_its_defaults_and_then_its_owners_level()
    {
        var gun = Card("buildingGunSprinkler_3");
        gun.ValidateAttributesCard([], Catalog);
        gun.AA![0] = 99;
        gun.ValidateAttributesCard([Card("attributeTurBlue_3"), Card("attributeTurRed_5")], Catalog);

        Assert.Equal(
            ("attributeTurBlue_3", 99, false),
            (gun.AssignedAttribute(Catalog), gun.AssignedAmmo(Catalog), gun.HasFullAmmo(Catalog)));
    }
}
