namespace Dravon;

/// <summary>Finds the cheapest walk over a grid. Of equally good walks it always finds the same one.</summary>
public sealed class PathFinding : MonoSingletonAuto<PathFinding>
{
    /// <summary>A cell that the search has reached, and how.</summary>
    public sealed class PathNode(GridCell cell)
    {
        public PathNode? Parent { get; set; }

        public GridCell Cell { get; } = cell;

        public Hex Hex { get; } = cell.Location.ToHex();

        public float F => G + H;

        /// <summary>The cost from the start.</summary>
        public float G { get; set; }

        /// <summary>The estimate of the rest.</summary>
        public float H { get; set; }
    }

    /// <summary>
    /// The nodes still to expand: the lowest priority first, and among equals the one that came first.
    /// </summary>
    public sealed class PriorityQueue
    {
        readonly SortedList<float, List<PathNode>> list = [];
        readonly Dictionary<GridLocation, PathNode> byLocation = [];

        public bool IsEmpty => list.Count == 0;

        public void Enqueue(float priority, PathNode node)
        {
            if (!list.TryGetValue(priority, out var nodes))
                list[priority] = nodes = [];

            nodes.Add(node);
            byLocation[node.Cell.Location] = node;
        }

        public PathNode Dequeue()
        {
            var node = list.GetValueAtIndex(0)[0];
            Remove(list.GetKeyAtIndex(0), node);
            return node;
        }

        public PathNode? FindFromLocation(GridLocation location) => byLocation.GetValueOrDefault(location);

        public void Remove(float priority, PathNode node)
        {
            if (!list.TryGetValue(priority, out var nodes) || !nodes.Remove(node))
                return;

            byLocation.Remove(node.Cell.Location);
            if (nodes.Count == 0)
                list.Remove(priority);
        }
    }

    /// <returns>The cells with both ends; null if there is no way.</returns>
    public List<GridCell>? CalculatePath(GridCell start, GridCell destination) =>
        CalculatePathMultipleGoals(start, [destination]);

    /// <returns>The cells up to the goal that is reached first; null if there is no way to any.</returns>
    public List<GridCell>? CalculatePathMultipleGoals(GridCell start, List<GridCell> goals)
    {
        var open = new PriorityQueue();
        HashSet<GridLocation> closed = [];
        open.Enqueue(0, new PathNode(start));
        while (!open.IsEmpty)
        {
            var current = open.Dequeue();
            if (goals.Contains(current.Cell))
                return WayTo(current);

            closed.Add(current.Cell.Location);
            for (var direction = 0; direction < Hex.Directions; direction++)
            {
                var next = current.Cell.Parent.Alive?.Cell(current.Hex.Neighbour(direction).ToGridLocation());
                if (next != null && !next.PathBlocked() && !closed.Contains(next.Location))
                    Reach(next, current, open, goals);
            }
        }

        return null;
    }

    static void Reach(GridCell cell, PathNode from, PriorityQueue open, List<GridCell> goals)
    {
        var cost = from.G + cell.PathTraversalCost();
        var node = open.FindFromLocation(cell.Location);
        if (node == null)
            node = new PathNode(cell) { H = DistanceToNearest(cell, goals) };
        else if (cost < node.G)
            open.Remove(node.F, node);
        else
            return;

        (node.Parent, node.G) = (from, cost);
        open.Enqueue(node.F, node);
    }

    static int DistanceToNearest(GridCell cell, List<GridCell> goals)
    {
        var nearest = int.MaxValue;
        foreach (var goal in goals)
            nearest = Math.Min(nearest, cell.Location.DistanceTo(goal.Location));
        return nearest;
    }

    static List<GridCell> WayTo(PathNode end)
    {
        List<GridCell> way = [];
        for (var node = end; node != null; node = node.Parent)
            way.Add(node.Cell);

        way.Reverse();
        return way;
    }
}
