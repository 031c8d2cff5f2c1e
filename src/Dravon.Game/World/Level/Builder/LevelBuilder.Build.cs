/*
 * Builds an island in steps that the caller runs one by one. BuildLevel drives BuildPieces and
 * drops it as soon as the building field names a newer build. The order matters: the grid comes
 * first, then the ground, the buildings that stand on it, the placements, and the route, which may
 * turn buildings already there; beach or coast, piers and ground detail follow. The editorLevel
 * flag, set early, decides between the ways of home and raid in the later steps.
 */
namespace Dravon;

public sealed partial class LevelBuilder
{
    /// <summary>
    /// The steps of the newest build, or null when none runs. A build compares it with its own
    /// steps to learn that it has been replaced.
    /// </summary>
    Steps? building;

    /// <summary>Builds at the quadrant marker of the scene on show.</summary>
    public Steps BuildLevel(
        SceneObject? root, IslandCards islandCards, bool inEditMode, bool showPlacementResourceLabels) =>
        BuildLevel(FindQuadrantMarker(), root, islandCards, inEditMode, showPlacementResourceLabels);

    /// <summary>Piece by piece. A level that is begun meanwhile takes the place of this one.</summary>
    public Steps BuildLevel(
        SceneObject? quadrantMarker, SceneObject? root, IslandCards islandCards, bool inEditMode,
        bool showPlacementResourceLabels)
    {
        using var pieces = BuildPieces(quadrantMarker, root, islandCards, inEditMode, showPlacementResourceLabels);
        building = pieces;
        try
        {
            // Checked before each piece, so a replaced build stops at its next step; what it has
            // made by then is not taken down here. The nulls from BuildPieces only mark places to
            // pause, and the caller is handed Packaged.Room instead.
            while (building == pieces && pieces.MoveNext())
                yield return Packaged.Room;
        }
        finally
        {
            // A replaced build must leave the field alone, since clearing it would stop the newer
            // one at its next step.
            if (building == pieces)
                building = null;
        }
    }

    Steps BuildPieces(
        SceneObject? quadrantMarker, SceneObject? root, IslandCards islandCards, bool inEditMode,
        bool showPlacementResourceLabels)
    {
        RouteSettings = new RouteGenerationSettings();
        if (quadrantMarker == null)
            yield break;

        // The quadrant is kept from one build to the next and moved to the new marker.
        if (quadrantObj == null)
            quadrantObj = new SceneObject("Quadrant_1");
        if (islandCards.FirstCard(CardTypes.Island) is not { } islandCard)
            yield break;

        (editorLevel, lastVIPStatus) = (inEditMode, islandCards.IsVIP);
        (cachedIslandEdges, piersAwaited) = (null, false);
        quadrantObj.Transform.SetParent(root.Alive?.Transform);
        quadrantObj.Transform.Position = quadrantMarker.Transform.Position;
        InstantiateIslandCoverPrefab();
        if (islandCards.IslandDefinition is not { } island)
            yield break;

        yield return null;
        MapCell[] land = [.. MapCell.AllOf(island)];
        // The extra locations get grid cells too, but the ground loop further down runs over the
        // land alone.
        using var rows = CreateDefaultGrid(
            island, islandCards, [.. land.Select(cell => cell.Location), .. islandCards.ExtraGridLocations()]);
        while (rows.MoveNext())
            yield return null;

        // A raid keeps a route that still fits its cards, and BuildRoute then lays it over the new
        // cells. The editor starts without one.
        if (inEditMode || !RouteFits(islandCards))
            ClearRoute();
        (GridCenter, IslandRadius) = (island.Center, island.HexIslandRadius);

        var unlockedSegments = GetUnlockedSegments(islandCards);
        IslandCover.Alive?.ShowAllBut(unlockedSegments);
        var changedHeights = ChangedHeights(islandCard);
        foreach (var cell in land)
        {
            yield return null;
            BuildGround(cell, changedHeights.GetValueOrDefault(cell.Location, cell.Height), unlockedSegments);
        }

        // Buildings wait until the whole ground stands, because a footprint may reach over several
        // cells and a building takes its height from them.
        foreach (var card in islandCards.RouteAndInfluenceBuildings(RestrictingRoute(editorLevel)))
        {
            yield return null;
            BuildBuilding(card, islandCards);
        }

        foreach (var card in islandCards.Placements)
        {
            yield return null;
            BuildPlacement(card, inEditMode && showPlacementResourceLabels);
        }

        yield return null;
        BuildRoute(root, islandCards);
        yield return null;
        BuildSurroundings(islandCards);
        yield return null;
        ShowRoutesByGroundOverride(islandCards);

        // The first id that is neither null nor empty wins: the base, then the mission, then the
        // word none.
        BuiltIslandUID = new[] { RBaseManager.Instance.CurrentRBaseFID, ActiveMission?.MissionUID }
            .FirstOrDefault(id => !string.IsNullOrEmpty(id)) ?? "none";
        GetIslandCentreRadius(out _, out _, out _, out _, out _);
        CreateSkyBox();
        AdjustCloudCover();
        yield return null;
        RefreshGroundDetail();
    }

