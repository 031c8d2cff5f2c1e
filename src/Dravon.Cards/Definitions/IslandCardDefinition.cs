namespace Dravon.Cards;

/// <summary>The ground of an island: its cells, its piers and the ways that lead from them.</summary>
public sealed class IslandCardDefinition : CardDefinition
{
    /// <summary>Column and row.</summary>
    public int[]? HexGridCenter;

    public int HexIslandRadius;

    /// <summary>"column,row" of each pier.</summary>
    public string[]? PierLocation;

    /// <summary>By pier, the corners "column:row" of the way that leads from it.</summary>
    public string[]? PierPath;

    /// <summary>"column:row:height:ground code" of each cell.</summary>
    public string[]? Map;

    public string[]? ShuffleZones;

    List<GridLocation>? resolvedPierLocations;
    Dictionary<GridLocation, int>? heights;

    public GridLocation Center => HexGridCenter is [var column, var row, ..] ? new(row, column) : default;

    /// <summary>The height of each cell of the map.</summary>
    public IReadOnlyDictionary<GridLocation, int> Heights => heights ??= ReadHeights();

    public List<GridLocation> PierLocations() => resolvedPierLocations ??= ReadPiers();

    /// <returns>The way as the island was made; empty if it has none from there.</returns>
    public List<GridLocation> WayFrom(int pier)
    {
        var corners = PierPath?.ElementAtOrDefault(pier)?.Split(',') ?? [];
        var points = Array.ConvertAll(corners, corner => GridLocation.ParseColumnFirst(corner).ToHex());
        return
        [
            .. points.Take(1)
                .Concat(points.Zip(points.Skip(1), Hex.Line).SelectMany(line => line.Skip(1)))
                .Select(hex => hex.ToGridLocation()),
        ];
    }

    public override void AfterRead() => PoolBaseStrings();

    List<GridLocation> ReadPiers()
    {
        List<GridLocation> piers = [];
        foreach (var pier in PierLocation ?? [])
        {
            if (pier.Split(',') is [var x, var y] && int.TryParse(x, out var column) && int.TryParse(y, out var row))
                piers.Add(new GridLocation(row, column));
        }

        return piers;
    }

    Dictionary<GridLocation, int> ReadHeights()
    {
        Dictionary<GridLocation, int> cells = [];
        foreach (var cell in Map ?? [])
        {
            if (cell.Split(':') is [var x, var y, var z, _]
                && int.TryParse(x, out var column) && int.TryParse(y, out var row) && int.TryParse(z, out var height))
                cells[new GridLocation(row, column)] = height;
        }

        return cells;
    }
}
