namespace Dravon.Server;

/// <summary>
/// What the server needs of the sea map: which search plane reaches a cell, and what uncovering it costs.
/// </summary>
public sealed class SeaMap(SeaMap.Layer[] layers)
{
    readonly Layer? radar = Array.Find(layers, layer => layer.FriendlyID == "archipelago_radar");
    readonly Layer? cost = Array.Find(layers, layer => layer.FriendlyID == "archipelago_cost");
    readonly Layer? plots = Array.Find(layers, layer => layer.FriendlyID == "archipelago_plot_indices");
    readonly Layer? types = Array.Find(layers, layer => layer.FriendlyID == "archipelago_plot_types_new");

    public IEnumerable<GridLocation> OpenFromTheStart => radar is { HexGridSize: [_, var columns] }
        ? radar.HexGridDef.Index().Where(cell => cell.Item == 0)
            .Select(cell => new GridLocation(cell.Index / columns, cell.Index % columns))
        : [];

    /// <summary>No island lies there.</summary>
    public bool IsWater(GridLocation cell) => plots?.At(cell) == 0 && types?.At(cell) == 0;

    /// <summary>Where the island with this index lies; nowhere if there is none.</summary>
    public GridLocation? PlotAt(int index) =>
        plots is { HexGridSize: [_, var columns] } && Array.IndexOf(plots.HexGridDef, index) is >= 0 and var place
            ? new GridLocation(place / columns, place % columns)
            : null;

    /// <returns>0 for a cell that lies open from the start, -1 for one that never opens.</returns>
    public int PlaneLevelFor(GridLocation cell) => radar?.At(cell) ?? -1;

    public int GoldFor(GridLocation cell) => cost?.At(cell) ?? 0;

    /// <summary>One number for each cell, row by row.</summary>
    public sealed record Layer(string FriendlyID, int[] HexGridSize, int[] HexGridDef)
    {
        public int? At(GridLocation cell) =>
            HexGridSize is [var rows, var columns] && (uint)cell.Row < rows && (uint)cell.Column < columns
                ? HexGridDef.ElementAtOrDefault(cell.Row * columns + cell.Column)
                : null;
    }
}
