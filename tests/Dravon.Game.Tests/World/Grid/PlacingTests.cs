/*
 * Plays a whole game and checks how a building is placed before it is bought or before it has a
 * place in a layout. Each test starts its own game and waits until the island stands, then places
 * a building on a cell and waits for it to be selected or loaded. Only then does it tap, press or
 * look at the result, since placing goes on over several frames. FreeCell finds a suitable cell
 * and therefore needs a finished island.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class PlacingTests
{
    [Fact]
    public void A_building_that_is_not_bought_yet_stands_selected_on_its_cell()
    {
        using var game = PlayedGame.Start(pictures: true);
        game.Run("""wait for "Building:HQ" """);
        var cell = FreeCell();

        cell.PlaceBuilding(CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>("buildingOilTank_1")!);
        game.WaitUntil(() => UIGame.SelectedCard != null, "the new building");
        game.Run("""
            wait 1.5
            screenshot grid-unbought.png
            """);

        // Level 1 was asked for, but until it is bought the building stands there as level 0.
        Assert.Equal("buildingOilTank_0", cell.BuildingController!.BuildingCardFriendlyID);
        Assert.Equal(cell.Location, UIGame.SelectedCard?.Location);
        Assert.True(UIGame.Instance!.LockSelection && cell.MarkerObj!.Active);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_large_building_that_is_not_bought_yet_goes_wherever_it_can_cover_the_ground_that_is_clicked()
    {
        using var game = PlayedGame.Start();
        game.Run("""wait for "Building:HQ" """);
        var definition = CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>("buildingBootCamp_1")!;
        FreeCell().PlaceBuilding(definition);
        game.WaitUntil(() => UIGame.SelectedCard != null, "the new building");
        game.Run("wait 1.5");
        var (view, island, anchor) = (UIGame.Instance!, MissionManager.GetIslandCards(), UIGame.Instance!.SelectedGridCell!);

        // Ground on which it can stand, but not with its anchor.
        var (cell, pixel) = LevelBuilder.Instance.GetGrid!.AllCells.Where(Fits)
            .SelectMany(place => definition.Footprint(place.Location, 0))
            .Select(location => LevelBuilder.Instance.GetGridCell(location)!)
            .Where(part => !Fits(part) && part.Location.DistanceTo(anchor.Location) > 2)
            .Select(part => (part, view.Camera3D!.WorldToScreen(part.Transform.Position).XY))
            .First(place => view.IsOpenAt(place.XY) && view.ScreenPointToGridCellOnly(place.XY) == place.part);
        game.Driver.TapAt(pixel);
        game.Run("wait 1.5");

        // The camp may stand on any anchor, as long as the tapped cell is under it.
        Assert.Contains(cell.Location, definition.Footprint(UIGame.SelectedCard!.Location, UIGame.SelectedCard.GridA));
        Assert.Empty(game.Problems);

        bool Fits(GridCell place) => place.IsLayoutValid(anchor, island, null);
    }

    [Fact]
    public void A_building_that_is_not_bought_yet_is_also_carried_by_what_the_clock_before_it_hides()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.Captain(player);
            var vault = player.Cards.First(card => card.FID.HasPrefix("buildingGoldVault"));
            // The upgrade has an hour to go, so the vault carries a clock that covers some of the
            // ground behind it.
            player.StartUpgrade(vault, TimeSpan.FromHours(1));
        });
        game.Run("wait 1.5");
        var view = UIGame.Instance;
        var clock = UIContextPanel.LabelOf(game.Building("buildingGoldVault"))!.Get<UICanvasDrawer>()!;
        Hidden().Select(place => place.Cell!).First(cell => cell.IsLayoutValid())
            .PlaceBuilding(CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>("buildingOilTank_1")!);
        game.WaitUntil(() => UIGame.SelectedCard != null, "the new building");
        game.Run("wait 1.5");

        // The search is run again, because the view may have changed since the building was
        // placed. It needs a pixel that shows the clock but leads to the selected cell.
        var (_, finger) = Hidden().First(place => place.Cell == view.SelectedGridCell);
        // The driver takes shares of the window from 0 to 1, not pixels.
        game.Driver.Press(finger.X / Window.Width, finger.Y / Window.Height);
        // The press must take hold of the building although the clock is drawn over it.
        Assert.Equal(UIGame.InputMode.Relocate, view.Mode);

        // Samples the window every 8 pixels and yields those where the clock is drawn, with the
        // cell behind each. It is evaluated afresh at each use.
        IEnumerable<(GridCell? Cell, Vector2 Pixel)> Hidden() =>
            from y in Enumerable.Range(0, Window.Height / 8)
            from x in Enumerable.Range(0, Window.Width / 8)
            let pixel = new Vector2(x, y) * 8
            where clock.ShowsAt(pixel) && view.IsOpenAt(pixel)
            select (view.ScreenPointToGridCell(pixel), pixel);
    }

    [Fact]
    public void A_building_from_the_store_of_a_layout_is_hidden_until_it_has_a_place()
    {
        using var game = PlayedGame.Start();
        game.Run("""wait for "Building:HQ" """);
        var (cell, island) = (FreeCell(), MissionManager.GetIslandCards()!);
        var card = new MetaCard
        {
            FID = "buildingGuardKiln_1",
            IID = MetaID.DebugFreeID(),
            X = [cell.Column],
            Y = [cell.Row],
            A = [0],
        };
        // The card has to be on the island before the cell creates its building from it.
        island.InsertCard(card);

        var placing = cell.Run(cell.CreateBuilding_Async(island, layoutPlacement: true));
        game.WaitUntil(() => !placing.Running, "the building");
        game.Loop.Step();

        // The building is fully loaded, so the hidden model comes from placing it for a layout and
        // not from waiting too little.
        Assert.False(cell.BuildingController!.BuildingPrefabLink!.PrefabInstance!.Active);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// Takes the free cell nearest to the middle of the grid. It must have ground, allow building,
    /// and hold neither an obstacle nor a building card; checking the cards also rules out cells
    /// that a larger building covers.
    /// </summary>
    static GridCell FreeCell()
    {
        var island = MissionManager.GetIslandCards()!;
        var middle = LevelBuilder.Instance.GridCenter;
        return LevelBuilder.Instance.GetGrid!.AllCells
            .Where(cell => cell.HasGround && cell.CanBuildOn() && cell.PlacementObj == null
                && island.GetBuildingCardAtLocation(cell.Location) == null)
            .MinBy(cell => cell.Location.DistanceTo(middle))!;
    }
}
