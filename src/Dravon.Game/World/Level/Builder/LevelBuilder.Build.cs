namespace Dravon;

public sealed partial class LevelBuilder
{
    /// <summary>Builds at the quadrant marker of the scene on show.</summary>
    public void BuildLevel(
        SceneObject? root, IslandCards islandCards, bool inEditMode, bool showPlacementResourceLabels) =>
        BuildLevel(FindQuadrantMarker(), root, islandCards, inEditMode, showPlacementResourceLabels);

    public void BuildLevel(
        SceneObject? quadrantMarker, SceneObject? root, IslandCards islandCards, bool inEditMode,
        bool showPlacementResourceLabels)
    {
        RouteSettings = new RouteGenerationSettings();
        if (quadrantMarker == null)
            return;

        if (quadrantObj == null)
            quadrantObj = new SceneObject("Quadrant_1");
        if (islandCards.FirstCard(CardTypes.Island) is not { } islandCard)
            return;

        (editorLevel, assetLOD, lastVIPStatus) = (inEditMode, islandCards.GetAssetLOD(), islandCards.IsVIP);
        (cachedIslandEdges, piersAwaited) = (null, false);
        quadrantObj.Transform.SetParent(root.Alive?.Transform);
        quadrantObj.Transform.Position = quadrantMarker.Transform.Position;
        InstantiateIslandCoverPrefab();
        if (islandCards.IslandDefinition is not { } island)
            return;

        MapCell[] land = [.. MapCell.AllOf(island)];
        CreateDefaultGrid(
            island, islandCards, [.. land.Select(cell => cell.Location), .. islandCards.ExtraGridLocations()]);
        if (inEditMode || !RouteFits(islandCards))
            ClearRoute();
        (GridCenter, IslandRadius) = (island.Center, island.HexIslandRadius);

        IslandCover.Alive?.ShowAllBut(GetUnlockedSegments(islandCards));
        BuildGround(land, islandCard, GetUnlockedSegments(islandCards));
        BuildBuildings(islandCards);
        BuildPlacements(islandCards, inEditMode && showPlacementResourceLabels);
        BuildRoute(root, islandCards);
        BuildSurroundings(islandCards);
        ShowRoutesByGroundOverride(islandCards);

        BuiltIslandUID = new[] { RBaseManager.Instance.CurrentRBaseFID, ActiveMission?.MissionUID }
            .FirstOrDefault(id => !string.IsNullOrEmpty(id)) ?? "none";
        GetIslandCentreRadius(out _, out _, out _, out _, out _);
        CreateSkyBox();
        AdjustCloudCover();
        RefreshGroundDetail();
    }

    void BuildGround(MapCell[] land, MetaCard islandCard, int[] unlockedSegments)
    {
        Dictionary<GridLocation, int> changedHeights = [];
        foreach (var (column, row, height) in (islandCard.X ?? []).Zip(islandCard.Y ?? [], islandCard.A ?? []))
            changedHeights[new GridLocation(row, column)] = height;

        foreach (var (location, height, groundCode) in land)
        {
            if (GetGridCell(location).Alive is not { } cell)
                continue;

            cell.Host.Active = GridCenter.IsLocationInSegments(location, unlockedSegments, HomeLand.OpenRadius);
            cell.SetGroundCode(groundCode);
            cell.SetGroundHeight(changedHeights.GetValueOrDefault(location, height));
            CreateGround(cell, null, buildingToBeRemoved: false);
        }
    }

    void BuildBuildings(IslandCards islandCards)
    {
        foreach (var card in islandCards.RouteAndInfluenceBuildings(RestrictingRoute(editorLevel)))
        {
            if (BuildingCardDefinition.Definition(card) is not { } definition || card.GetRemoved()
                || definition.Level < islandCards.GetMinimumBuildingLevel()
                || !(editorLevel || definition.CanDisplayInBattleMode()) || GetGridCell(card).Alive is not { } cell)
                continue;

            cell.FlattenGroundUnderBuilding(islandCards);
            cell.CreateBuilding(islandCards);
        }
    }

    void BuildPlacements(IslandCards islandCards, bool withLabels)
    {
        foreach (var card in islandCards.Placements)
        {
            if (!card.ValidPosition)
            {
                Log.Error($"OMG! {card.Type} card {card.FID} has no valid position [{card.IID}]");
                continue;
            }

            if (GetGridCell(card).Alive is not { } cell)
                continue;

            cell.CreatePlacement(card);
            if (withLabels && card.ValidTimeTillUpgrade)
                cell.PlacementObj.Alive?.GetOrAdd<ResourceItem>().LinkToCard(card);
        }
    }

    void BuildRoute(SceneObject? root, IslandCards islandCards)
    {
        if (Route == null)
            CreateDefaultRoute(islandCards);
        else if (Route.CurrentRoute is { } kept)
            RefreshBuildingsOnRouteChange(islandCards, kept.BuildingsOnRoute);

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
