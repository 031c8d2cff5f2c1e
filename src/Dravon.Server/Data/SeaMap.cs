namespace Dravon.Server;

/// <summary>
/// What the server needs of the sea map: which search plane reaches a cell, and what uncovering it costs.
/// </summary>
public sealed class SeaMap(SeaMap.Layer[] layers)
{
    readonly Layer? radar = Array.Find(layers, layer => layer.FriendlyID == "archipelago_radar");
    readonly Layer? cost = Array.Find(layers, layer => layer.FriendlyID == "archipelago_cost");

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
