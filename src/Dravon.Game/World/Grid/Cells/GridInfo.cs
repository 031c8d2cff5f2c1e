namespace Dravon;

/// <summary>The extent and the measures of a grid; the level builder fills it before the cells are made.</summary>
public sealed class GridInfo
{
    /// <summary>The cell at the grid's origin.</summary>
    public GridLocation MapCentre;
    public int MapRadius;
    public int Rows, Columns;
    public int FirstRow, FirstColumn;
    public int HeightMin, HeightMax;
    public float HeightStep;

    /// <summary>The distance between columns, and between rows.</summary>
    public float CellWidth, CellHeight;

    /// <summary>By whether a column is an even or an odd number away from the centre's.</summary>
    public float CellZOffsetEven, CellZOffsetOdd;

    /// <summary>From the middle of a cell to its corners.</summary>
    public float Radius;
    public bool PathFindingLavaBlocking;
    public bool PathFindingAvoidHQ;
    public float GridWidth, GridHeight;
}
