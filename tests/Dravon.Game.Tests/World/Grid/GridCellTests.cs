/*
 * Covers the hexagonal cells of the island: where they lie, how their ground rises, what may stand
 * on them, and how markers and walls react to change. Cells are looked up through the base class
 * after Build. Heights are whole levels of 2 units in the scene, so tests compare the level with
 * the position of the cell. Raised ground also leaves a landscaping request behind, whereas a
 * preview does not.
 */
namespace Dravon.Game.Tests;

public sealed class GridCellTests : GridTest
{
    [Fact]
    public void Neighbours_lie_one_cell_apart_in_their_direction_also_in_negative_columns()
    {
        Build();
        var grid = Builder.GetGrid!;

        Assert.Equal(Vector3.Zero, grid.CalculateCellPos(Centre));
        Assert.Equal("Cell_09_-04", Cell(9, -4).Host.Name);
        Assert.Null(grid.Cell(grid.Info.FirstRow - 1, 6));
        foreach (var cell in grid.AllCells)
        {
            for (var direction = 0; direction < 6; direction++)
            {
                // The neighbour's position is calculated and not read from a cell, so this also
                // works at the edge, where no neighbour exists. Height is dropped from the cell's
                // own position, as only the plane matters.
                var step =
                    grid.CalculateCellPos(cell.Location.GetNeighbour(direction)) - cell.Transform.LocalPosition.Flat;
                // Directions go round in steps of 60 degrees from the z axis, with 5.196 between
                // centres. Direction 1, for example, is (4.5, 0, 2.598).
                Assert.True(step.Near(Quaternion.Euler(0, 60 * direction, 0) * new Vector3(0, 0, 5.196f), 0.01f));
            }
        }
    }

    [Fact]
    public void The_cells_of_a_building_rise_together_and_the_headquarters_not_at_all()
    {
        var camp = Own("buildingBootCamp_1", 14, 4, rotation: 1);
        Build();
        var (before, headquarters) = (Cell(14, 4).GetGroundHeight(), Cell(10, 6).GetGroundHeight());

        Cell(10, 6).RaiseGroundHeight();
        // The third cell of the camp is raised, not its anchor, and still all its cells have to
        // follow. Raising only one would leave the building on uneven ground.
        Builder.GetGridCell(camp.GridLocations()[2])!.RaiseGroundHeight();
        Loop.Step(31);

        Assert.Equal(headquarters, Cell(10, 6).GetGroundHeight());
        // One request for each cell of the camp, in the order of its locations, and none from the
        // headquarters, whose ground refused to rise.
        Assert.Equal(camp.GridLocations(),
            LandscapingManager.Instance.LandscapingRequests.Select(r => new GridLocation(r.Row, r.Column)));
        Assert.All(Builder.GetGrid!.Cells(camp.GridLocations()), cell =>
            Assert.Equal((before + 1) * 2, cell!.Transform.LocalPosition.Y));
    }

    [Fact]
    public void A_previewed_height_counts_only_when_asked_for()
    {
        Build();
        var cell = Cell(14, 4);
        var height = cell.GetGroundHeight();

        cell.SetGroundHeightTemporary(height + 2);
        // Two levels of 2 units each give 4. The preview is visible in the position at once, but
        // the plain height stays as it was.
        Assert.Equal(new Vector3(0, 4, 0), cell.GetGroundLocalPosition());
        Loop.Step(10);

        Assert.Equal((height, height + 2), (cell.GetGroundHeight(), cell.GetGroundHeight(includeOffset: true)));
        Assert.Empty(LandscapingManager.Instance.LandscapingRequests);
    }

    [Theory]
    [InlineData(14, 4, true, 3)] // where it stands
    [InlineData(15, 4, true, 3)] // partly over itself
    [InlineData(12, 6, false, 3)] // the second cell is the headquarters'
    [InlineData(14, 8, false, 3)] // rocks
    [InlineData(4, 6, false, 1)] // over the sea
    public void A_building_fits_only_on_free_land(int row, int column, bool fits, int cells)
    {
        Own("buildingBootCamp_1", 14, 4);
        Own("placementRocks_0", 13, 8);
        Build();
        List<GridCell> covered = [];

        // The first cell passed is where the building comes from, so its own old ground counts as
        // free. The covered cells are also filled in when the answer is no; over the sea that is
        // only one.
        Assert.Equal(fits, Cell(row, column).IsLayoutValid(Cell(14, 4), Cards, covered));
        Assert.Equal(cells, covered.Count);
    }

