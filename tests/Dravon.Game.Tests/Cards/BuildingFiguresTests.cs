namespace Dravon.Game.Tests;

public sealed class BuildingFiguresTests : IDisposable
{
    readonly ConnectedGame game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(0, true, false)] // too close for a lobber, but for the rim of the headquarters
    [InlineData(3, true, true)]
    [InlineData(4, true, false)]
    [InlineData(5, false, false)]
    public void A_gun_covers_a_building_with_any_cell_in_its_band(int distance, bool coversHQ, bool coversHut)
    {
        var hq = game.Profile.FindCard("buildingHQ_1")!;
        var hut = new MetaCard { FID = "buildingGuardWave_1", X = [hq.GridX], Y = [hq.GridY] };
        var lobber = new MetaCard { FID = "buildingGunLobber_1", X = [hq.GridX], Y = [hq.GridY + distance] };

        Assert.Equal(coversHQ, hq.BuildingInAttackRadius(lobber));
        Assert.Equal(coversHut, hut.BuildingInAttackRadius(lobber));
        Assert.False(lobber.BuildingInAttackRadius(hut));
    }

    [Theory]
    [InlineData(745.24f, @"^601\S* \+144\.24$")]
    [InlineData(601.4f, @"^601\S* \+0\.4$")]
    [InlineData(601, "^601$")]
    public void What_boosters_add_is_shown_to_the_hundredth_however_little_it_is(float boosted, string shown)
    {
        var damage = new BuildingFigure(
            DamageElement.RED, 601, sources => sources == EquippedBuff.SourceType.All ? boosted : 601);
        Assert.Matches(shown, $"{damage}");
    }

    [Fact]
    public void Reload_rows_show_what_is_missing_and_what_the_next_level_adds()
    {
        var gun = new MetaCard { FID = "buildingGunKettle_2", AF = ["attributeTurRed_1"], AA = [31] };

        var now = gun.ScaledReloadCostDecorators(full: false).Single();
        var next = gun.ReloadCostDecoratorsUpgrade().Single();

        Assert.Equal(("commodityOil", "41", null), (now.Icon, now.Value1!(), now.Value2));
        Assert.Equal(("60", "300"), (next.Value1!(), next.Value2!()));
    }

    [Fact]
    public void A_Town_Huts_next_level_shows_what_all_its_stores_gain_as_parcels()
    {
        var hut = new MetaCard { FID = "buildingHQ_2" };
        var stores = BuildingCardDefinition.Definition(hut)!.GetStorageCapacities().Keys
            .Select(goods => (TextManager.Msg($"INFODIALOG_Storage_{goods}"), "Icon_PKG"));

        Assert.Equal(stores, BuildingCardDefinition.GetUpgradeVariables(hut)!
            .Where(row => row.Order == 10).Select(row => (row.Description, row.Icon)));
    }

    [Fact]
    public void A_members_card_shows_health_with_the_captains_skills()
    {
        game.Edit(stored => stored.Grant(["attributeSkGrit_10"]));
        BuffManager.Instance.RefreshFrontendBuffs();

        var shown = SquadCardDefinition.GetUIStats(game.Profile.FindCard("squad0001_1_1")!);

        Assert.Equal(("squad0001", 1, 520, 52f), (shown.BaseID, shown.Level, shown.HitPoints, shown.Attack));
        Assert.Equal(DamageElement.BLUE, shown.Colour);
    }
}
