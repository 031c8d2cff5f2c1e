namespace Dravon;

/// <summary>Builds the scene of an island from its cards.</summary>
public sealed partial class LevelBuilder : MonoSingletonAuto<LevelBuilder>
{
    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("GroundKitPieceDefs.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("IslandDecorationDefs.JSON", _ => { });
    }

    public RouteGenerator? Route { get; private set; }

    public GridCell? GetGridCell(GridLocation location) => null;

    public enum IslandType
    {
        Local,
        PvE,
        PvP,
    }

    public const float RouteCameraOffsetXZ = 5, RouteCameraOffsetY = 6;

    public Grid? GetGrid { get; private set; }

    public GridLocation GridCenter { get; private set; }

    public RouteGenerationSettings? RouteSettings { get; private set; }

    public List<RouteSection>? RouteSections { get; private set; }

    public static bool IsBuildingAtLocation(GridLocation location, MetaCard? card, BuildingCardDefinition? definition) =>
        card != null && definition != null && definition.Covers(card, location);

    public bool IsEditorLevel() => true;

    public float IslandScalar() => 1;

    public IslandType GetIslandType() => IslandType.Local;

    public List<int> PierUnlockOrder() => [3, 4, 2, 5, 1, 0];

    public int PierRawIndex(int pierID, bool forceRemap) => pierID;

    public int[] GetUnlockedSegments(IslandCards? islandCards) => [];

    public GroundKitPieceDef? FindKitPieceGround(string code) => null;

    public SceneObject? CreateGround(GridCell cell, string? groundOverride, bool buildingToBeRemoved) => null;

    public BuildingController? CreateBuilding(GridCell cell, IslandCards islandCards) => null;

    public IGameAssetInstance? CreateIslandAssetInstance(string friendlyID) => null;

    public void AddIslandAsset(string friendlyID, string assetKey, Action<bool> done) => done(true);

    public void OnGroundHeightChanged(GridLocation location)
    {
    }

    public void RefreshBuildingOnMove(GridCell cell, IslandCards? islandCards, bool tweenAllowed)
    {
    }

    public void RefreshBuildingsOnRouteChange(IslandCards? islandCards, List<GridLocation> buildingsOnRoute) =>
        buildingsOnRoute.Clear();

    public bool GetGridCellByBuildingCategory(
        string category, IslandCards? islandCards, out GridCell? cell, out BuildingCardDefinition? definition)
    {
        (cell, definition) = (null, null);
        return false;
    }

    public int CellSurroundedByStructure(
        GridCell cell, string category, IslandCards? islandCards, bool[] hasStructure, bool[] canJoin) => 0;

    public bool GetNeighboursPerpendicularToBuilding(
        GridCell cell, string category, IslandCards? islandCards, bool[] hasStructure) => false;

    public Steps LoadIslandClanTextures(int islandClanIndex)
    {
        yield break;
    }

    public Steps LoadPlayerClanTextures()
    {
        yield break;
    }

    public Steps LoadIslandAssets(IslandCards islandCards, bool isEditorLevel)
    {
        yield break;
    }

    public void BuildLevel(SceneObject root, IslandCards islandCards, bool inEditMode, bool showPlacementResourceLabels)
    {
    }

    public void InstallIslandClanEmblems(SceneObject root)
    {
    }

    public List<SceneObject> ExtraRoots() => [];
}
