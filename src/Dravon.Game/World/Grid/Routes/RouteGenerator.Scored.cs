namespace Dravon;

public sealed partial class RouteGenerator
{
    /// <summary>A cell that a route is to pass.</summary>
    public sealed class Waypoint(GridLocation location, bool isHQ)
    {
        public readonly GridLocation Location = location;
        public readonly string BuildingSubType = "";
        public readonly bool IsHQ = isHQ;
        public bool Visited;
        public int RouteIndex = -1;

        public Waypoint(GridLocation location, BuildingCardDefinition building)
            : this(location, building.IsHeadquarters) => BuildingSubType = building.BuildingSubType ?? "";
    }

    /// <summary>What speaks against one order of the waypoints; the lowest score wins.</summary>
    public record struct RouteSummary(int Length, int NumOverlaps, int NumBacksteps, int NumHQHits, int Score)
    {
        public const int TspCostOverlap = 10;
        public const int TspCostBacksteps = 10;
        public const int TspCostHQ = 10;

        public void Initialise() => this = default;

        public void CalculateScore() =>
            Score = Length + NumOverlaps * TspCostOverlap + NumBacksteps * TspCostBacksteps + NumHQHits * TspCostHQ;
    }

    /// <summary>
    /// The legs of one waypoint: from the pier, to each waypoint, and to the goal. Null where there is no way.
    /// </summary>
    sealed class WaypointRoutes
    {
        public readonly List<List<GridCell>?> Routes = [];
    }

    /// <summary>A move that points away from the goal by less than this is a step sideways.</summary>
    const float BackstepCosine = -0.0001f;

    public static int CalculateFactorial(int n) => n < 2 ? n : n * CalculateFactorial(n - 1);

    /// <summary>Appends every order of the first n entries, each one swap away from the one before.</summary>
    public static void GenerateHeapPermutations(int n, int[] intArray, List<int[]> permutations)
    {
        if (n < 2)
        {
            permutations.Add([.. intArray]);
            return;
        }

        GenerateHeapPermutations(n - 1, intArray, permutations);
        for (var i = 0; i < n - 1; i++)
        {
            var other = n % 2 == 0 ? i : 0;
            (intArray[other], intArray[n - 1]) = (intArray[n - 1], intArray[other]);
            GenerateHeapPermutations(n - 1, intArray, permutations);
        }
    }

    /// <param name="linearApprox">The straight line, whatever is in the way, instead of a search.</param>
    public static List<GridCell>? CalculateRouteBetweenCells(GridCell cellStart, GridCell cellEnd, bool linearApprox) =>
        linearApprox
            ? Grid.Alive?.ExistingCells(
                Hex.Line(cellStart.Location.ToHex(), cellEnd.Location.ToHex()).Select(hex => hex.ToGridLocation()))
            : PathFinding.Instance.CalculatePath(cellStart, cellEnd);

    public List<GridLocation>? GenerateRouteScoredTSP(
        int pierID, List<Waypoint>? waypoints, IslandCards? islandCards) =>
        GenerateRouteScoredTSP(pierID, waypoints, islandCards, linearApprox: false, out _, out _);

    /// <summary>The best route through the waypoints, of all their orders. The last waypoint is the goal.</summary>
    public List<GridLocation>? GenerateRouteScoredTSP(
        int pierID, List<Waypoint>? waypoints, IslandCards? islandCards, bool linearApprox,
        out RouteSummary bestRS, out int[]? wpOrdering)
    {
        (bestRS, wpOrdering) = (default, null);
        if (waypoints is not [.. var stops, var last] || PierCell(pierID).Alive is not { } pier
            || CellAt(last.Location).Alive is not { } goal)
            return null;

        if (stops.Count == 0)
            return Locations(CalculateRouteBetweenCells(pier, goal, linearApprox));

        var table = LegTable(pier, stops.ConvertAll(stop => CellAt(stop.Location)), goal, linearApprox);
        var orders = new List<int[]>(CalculateFactorial(stops.Count));
        GenerateHeapPermutations(stops.Count, [.. Enumerable.Range(0, stops.Count)], orders);

        (bestRS.Score, wpOrdering) = (int.MaxValue, orders[0]);
        foreach (var order in orders)
        {
            var summary = Summarise(LegsInOrder(table, order), goal);
            if (summary.Score < bestRS.Score)
                (bestRS, wpOrdering) = (summary, order);
        }

        return Assemble(pier, LegsInOrder(table, wpOrdering));
    }

