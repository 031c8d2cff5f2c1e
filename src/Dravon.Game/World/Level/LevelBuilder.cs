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
}
