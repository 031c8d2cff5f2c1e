namespace Dravon;

/// <summary>One cell of land as an island's definition lists it: "column:row:height:ground code".</summary>
public readonly record struct MapCell(GridLocation Location, int Height, string GroundCode)
{
    public static IEnumerable<MapCell> AllOf(IslandCardDefinition? island)
    {
        foreach (var entry in island?.Map ?? [])
        {
            if (entry.Split(':') is [var column, var row, var height, var code])
                yield return new MapCell(new GridLocation(Number(row), Number(column)), Number(height), code);
        }
    }

    static int Number(string text) => int.TryParse(text, out var number) ? number : 0;
}
