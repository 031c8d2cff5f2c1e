namespace Dravon;

/// <summary>Collects shuffled routes for the server.</summary>
public sealed class RouteCommitManager : MonoSingletonAuto<RouteCommitManager>
{
    public bool AddRequest(int pierID, List<GridLocation> route, bool isRBaseRoute) => true;
}
