/*
 * Checks the island model that IslandCards builds from a player's profile, from a peek at a
 * stranger's base or from a mission stage: its cards, loot, trophies, buffs and damage figures,
 * and the assets of its theme. IslandGame supplies the profile and the scene. Edit changes the
 * profile, and the next Home or ShowHome gives a model with those changes, so the tests edit first
 * and then ask for the island.
 */
namespace Dravon.Game.Tests;

public sealed class IslandCardsTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each one starts with its
    /// own game and edits do not carry over.
    /// </summary>
    readonly IslandGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_home_island_is_a_copy_of_the_profile_with_temple_and_carrier()
    {
        var home = game.Home;
        var hq = home.GetBuildingCardFromLocation(new GridLocation(11, 6))!;
        // Changing the model's card must leave the profile's alone, which still says column 6
        // below. GridLocation takes the row first, while GridX is the column.
        hq.GridX = 1;

        Assert.Equal("buildingHQ_1", hq.FID);
        Assert.Equal(6, game.Profile.FindCard(hq.IID)!.GridX);
        Assert.Equal(new GridLocation(9, -4), home.Card(CardTypes.Building, IslandCards.RewardTempleFID)!.Location);
        Assert.Null(new IslandCards("layout0", null, null).Card(CardTypes.Building, IslandCards.PvpCarrierFID));
        Assert.Equal([3], home.GetSegmentsUnlocked());
        Assert.Equal([6, 6, 6, 6, 6, 6], Enumerable.Range(0, 6).Select(home.PathStars));
        // The vault's fill is the profile's 1000 gold divided by the gold capacity of the island.
        Assert.Equal(1000f / home.GetResourceCapacities()[Commodities.Gold],
            home.NormalisedBuildingResourceQuantity("buildingGoldVault_1"));
        // A commodity of which there is nothing is still written, with a zero.
        Assert.Equal("G:120;O:60;E:0;", home.CompressedRewards());
    }

    [Fact]
    public void The_model_is_made_once_for_each_version_of_the_cards()
    {
        var first = game.Home;
        // Without an edit in between, the same object must come back; the edit below has to make
        // the next call build a new one.
        Assert.Same(first, game.Home);

        game.Edit(profile => profile.Add("attributeLandSeg5_0"));
        Assert.Equal([3, 5], game.Home.GetSegmentsUnlocked());
    }

    [Fact]
    public void A_strangers_base_shares_its_loot_and_trophies_out_over_its_piers()
    {
        var peek = new MetaProfilePeek
        {
            Cards = [.. game.Profile.GetCards()],
            Winnable = "g:10;G:590;X:3;O;E:100;",
            WinTrophy = 30,
            LoseTrophy2 = 12,
            Troops = ["a", "b"],
            TroopCount = [2, 1],
        };

        var island = new IslandCards(peek, IslandCards.IslandUnlockSegments(), 0, clearConsumables: false);

        // Index 0 gets a sixth of the total. Gold counts both of its entries, 10 + 590 = 600,
        // which gives 100; elixir is 100 / 6, which becomes 17; oil has no amount and counts as 0.
        // The unknown X entry is passed over.
        Assert.Equal(
            [new(Commodities.Gold, 100), new(Commodities.Elixir, 17), new(Commodities.Oil, 0)], island.PathRewards(0));
        Assert.Same(island.PathRewards(5), island.MaxPathRewards());
        // The share grows with the index: 30 trophies give 5 at index 0 and all 30 at index 5. An
        // index past the last pier gives -1.
        Assert.Equal((5, 30, 12, -1), (island.PathTrophiesWin(0), island.PathTrophiesWin(5), island.PathTrophiesLoss(5),
            island.PathTrophiesWin(6)));
        // Two parallel lists are spread out, each troop repeated by its count: a twice and b once.
        Assert.Equal(["a", "a", "b"], island.MetaTroopList);
        Assert.Null(island.Cards(CardTypes.Commodity));
        Assert.Equal(0.5f, island.NormalisedCommodityResourceQuantity(Commodities.Oil));
        // Entries of the same kind are added up before dividing, and the result is rounded down:
        // gold is (10 + 5) / 2 = 7 and oil is 3 / 2 = 1.
        Assert.Equal(
            [new("gold", 7), new("oil", 1)],
            IslandCards.FinalizeRewards([new("gold", 10), new("oil", 3), new("gold", 5)], 2));
    }

    [Fact]
    public void The_buildings_of_the_way_share_the_loot_and_one_beside_it_has_none()
    {
        var stages = MetaMissionsGlobalManager.Missions
            .SelectMany(mission => mission.Stages.Select((_, stage) => (mission, stage))).ToList();
        // Assert.All passes on an empty list, so this keeps the test from succeeding without
        // having looked at a stage.
        Assert.NotEmpty(stages);
        Assert.All(stages, of =>
        {
            var island = new IslandCards(of.mission, of.stage, assetLOD: 1);
            var shares = island.Buildings.SelectMany(building => island.BuildingPathRewards(0, building)).ToList();
            foreach (var (commodity, all) in island.PathRewards(0))
            {
                var shared = shares.Where(share => share.Commodity == commodity).Sum(share => share.Amount);
                // With 100 gold and ten buildings, for example, the shares must add up to between
                // 90 and 100: never more than the whole, and less than one lost for each building.
                Assert.InRange(shared, all - island.Buildings.Count(), all); // rounded down, a building each
            }
        });
    }

    [Fact]
    public void A_booster_strengthens_only_what_it_reaches_and_twice_as_much_when_overloaded()
    {
        game.Edit(profile =>
        {
            // All three stand in column 6: one gun is right beside the drum in row 14, the other
            // six rows away. The guns are of the same kind and level, so any difference between
            // them comes from the drum.
            foreach (var (id, row) in new[] { ("buildingBoostGuard_3", 14), ("buildingGunSprinkler_3", 15),
                ("buildingGunSprinkler_3", 8) })
                profile.Add(new MetaCard { FID = id, GridX = 6, GridY = row });
        });
        var island = game.ShowHome();
        var (drum, near, far) = (At(14), At(15), At(8));
        var (boosted, plain) = (island.CalculateBuildingDPS(near), island.CalculateBuildingDPS(far));
        var buff = Assert.Single(island.BuildingBuffs(near.IID));

        Assert.Empty(island.BuildingBuffs(far.IID));
        Assert.Equal((DamageElement.BLUE, plain.Plain), (plain.Element, plain.Value));
        // The buff may raise either damage or hit points, so a gain in one of the two is enough.
        Assert.True(
            boosted.Value > plain.Value || island.CalculateBuildingHP(near).Value > island.CalculateBuildingHP(far).Value,
            $"{buff} changes nothing");

        drum.TimeStamps = [new ServerTime(game.Profile.GetServerTime().AddHours(1))];
        // The buffs are worked out again from the changed card and compared with the value read
        // before the overload, which began with an end time one hour ahead.
        Assert.Equal(2 * buff.Variables[0], island.BuildBuildingBuffs()[near.IID][0].Variables[0]);

        MetaCard At(int row) => island.GetBuildingCardAtLocation(new GridLocation(row, 6))!;
    }

    [Fact]
    public void Figures_take_the_skills_of_whoever_owns_the_island()
    {
        game.Edit(profile =>
        {
            profile.Grant(["attributeBsPowder_3"]);
            profile.Add(new MetaCard { FID = "buildingGunLobber_3", GridX = 6, GridY = 8 });
        });
        // The skill was granted to the player, so the lobber on this mission island must keep its
        // plain damage.
        var enemys = new IslandCards(MetaMissionsGlobalManager.Find("isle08")!, 0, assetLOD: 1);

        Assert.Equal(1, Bonus(enemys));
        Assert.True(Bonus(game.ShowHome()) > 1);

        // Gives the ratio of final to plain damage, so 1 means no bonus. When there is no plain
        // damage it gives 0, which fails both checks above instead of dividing by zero.
        static float Bonus(IslandCards island)
        {
            var lobber = island.Buildings.First(card => card.FID.HasPrefix("buildingGunLobber"));
            return island.CalculateBuildingDPS(lobber) is { Plain: > 0 } damage ? damage.Value / damage.Plain : 0;
        }
    }

    [Theory]
    [InlineData("buffBoostBlue", true)]
    [InlineData("buffBoostPurple", false)]
    public void A_boost_for_one_colour_is_promised_only_to_guns_of_that_colour(string boost, bool helps)
    {
        game.Edit(profile =>
        {
            var drum = new MetaCard { FID = "buildingBoostGuard_7", GridX = 6, GridY = 14 };
            // The index is looked up through the building that the drum's card describes, so the
            // card needs its FID before this line.
            drum.U = [profile.Context.Building(drum)!.HighBoostIndex(boost)];
            profile.Add(drum);
            profile.Add(new MetaCard { FID = "buildingGunSprinkler_3", GridX = 6, GridY = 15 });
        });
        var island = game.ShowHome();

        var damage = island.CalculateBuildingDPS(
            island.Buildings.Single(card => card.FID.HasPrefix("buildingGunSprinkler")));
        // The sprinkler is a blue gun, so the blue boost must raise its damage above plain and the
        // purple one must leave it equal.
        Assert.Equal(helps, damage.Value > damage.Plain);
    }

    /// <summary>
    /// Theme and folder names need not agree: TRO keeps its assets under BPLT, and MOON ends up in
    /// that same folder.
    /// </summary>
    [Theory]
    [InlineData("TRO", "BPLT")]
    [InlineData("ICE", "ICE")]
    [InlineData("DES", "DES")]
    [InlineData("MOON", "BPLT")]
    public void Every_asset_of_a_theme_exists_in_its_own_folder(string theme, string folder)
    {
        ThemeManager.Instance.SelectTheme(theme);
        ThemeManager.Instance.BindThemePVP();

        string[] keys =
        [
            .. game.Builder.GroundKitPieceDefs.Skip(1).Select(piece => piece.AssetKey(1)),
            .. game.Builder.IslandDecorationDefs.Skip(1).Select(decoration => decoration.AssetKey(0)),
            .. ThemeManager.Instance.DressingAssetKeys(0, []).Select(key => key.Value),
        ];
        // The key is given as the message, so a failure names the asset that is missing or in the
        // wrong folder.
        Assert.All(
            keys, key => Assert.True(key.Contains($"/{folder}/") && LevelBuilder.FactoryOf(key)!.AssetExists(), key));
    }

    /// <summary>
    /// A filter is a part of a dressing's name, a bar, and the endings to keep, separated by
    /// colons. In the second case the first filter matches no ending, yet the other still lets _b
    /// and _c through.
    /// </summary>
    [Theory]
    [InlineData("dressTuft|_a", "dressTuft_a")]
    [InlineData("dressTuft|_x;Tuft|_b:_c", "dressTuft_b dressTuft_c")]
    [InlineData("dressTuft|_x", "")]
    public void Filters_choose_among_the_dressings_that_they_name(string filters, string tufts)
    {
        var ids = ThemeManager.Instance.DressingAssetKeys(0, [.. filters.Split(';')]).ConvertAll(key => key.Key);

        Assert.Equal(tufts, string.Join(' ', ids.Where(id => id.Contains("Tuft"))));
        // No filter names the bush, so it must stay in, even where the filters leave no tuft at
        // all.
        Assert.Contains("dressBush", ids);
    }
}
