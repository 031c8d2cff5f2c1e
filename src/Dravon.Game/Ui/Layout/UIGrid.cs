namespace Dravon;

/// <summary>
/// A panel of rows and columns, each of a fixed size, as large as its content, or a share of the rest.
/// </summary>
/// <remarks>U is the direction of the columns' widths, V that of the rows' heights.</remarks>
public partial class UIGrid : UIPanel
{
    [Flags]
    public enum LayoutTimeSizeType : byte { None = 0, Pixel = 1, Auto = 2, Star = 4 }

    [Flags]
    enum Flags
    {
        ValidCellsStructure = 4,
        SizeToContentU = 16,
        SizeToContentV = 32,
        HasStarCellsU = 64,
        HasStarCellsV = 128,
        HasGroup3CellsInAutoRows = 256,
    }

    /// <summary>Sizes nearer to each other than this are the same.</summary>
    const float Epsilon = 1e-5f;

    /// <summary>Keeps sums of weights and ratios to infinite maxima finite.</summary>
    const float StarClip = 1e30f;

    // The tracks as the last measure found them.
    UIGridLayout[] definitionsU = [];
    UIGridLayout[] definitionsV = [];
    Flags flags;

    /// <summary>Only another list counts as a change. An empty one gets one star row.</summary>
    [AlsoNamed("rows")]
    public List<UIGridRow> RowDefinitions { get; set => Set(ref field, value); } = [];

    /// <summary>Only another list counts as a change. An empty one gets one star column.</summary>
    [AlsoNamed("columns")]
    public List<UIGridColumn> ColumnDefinitions { get; set => Set(ref field, value); } = [];

    /// <summary>Whether the children must be sorted into their cells again before the next measure.</summary>
    [Runtime]
    public bool CellsStructureDirty
    {
        get => !Has(Flags.ValidCellsStructure);
        set => Write(Flags.ValidCellsStructure, !value);
    }

    /// <summary>
    /// A cell's top left corner after the last arrange, in reference units; zero if there is none such.
    /// </summary>
    public Vector2 CellOffset(int row, int column)
    {
        if ((uint)column >= definitionsU.Length || (uint)row >= definitionsV.Length)
            return Vector2.Zero;

        return new Vector2(StartOf(definitionsU, column), StartOf(definitionsV, row)) / UIManager.DefinitionScalar;
    }

    public void InvalidateGrid(bool arrange)
    {
        CellsStructureDirty = true;
        InvalidateMeasure();
        if (arrange)
            InvalidateArrange();
    }

    public override void RefreshParentChildRelationships()
    {
        base.RefreshParentChildRelationships();
        CellsStructureDirty = true;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
    }

    protected override void OnDestroyed()
    {
        cellChildren = [];
        base.OnDestroyed();
    }

    protected override void OnChildListChanged()
    {
        // On a hidden screen the next measure may be far off, and rows that are gone would stay in memory until then.
        if (!MeasureInProgress)
            cellChildren = [];

        InvalidateGrid(arrange: false);
    }

    bool Has(Flags flag) => (flags & flag) != 0;

    void Write(Flags flag, bool value) => flags = value ? flags | flag : flags & ~flag;

    static float StartOf(UIGridLayout[] definitions, int index) => index == 0 ? 0 : definitions[index].FinalOffset;

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIGrid))
            return;

        Subscribe<UIGrid>(
            [nameof(RowDefinitions), nameof(ColumnDefinitions)], grid => grid.InvalidateGrid(arrange: true));
        Subscribe<UIGrid>(
            [nameof(VerticalAlignment), nameof(HorizontalAlignment)],
            InvalidateFlags.Measure | InvalidateFlags.RenderRecursive);
        Subscribe<UIGrid>(
            [
                nameof(Width), nameof(Height), nameof(MinWidth), nameof(MinHeight), nameof(MaxWidth), nameof(MaxHeight),
                nameof(MarginMode), nameof(Margin), nameof(MarginFloat),
                nameof(Row), nameof(Column), nameof(RowSpan), nameof(ColumnSpan),
            ],
            grid => grid.InvalidateGrid(arrange: false));
    }
}
