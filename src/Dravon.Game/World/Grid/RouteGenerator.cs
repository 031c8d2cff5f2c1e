namespace Dravon;

/// <summary>The routes from the piers of an island to its headquarters.</summary>
public sealed partial class RouteGenerator
{
    public Route? CurrentRoute { get; private set; }

    public PierInfo? GetPierInfoByID(int id) => null;

    public sealed record Route(int PierID);

    public sealed record PierInfo(GridLocation Location, int NeighbourIndex);
}
