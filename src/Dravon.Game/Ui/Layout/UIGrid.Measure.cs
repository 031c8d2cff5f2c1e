namespace Dravon;

// Stars can only be shared out once the other tracks are known, so the cells are measured in four groups:
//
//                      column: Pixel   Auto   Star
//   row: Pixel or Auto           1      1      3
//        Star                    4      2      4
public partial class UIGrid
{
    /// <summary>Where a child stands, and the kinds of all the tracks it spans.</summary>
    struct CellCache
    {
        public int ColumnIndex, RowIndex, ColumnSpan, RowSpan;
        public LayoutTimeSizeType SizeTypeU, SizeTypeV;

        /// <summary>The next child of the same group.</summary>
        public int Next;

        public readonly bool IsStarU => (SizeTypeU & LayoutTimeSizeType.Star) != 0;

        public readonly bool IsAutoU => (SizeTypeU & LayoutTimeSizeType.Auto) != 0;

        public readonly bool IsStarV => (SizeTypeV & LayoutTimeSizeType.Star) != 0;

        public readonly bool IsAutoV => (SizeTypeV & LayoutTimeSizeType.Auto) != 0;
    }

    readonly record struct SpanKey(int Start, int Count, bool U);

    const int EndOfGroup = int.MaxValue;

    CellCache[] cellCachesCollection = [];
    int cellGroup1, cellGroup2, cellGroup3, cellGroup4;

    /// <summary>The children that the cells belong to, should the list change in the middle of a pass.</summary>
    UIElement[] cellChildren = [];

    /// <summary>The largest need of each span of several tracks, within the group being measured.</summary>
    List<(SpanKey Key, float Size)>? spans;

    protected override Size MeasureOverride(Size constraint)
    {
        var sizeToContentU = float.IsPositiveInfinity(constraint.Width);
        var sizeToContentV = float.IsPositiveInfinity(constraint.Height);
        ValidateDefinitionsUStructure();
        ValidateDefinitionsLayout(definitionsU, treatStarAsAuto: sizeToContentU);
        ValidateDefinitionsVStructure();
        ValidateDefinitionsLayout(definitionsV, treatStarAsAuto: sizeToContentV);
        if (sizeToContentU != Has(Flags.SizeToContentU) || sizeToContentV != Has(Flags.SizeToContentV))
            CellsStructureDirty = true;

        Write(Flags.SizeToContentU, sizeToContentU);
        Write(Flags.SizeToContentV, sizeToContentV);
        ValidateCells();

        MeasureCellsGroup(cellGroup1);
        if (Has(Flags.HasGroup3CellsInAutoRows))
        {
            // Group 2's widths decide group 3's, whose heights decide group 2's. So group 2 is asked twice.
            MeasureCellsGroup(cellGroup2, forceInfinityV: true);
            ResolveStarColumns();
            MeasureCellsGroup(cellGroup3);
            ResolveStarRows();
            MeasureCellsGroup(cellGroup2, ignoreDesiredSizeU: true);
        }
        else
        {
            ResolveStarRows();
            MeasureCellsGroup(cellGroup2);
            ResolveStarColumns();
            MeasureCellsGroup(cellGroup3);
        }

        MeasureCellsGroup(cellGroup4);
        return new(CalculateDesiredSize(definitionsU), CalculateDesiredSize(definitionsV));

        void ResolveStarColumns()
        {
            if (Has(Flags.HasStarCellsU))
                ResolveStar(definitionsU, constraint.Width);
        }

        void ResolveStarRows()
        {
            if (Has(Flags.HasStarCellsV))
                ResolveStar(definitionsV, constraint.Height);
        }
    }

    void ValidateDefinitionsUStructure() => TakeOver(ColumnDefinitions, ref definitionsU);

    void ValidateDefinitionsVStructure() => TakeOver(RowDefinitions, ref definitionsV);

    void TakeOver<T>(List<T> authored, ref UIGridLayout[] working)
        where T : UIGridLayout, new()
    {
        if (authored.Count == 0)
            authored.Add(new T());

        if (working.Length != authored.Count)
        {
            working = new UIGridLayout[authored.Count];
            CellsStructureDirty = true;
        }

        for (var i = 0; i < working.Length; i++)
            working[i] = authored[i];
    }

    void ValidateDefinitionsLayout(UIGridLayout[] definitions, bool treatStarAsAuto)
    {
        foreach (var definition in definitions)
        {
            var length = definition.UserSize;
            var min = UIUtility.AdjustForDefinition(definition.UserMinSize);
            var size = length.IsAbsolute ? UIUtility.AdjustForDefinition(length.Value) : float.PositiveInfinity;
            var kind = length.IsAbsolute ? LayoutTimeSizeType.Pixel
                : length.IsStar && !treatStarAsAuto ? LayoutTimeSizeType.Star
                : LayoutTimeSizeType.Auto;
            if (kind != definition.SizeType)
                CellsStructureDirty = true;

            definition.OnBeforeLayout();
            definition.SizeType = kind;
            definition.MeasureSize = Limit(size, min, definition.MaxSize);
            definition.UpdateMinSize(length.IsAbsolute ? definition.MeasureSize : min);
        }
    }

