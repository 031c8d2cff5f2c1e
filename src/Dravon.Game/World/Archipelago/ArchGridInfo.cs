namespace Dravon;

/// <summary>How the cells of the sea map lie: flat-topped, odd columns half a row further up.</summary>
public sealed class ArchGridInfo
{
    public int FirstRow, FirstColumn;
    public float CellYOffsetStart, CellYOffsetStep, CellZOffsetEven;

    /// <summary>From a cell's middle to its corner.</summary>
    public float Radius = 1;

    [Runtime] public int Rows, Columns;

    public float CellWidth => Radius * 1.5f;

    public float CellHeight => Radius * MathF.Sqrt(3);

    public float CellZOffsetOdd => CellHeight / 2;

    public float GridWidth => Columns * CellWidth;

    public float GridHeight => Rows * CellHeight;
}
