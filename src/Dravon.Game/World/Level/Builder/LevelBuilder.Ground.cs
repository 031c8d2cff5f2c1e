namespace Dravon;

public sealed partial class LevelBuilder
{
    const float HeightStep = 2, CellWidth = 4.5f, CellHeight = 5.196f, CellRadius = 3;
    const string MainMenuScene = "MenuScene_MainMenu";

    /// <summary>
    /// Cells whose height changes while the island is on show, and their neighbours. They keep their cliffs.
    /// </summary>
    readonly HashSet<GridLocation> reshapedCells = [];

    SceneObject? islandCoverObj;
    bool hasBeach;
    bool groundDetailStale;

    public IslandCover? IslandCover { get; private set; }

    /// <summary>The object at whose place islands are built.</summary>
    public static SceneObject? FindQuadrantMarker()
    {
        var scene = LevelController.ValidInstance() ? LevelController.Instance.Host
            : MenuController.ValidInstance() ? MenuController.GetSceneRootNode(MainMenuScene)
            : null;
        return (scene.Alive?.Below<GridAlignment>().Alive ?? SceneObject.All<GridAlignment>().FirstOrDefault())
            .Alive?.Host;
    }

    public int[] GetUnlockedSegments(IslandCards? islandCards) => islandCards?.GetSegmentsUnlocked() ?? [];

    public GridCell? GetGridCell(GridLocation location) => GetGrid.Alive?.Cell(location);

    public GridCell? GetGridCell(MetaCard card) => GetGridCell(card.Location);

    public SceneObject? GetGridCellObject(GridLocation location) => GetGridCell(location).Alive?.Host;

    public Steps CreateDefaultGrid(
        IslandCardDefinition island, IslandCards islandCards, HashSet<GridLocation> validCells)
    {
        if (quadrantObj == null)
            yield break;

        grid = quadrantObj.GetOrAdd<Grid>();
        grid.Destroy(islandCards);
        reshapedCells.Clear();

        GridLocation[] land = [.. MapCell.AllOf(island).Select(cell => cell.Location)];
        var extra = editorLevel && GetIslandType() == IslandType.Local ? islandCards.ExtraGridLocations() : [];
        var info = grid.Info;
        (info.FirstRow, info.Rows) = Extent(land, extra, cell => cell.Row);
        (info.FirstColumn, info.Columns) = Extent(land, extra, cell => cell.Column);
        (info.MapCentre, info.MapRadius) = (island.Center, island.HexIslandRadius);
        (info.HeightMin, info.HeightMax, info.HeightStep) = (0, HomeLand.HighestGround, HeightStep * IslandScalar());
        (info.CellWidth, info.CellHeight, info.Radius) =
            (CellWidth * IslandScalar(), CellHeight * IslandScalar(), CellRadius * IslandScalar());
        (info.CellZOffsetEven, info.CellZOffsetOdd) = (0, info.CellHeight / 2);
        (info.PathFindingLavaBlocking, info.PathFindingAvoidHQ) = (true, false);
        using var rows = grid.Create(islandCards, validCells, editorLevel);
        while (rows.MoveNext())
            yield return null;
    }

    /// <summary>Gives the cell a new piece of ground. If none can be made, the old one stays.</summary>
    /// <param name="groundOverride">A ground code to take in place of the cell's own, if there is such a piece.</param>
    public SceneObject? CreateGround(GridCell? gridCell, string? groundOverride, bool buildingToBeRemoved)
    {
        if (gridCell == null
            || (FindKitPieceGround(groundOverride) ?? FindKitPieceGround(gridCell.GetGroundCode())) is not { } kind
            || CreatePiece(kind.ShortID, gridCell.Transform, kind.RequiresScaling).Alive is not { } ground)
            return null;

        gridCell.ReleaseGround();
        if (gridCell.BuildingObj != null && !buildingToBeRemoved)
            ground.Transform.LocalRotation = gridCell.BuildingObj.Transform.LocalRotation;
        if (editorLevel)
            DestroyNow(ground.Get<MeshCollider>());
        ground.Active = true;
        gridCell.GroundObj = ground;
        gridCell.ApplyComponentQualityLevel();
        groundDetailStale = true;
        return ground;
    }

    /// <summary>What stands on the island has changed.</summary>
    public void RenewGroundDetail() => groundDetailStale = true;