    static List<GridCell>? AvoidingHQ(bool avoid, Func<List<GridCell>?> search)
    {
        Grid.Alive?.Info.PathFindingAvoidHQ = avoid;
        var path = search();
        Grid.Alive?.Info.PathFindingAvoidHQ = false;
        return path;
    }

    /// <summary>Every search is made once here, and serves all orders.</summary>
    static List<WaypointRoutes> LegTable(GridCell pier, List<GridCell?> stops, GridCell goal, bool linearApprox)
    {
        List<WaypointRoutes> table = [];
        for (var i = 0; i < stops.Count; i++)
        {
            var legs = new WaypointRoutes();
            legs.Routes.Add(Leg(pier, stops[i], avoidHQ: true));
            for (var j = 0; j < stops.Count; j++)
                legs.Routes.Add(j == i ? null : Leg(stops[i], stops[j], avoidHQ: true));
            legs.Routes.Add(Leg(stops[i], goal, avoidHQ: false));
            table.Add(legs);
        }

        return table;

        List<GridCell>? Leg(GridCell? from, GridCell? to, bool avoidHQ) =>
            from == null || to == null
                ? null
                : AvoidingHQ(avoidHQ, () => CalculateRouteBetweenCells(from, to, linearApprox));
    }

    static List<GridCell>?[] LegsInOrder(List<WaypointRoutes> table, int[] order)
    {
        var legs = new List<GridCell>?[order.Length + 1];
        legs[0] = table[order[0]].Routes[0];
        for (var i = 1; i < order.Length; i++)
            legs[i] = table[order[i - 1]].Routes[order[i] + 1];
        legs[^1] = table[order[^1]].Routes[^1];
        return legs;
    }

    static RouteSummary Summarise(List<GridCell>?[] legs, GridCell goal)
    {
        var summary = new RouteSummary { Length = 1 };
        HashSet<GridLocation> entered = [];
        GridCell? previous = null;
        for (var i = 0; i < legs.Length; i++)
        {
            if (legs[i] is not { } leg)
                continue;

            summary.Length += leg.Count - 1;
            for (var k = 0; k < leg.Count; previous = leg[k++])
            {
                if (previous != null && LeadsAway(previous, leg[k], goal))
                    summary.NumBacksteps++;

                // A later leg begins on the cell where the one before it ended.
                if (i > 0 && k == 0)
                    continue;

                if (!entered.Add(leg[k].Location))
                    summary.NumOverlaps++;
                if (i < legs.Length - 1 && leg[k].Has(GridCell.FlagsType.PathHQ))
                    summary.NumHQHits++;
            }
        }

        summary.CalculateScore();
        return summary;
    }

    static bool LeadsAway(GridCell from, GridCell to, GridCell goal)
    {
        var here = from.Transform.Position;
        var step = (to.Transform.Position - here).Normalized;
        return Vector3.Dot(step, (goal.Transform.Position - here).Normalized) < BackstepCosine;
    }

    /// <summary>A route that meets the headquarters before its last leg ends there.</summary>
    static List<GridLocation> Assemble(GridCell pier, List<GridCell>?[] legs)
    {
        List<GridLocation> route = [pier.Location];
        for (var i = 0; i < legs.Length; i++)
        {
            foreach (var cell in legs[i]?.Skip(1) ?? [])
            {
                route.Add(cell.Location);
                if (i < legs.Length - 1 && cell.Has(GridCell.FlagsType.PathHQ))
                    return route;
            }
        }

        return route;
    }
}