    [Fact]
    public void A_new_building_loads_its_own_assets_and_leaves_in_a_cloud_of_dust()
    {
        Build();
        var cell = Cell(14, 4);
        // The card comes after the build, so the bunker's assets were not loaded with the island
        // and the cell has to fetch them itself. That is why the controller appears only after
        // some steps.
        Own("buildingBunkerVcle_1", 14, 4);

        cell.CreateBuilding_MapEditor(Cards);
        Assert.True(Loop.StepUntil(() => cell.BuildingController != null, 60));
        Assert.True(Builder.IsIslandAssetLoaded(cell.GetGroundCode() + "V"));

        cell.DestroyBuilding(Cards, fx: true);
        Loop.Step();
        Assert.Null(cell.Host.Below<BuildingController>());
        Assert.True(cell.HasGround);
        Assert.True(SceneManager.GetPartition(PartitionID.VFX).Below<ParticleEffect>()!.Count > 0);
    }

    [Fact]
    public void Cells_of_a_rebuilt_island_can_still_be_touched()
    {
        Build();
        Build();

        // The ray comes down 2.06 from the centre, inside the cell, whose edges are 2.598 away.
        // The second build must not leave the first one's colliders in its way.
        var down = new Ray(Cell(14, 4).Transform.Position + new Vector3(2, 20, 0.5f), Vector3.Down);
        Assert.True(Physics.Ray(down, 50, 1 << (int)Layers.User_GridCell, out var hit));
        Assert.Same(Cell(14, 4), GridCell.GetGridCell(hit.Collider.Host));
    }

    [Fact]
    public void A_marker_that_is_shown_again_while_it_fades_out_stays_in_full_colour()
    {
        Build();
        var cell = Cell(14, 4);
        cell.EnableMarker(Colour.Red, fade: true);
        Loop.Step(20);
        cell.DisableMarker(fade: true);
        Loop.Step(5);
        // The marker comes back 5 steps into its fade. The old fade must be dropped, or it would
        // go on and hide the marker within the next 20 steps.
        cell.EnableMarker(Colour.Green, fade: false);
        Loop.Step(20);

        Assert.True(cell.MarkerObj!.Active);
        Assert.Equal(Colour.Green, cell.MarkerObj.Get<Renderer>()!.SharedMaterial!.Colour);

        cell.DisableMarker(fade: true);
        Loop.Step(20);
        Assert.False(cell.MarkerObj.Active);
    }

    [Fact]
    public void Walls_join_and_let_go_of_one_that_is_moved_away()
    {
        Own("buildingWall_1", 14, 4);
        Own("buildingWall_1", 15, 4);
        Own("buildingWall_1", 14, 5);
        Build();
        Assert.Equal([1, 3], SectionsOf(Building(14, 4)));

        var card = Cards.GetBuildingCardAtLocation(new GridLocation(14, 5))!;
        (card.GridY, card.GridX) = (7, 8);
        GridCell.MoveBuilding(Cell(14, 5), 0, Cell(7, 8), 0, Cards, tweenAllowed: false);
        Loop.Step();

        Assert.Null(Cell(14, 5).BuildingObj);
        // Section 1 led to the wall that left. The one neighbour still there keeps section 3, and
        // the wall now runs straight through, so the opposite section, (3 + 3) % 6 = 0, appears.
        Assert.Equal([0, 3], SectionsOf(Building(14, 4)));

        // At home a model is turned by half a circle.
        static IEnumerable<int> SectionsOf(BuildingController wall) =>
            wall.Host.AllBelow<WallSectionMarker>(inactive: false)
            .Where(piece => !piece.IsEndPillar).Select(piece => (piece.Neighbour + 3) % 6).Order();
    }
}