    /// <summary>The cell's ground has moved or is about to, for good or for a moment.</summary>
    public void OnGroundHeightChanged(GridLocation location)
    {
        if (GetGridCell(location).Alive?.GroundObj == null || cachedIslandEdges == null)
            return; // the island is still being built

        foreach (var cell in WithNeighbours(location))
            groundDetailStale |= reshapedCells.Add(cell);
    }

    /// <summary>Shows the cells of land that has just been opened, and what stands on them.</summary>
    public void RebuildSegment(int segment, IslandCards? islandCards, bool autoShuffle)
    {
        if (islandCards?.IslandDefinition is not { } island)
            return;

        foreach (var location in GridCenter.GetAllGridLocationsForSegment(segment, island.HexIslandRadius))
            GetGridCellObject(location).Alive?.Active = true;
        foreach (var card in islandCards.Placements)
        {
            if (GetGridCell(card).Alive is { PlacementObj: null })
                BuildPlacement(card, withLabel: false);
        }

        groundDetailStale = true;
        if (Route == null)
            CreateDefaultRoute(islandCards);
        if (!autoShuffle)
            return;

        Route?.ShufflePierRoute(segment, false, islandCards);
        ShowRoutesByGroundOverride(islandCards);
    }

    public void InstantiateIslandCoverPrefab()
    {
        Discard(ref islandCoverObj);
        islandCoverObj = CreateDecoration(IslandDecorationDef.Cover, IslandDecorationDef.Cover, quadrantObj);
        IslandCover = islandCoverObj.Alive?.Below<IslandCover>();
    }

    /// <summary>Cells outside the land widen the range at both ends, so that it keeps its middle.</summary>
    static (int First, int Count) Extent(GridLocation[] land, List<GridLocation> extra, Func<GridLocation, int> axis)
    {
        if (land.Length == 0)
            return (0, 0);

        var (first, last) = (land.Min(axis), land.Max(axis));
        var beyond = extra.Select(cell => Math.Max(first - axis(cell), axis(cell) - last)).Append(0).Max();
        return (first - beyond, last - first + 1 + (2 * beyond));
    }

    static IEnumerable<GridLocation> Neighbours(GridLocation location) =>
        Enumerable.Range(0, Hex.Directions).Select(n => location.GetNeighbour(n));

    static IEnumerable<GridLocation> WithNeighbours(GridLocation location) => Neighbours(location).Prepend(location);

    /// <summary>Row by row.</summary>
    IReadOnlyList<GridCell> AllCells() => GetGrid.Alive?.AllCells ?? [];

    /// <summary>Tells every piece of ground what stands on it and around it.</summary>
    void RefreshGroundDetail()
    {
        if (!groundDetailStale)
            return;

        groundDetailStale = false;
        Dictionary<GridLocation, BuildingCardDefinition> built = [];
        foreach (var cell in AllCells())
        {
            if (cell.BuildingController.Alive is not { AwaitsPlace: false } building
                || building.GetBuildingCardDefinition() is not { } definition)
                continue;

            foreach (var location in definition.Footprint(cell.Location, building.Turn))
                built[location] = definition;
        }

        // In a raid the camera flies along the route, and no tree may stand in its way.
        HashSet<GridLocation> route =
            editorLevel ? [] : [.. Route?.CurrentRoute?.Route ?? [], .. StandCells().Select(cell => cell.Location)];
        foreach (var cell in AllCells())
        {
            if (cell.GroundObj.Alive?.Get<GroundDetail>().Alive is not { } detail)
                continue;

            var location = cell.Location;
            var building = built.GetValueOrDefault(location);
            detail.Show(new GroundDetail.Surroundings(
                location,
                AboveNeighbour: reshapedCells.Contains(location)
                    || Neighbours(location).Any(other => IsLower(other, cell)),
                AtSea: !hasBeach && Neighbours(location).Any(other => GetGridCell(other).Alive?.GroundObj == null),
                Paved: building?.Layout?.Length > 1
                    && building.BuildingType != BuildingCardDefinition.BuildingTypeDecoration,
                Taken: building != null || cell.PlacementObj != null || route.Contains(location),
                KeepLow: Neighbours(location).Any(route.Contains)));
        }
    }

    bool IsLower(GridLocation location, GridCell than) =>
        GetGridCell(location).Alive is not { } cell || cell.GroundObj == null
            || cell.GetGroundHeight() < than.GetGroundHeight();
}