    void ValidateCells()
    {
        if (!CellsStructureDirty)
            return;

        ValidateCellsCore();
        CellsStructureDirty = false;
    }

    void ValidateCellsCore()
    {
        cellChildren = Children;
        if (cellCachesCollection.Length != cellChildren.Length)
            cellCachesCollection = new CellCache[cellChildren.Length];

        cellGroup1 = cellGroup2 = cellGroup3 = cellGroup4 = EndOfGroup;
        Write(Flags.HasStarCellsU | Flags.HasStarCellsV | Flags.HasGroup3CellsInAutoRows, false);

        // Backwards, so that each group lists its children in their own order.
        for (var i = cellChildren.Length - 1; i >= 0; i--)
        {
            var child = cellChildren[i];
            if (child == null)
                continue;

            ref var cell = ref cellCachesCollection[i];
            cell.ColumnIndex = Math.Clamp(child.Column, 0, definitionsU.Length - 1);
            cell.RowIndex = Math.Clamp(child.Row, 0, definitionsV.Length - 1);
            cell.ColumnSpan = Math.Clamp(child.ColumnSpan, 1, definitionsU.Length - cell.ColumnIndex);
            cell.RowSpan = Math.Clamp(child.RowSpan, 1, definitionsV.Length - cell.RowIndex);
            cell.SizeTypeU = GetLengthTypeForRange(definitionsU, cell.ColumnIndex, cell.ColumnSpan);
            cell.SizeTypeV = GetLengthTypeForRange(definitionsV, cell.RowIndex, cell.RowSpan);

            ref var group = ref GroupOf(cell);
            cell.Next = group;
            group = i;

            if (cell.IsStarU)
                flags |= Flags.HasStarCellsU;

            if (cell.IsStarV)
                flags |= Flags.HasStarCellsV;
            else if (cell.IsStarU && cell.IsAutoV)
                flags |= Flags.HasGroup3CellsInAutoRows;
        }
    }

    ref int GroupOf(in CellCache cell)
    {
        if (cell.IsStarV)
            return ref cell.IsAutoU && !cell.IsStarU ? ref cellGroup2 : ref cellGroup4;

        return ref cell.IsStarU ? ref cellGroup3 : ref cellGroup1;
    }

    void MeasureCellsGroup(int head, bool ignoreDesiredSizeU = false, bool forceInfinityV = false)
    {
        for (var i = head; i != EndOfGroup; i = cellCachesCollection[i].Next)
        {
            var child = cellChildren[i];
            if (child == null)
                continue;

            ref readonly var cell = ref cellCachesCollection[i];
            MeasureCell(child, cell, forceInfinityV);
            if (!child.ContributeToMeasure)
                continue;

            if (!ignoreDesiredSizeU)
                RegisterSpan(new(cell.ColumnIndex, cell.ColumnSpan, U: true), child.DesiredSize.Width);

            if (!forceInfinityV)
                RegisterSpan(new(cell.RowIndex, cell.RowSpan, U: false), child.DesiredSize.Height);
        }

        if (spans == null)
            return;

        foreach (var (key, size) in spans)
            EnsureMinSizeInDefinitionRange(key.U ? definitionsU : definitionsV, key.Start, key.Count, size);

        spans.Clear();
    }

    void MeasureCell(UIElement child, in CellCache cell, bool forceInfinityV)
    {
        var width = cell.IsAutoU && !cell.IsStarU
            ? float.PositiveInfinity
            : GetMeasureSizeForRange(definitionsU, cell.ColumnIndex, cell.ColumnSpan);
        var height = forceInfinityV || (cell.IsAutoV && !cell.IsStarV)
            ? float.PositiveInfinity
            : GetMeasureSizeForRange(definitionsV, cell.RowIndex, cell.RowSpan);
        child.Measure(new(width, height));
    }

    /// <summary>One track grows at once. Several wait until the single ones of the group have had their say.</summary>
    void RegisterSpan(SpanKey key, float size)
    {
        if (key.Count == 1)
        {
            (key.U ? definitionsU : definitionsV)[key.Start].UpdateMinSize(size);
            return;
        }

        spans ??= [];
        for (var i = 0; i < spans.Count; i++)
        {
            if (spans[i].Key == key)
            {
                spans[i] = (key, MathF.Max(spans[i].Size, size));
                return;
            }
        }

        spans.Add((key, size));
    }

    static LayoutTimeSizeType GetLengthTypeForRange(UIGridLayout[] definitions, int start, int count)
    {
        var kinds = LayoutTimeSizeType.None;
        for (var i = start; i < start + count; i++)
            kinds |= definitions[i].SizeType;

        return kinds;
    }

    static float GetMeasureSizeForRange(UIGridLayout[] definitions, int start, int count)
    {
        var size = 0f;
        for (var i = start; i < start + count; i++)
        {
            var definition = definitions[i];
            size += definition.SizeType == LayoutTimeSizeType.Auto ? definition.MinSize : definition.MeasureSize;
        }

        return size;
    }

    static float CalculateDesiredSize(UIGridLayout[] definitions)
    {
        var size = 0f;
        foreach (var definition in definitions)
            size += definition.MinSize;

        return size;
    }
}
