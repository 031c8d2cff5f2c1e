using System.Diagnostics.CodeAnalysis;

namespace Dravon;

public sealed partial class RouteGenerator
{
    const int MostFailedDraws = 25;

    /// <summary>Every order of them is tried, so whatever the tunables say, more would stall the game.</summary>
    const int MostWaypoints = 6;

    /// <summary>Lets a cone keep the cells that lie exactly on its edge.</summary>
    const float ConeMargin = 0.1f;

    Dictionary<int, List<GridLocation>>? pierRouteValidHexes;

    /// <summary>Cuts the loops out of a route: A, B, C, B, D becomes A, B, D.</summary>
    public static void RemoveRouteOverlap(List<GridLocation>? route)
    {
        for (var i = 0; i < route?.Count; i++)
        {
            var first = route.IndexOf(route[i]);
            route.RemoveRange(first, i - first);
            i = first;
        }
    }

    /// <summary>Draws a new route for a pier and queues it for the server. The current route stays as it is.</summary>
    public void ShufflePierRoute(int pierID, bool rBase, IslandCards? islandCards)
    {
        if (ShufflePierRouteNewInternal(pierID, islandCards) is { } route)
            RouteCommitManager.Instance.AddRequest(pierID, route, rBase);
    }

    public bool GetShuffleParameters(
        int pierID,
        IslandCards? islandCards,
        [NotNullWhen(true)] out RouteGenerationSettings? settings,
        [NotNullWhen(true)] out RouteShuffleParams? shuffleParams,
        [NotNullWhen(true)] out List<GridLocation>? validHexes)
    {
        (settings, shuffleParams, validHexes) = (Builder.RouteSettings, null, null);
        if (Grid == null || settings == null)
            return false;

        if (RBaseManager.Instance.EnteredRBase)
        {
            validHexes = ResourceBaseHexes(Grid, pierID, islandCards);
            shuffleParams = new RouteShuffleParams
            {
                ExclusionHexRadius = 1,
                NumWaypoints = 3,
                RouteLengthMax = 16,
                RouteLengthTolerance = 1,
                RouteLengthAttempts = 1,
            };
            return true;
        }

        if (pierRouteValidHexes == null)
            InitialisePierRouteValidHexes(islandCards);
        return pierRouteValidHexes.TryGetValue(pierID, out validHexes)
            && settings.ShuffleParams.TryGetValue(pierID, out shuffleParams);
    }

    /// <summary>Shares the island out among the piers; where cones overlap, the pier that opens first wins.</summary>
    [MemberNotNull(nameof(pierRouteValidHexes))]
    public void InitialisePierRouteValidHexes(IslandCards? islandCards)
    {
        pierRouteValidHexes = [];
        if (Grid.Alive is not { } grid || Builder.RouteSettings is not { } settings
            || FindHQGridCell(islandCards).Alive is not { } headquarters)
            return;

        var middle = headquarters.Transform.Position.Flat;
        grid.ClearCellFlags(GridCell.FlagsType.TempBlocked);
        foreach (var id in Builder.PierUnlockOrder())
        {
            if (PierCell(id).Alive is not { } pier || !settings.ShuffleParams.TryGetValue(id, out var parameters))
                break;

            var outwards = (pier.Transform.Position.Flat - middle).Normalized;
            var cone = grid.GetPierHexesOnAngleSpan(
                middle, outwards, (parameters.AngleSpanLimit + ConeMargin) * Maths.DegToRad);
            var straight = Hex.Line(pier.Location.ToHex(), headquarters.Location.ToHex());
            pierRouteValidHexes[id] = [.. cone.Union(straight.Select(hex => hex.ToGridLocation()))];
        }

        grid.ClearCellFlags(GridCell.FlagsType.TempBlocked);
    }

    static List<GridLocation> ResourceBaseHexes(Grid grid, int pierID, IslandCards? islandCards)
    {
        var usable = grid.AllCells
            .Where(cell => cell.GroundObj != null && cell.GetGroundHeight() >= 0)
            .Select(cell => cell.Location);
        if (islandCards?.GetShuffleZones() is not { } zones)
            return [.. usable];

        List<GridLocation> hexes = [.. usable.Where(InZone)];
        if (FindHQGridCell(islandCards).Alive is { } headquarters)
            hexes.Add(headquarters.Location);
        return hexes;

        bool InZone(GridLocation location)
        {
            var (row, column) = (location.Row - grid.Info.FirstRow, location.Column - grid.Info.FirstColumn);
            return row < zones.GetLength(0) && column < zones.GetLength(1) && (zones[row, column] & 1 << pierID) != 0;
        }
    }

    static List<Waypoint> DrawWaypoints(List<GridLocation> validHexes, RouteShuffleParams parameters, GridLocation goal)
    {
        List<Waypoint> waypoints = [];
        var (wanted, failures) = (Math.Min(parameters.NumWaypoints, MostWaypoints), 0);
        while (validHexes.Count > 0 && failures < MostFailedDraws && waypoints.Count < wanted)
        {
            var location = validHexes[Rand.RandomInt(validHexes.Count)];
            if (CellAt(location).Alive?.PathBlocked() == false
                && location.DistanceTo(goal) >= 2
                && waypoints.TrueForAll(other => other.Location.DistanceTo(location) > parameters.ExclusionHexRadius))
                waypoints.Add(new Waypoint(location, isHQ: false));
            else
                failures++;
        }

        waypoints.Add(new Waypoint(goal, isHQ: true));
        return waypoints;
    }

    GridCell? PierCell(int pierID) => GetPierInfoByID(pierID) is { } pier ? CellAt(pier.Location) : null;

    /// <returns>The pier's new route; null if it keeps the old one.</returns>
    List<GridLocation>? ShufflePierRouteNewInternal(int pierID, IslandCards? islandCards)
    {
        if (Grid.Alive is not { } grid || GetPierInfoByID(pierID) is not { } pier
            || !GetShuffleParameters(pierID, islandCards, out var settings, out var parameters, out var validHexes)
            || FindHQGridCell(islandCards).Alive is not { } headquarters)
            return null;

        grid.InitCellFlags(islandCards); // walls may have come and gone since the island was built
        grid.SetPierHexesBlockedAllExcept(validHexes);
        ScatterPathCosts(pier.Route, settings);

        List<GridLocation>? best = null;
        var bestMiss = int.MaxValue;
        for (var attempt = 0; attempt < parameters.RouteLengthAttempts; attempt++)
        {
            var waypoints = DrawWaypoints(validHexes, parameters, headquarters.Location);
            if (GenerateRouteScoredTSP(pierID, waypoints, islandCards) is not [_, ..] route || !IsUnbroken(route))
                continue;

            RemoveRouteOverlap(route);
            var miss = Math.Abs(route.Count - parameters.RouteLengthMax);
            if (miss < bestMiss)
                (best, bestMiss) = (route, miss);
            if (miss <= parameters.RouteLengthTolerance)
                break;
        }

        grid.ClearCellFlags(GridCell.FlagsType.TempBlocked);
        if (best != null)
            (pier.Route, pier.WasShuffled) = (best, true);
        return best;

        // A waypoint that cannot be reached leaves a gap, which no squad could walk.
        bool IsUnbroken(List<GridLocation> route) =>
            route.Zip(route.Skip(1)).All(step => step.First.DistanceTo(step.Second) == 1)
            && IsAt(headquarters, route[^1]);
    }
}