    static Dictionary<GridLocation, int> ChangedHeights(MetaCard islandCard)
    {
        // The card holds three parallel lists: X has columns, Y rows and A heights. X [4], Y [7],
        // A [2] sets row 7, column 4 to height 2. Zip ends with the shortest list, a missing list
        // gives no changes, and a location named twice keeps its last height.
        Dictionary<GridLocation, int> changed = [];
        foreach (var (column, row, height) in (islandCard.X ?? []).Zip(islandCard.Y ?? [], islandCard.A ?? []))
            changed[new GridLocation(row, column)] = height;
        return changed;
    }

    void BuildGround(MapCell land, int height, int[] unlockedSegments)
    {
        if (GetGridCell(land.Location).Alive is not { } cell)
            return;

        // Land in a locked segment is built as well, only switched off, so that opening it later
        // needs no new ground.
        cell.Host.Active = GridCenter.IsLocationInSegments(land.Location, unlockedSegments, HomeLand.OpenRadius);
        cell.SetGroundCode(land.GroundCode);
        cell.SetGroundHeight(height);
        CreateGround(cell, null, buildingToBeRemoved: false);
    }

    void BuildBuilding(MetaCard card, IslandCards islandCards)
    {
        if (BuildingCardDefinition.Definition(card) is not { } definition || card.GetRemoved()
            || definition.Level < islandCards.GetMinimumBuildingLevel()
            || !(editorLevel || definition.CanDisplayInBattleMode()) || GetGridCell(card).Alive is not { } cell)
            return;

        // The ground is levelled before the model comes, which would otherwise be set at the
        // height of the highest cell as it was before.
        cell.FlattenGroundUnderBuilding(islandCards);
        cell.CreateBuilding(islandCards);
    }

    void BuildPlacement(MetaCard card, bool withLabel)
    {
        if (!card.ValidPosition)
        {
            Log.Error($"OMG! {card.Type} card {card.FID} has no valid position [{card.IID}]");
            return;
        }

        if (GetGridCell(card).Alive is not { } cell)
            return;

        cell.CreatePlacement(card);
        LetTapsMeet(cell.PlacementObj);
        if (withLabel && card.ValidTimeTillUpgrade)
            cell.PlacementObj.Alive?.GetOrAdd<ResourceItem>().LinkToCard(card);
    }

    /// <summary>A tap on a roof or on leaves is not for the cell behind them.</summary>
    public void LetTapsMeet(SceneObject? model)
    {
        if (!editorLevel || model == null)
            return;

        foreach (var part in model.AllBelow<MeshHolder>())
            part.Host.GetOrAdd<MeshCollider>();
    }

    /// <summary>
    /// Without a route a default one is made; a kept route is fitted to the new cells and
    /// buildings. A raid then plans its fights and is done, while the editor goes on to draw route
    /// sections and tell the map editor's parts.
    /// </summary>
    void BuildRoute(SceneObject? root, IslandCards islandCards)
    {
        if (Route == null)
            CreateDefaultRoute(islandCards);
        else if (Route.CurrentRoute is { } kept)
        {
            grid!.InitCellFlags(islandCards); // the cells are new, and the way over them is not
            // The list handed over is the route's own, which the call empties and fills again in
            // place.
            RefreshBuildingsOnRouteChange(islandCards, kept.BuildingsOnRoute);
        }

        if (!editorLevel)
        {
            PlanFights(islandCards);
            ModifyRouteApproachGroundCells(islandCards, Route?.CurrentRoute?.BuildingsOnRoute);
            return;
        }

        CreateRouteSections(islandCards);
        foreach (var edited in (root.Alive ?? quadrantObj!).AllBelow<IMapEditor>())
            edited.OnMapEditorCreate();
    }

    void BuildSurroundings(IslandCards islandCards)
    {
        var islandType = GetIslandType();
        hasBeach = islandType != IslandType.PvE;
        if (hasBeach)
            CreateBespokeBeach();
        else
            GenerateCoastlineAndOceanMesh();
        SetTempleBeachActive(islandType == IslandType.Local
            && islandCards.Card(CardTypes.Building, IslandCards.RewardTempleFID) != null);
        GeneratePiers(islandCards, islandType, createVFX: false);

        var atHome = MapEditorManager.Instance.MapEditorEnabled;
        var harbour = GetHarbour();
        // The harbour shows only when it exists, the map editor is on, barges are allowed and
        // labels are shown. Pier rewards need the map editor alone, so they are made before the
        // early return.
        var hasBarges = harbour != null && atHome && MetaConstsManager.MetaConsts.BargeMax > 0 && ShowResourceLabels;
        harbour.Alive?.Active = hasBarges;
        if (atHome)
            CreatePierRewards(initialise: true, -1, -1, Vector3.Zero);
        if (!hasBarges)
            return;

        CreateBargeRewards(initialise: true);
        CreateRBaseRewards(initialise: true);
    }
}
