using DockType = Dravon.UIDockPanel.DockType;

namespace Dravon;

/// <summary>A strip of tab headers. Too many for one row are spread over rows that each fill the strip.</summary>
public class UITabPanel : UIPanel
{
    readonly List<UIElement> headers = [];
    readonly List<float> widths = [];

    // For each row, the index after its last header: as it is being tried, and the best so far.
    readonly List<int> rowEnds = [];
    readonly List<int> solution = [];

    int numRows;
    float rowHeight;

    /// <summary>The side of the content on which the strip stands.</summary>
    public DockType TabAlignment { get; set => Set(ref field, value); } = DockType.Top;

    int NumHeaders => headers.Count;

    bool IsHorizontal => TabAlignment is DockType.Top or DockType.Bottom;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (FirstRegistration(PropertyChangedSubscriberFlags.UITabPanel))
            Subscribe<UITabPanel>(nameof(TabAlignment), InvalidateFlags.Measure);
    }

    protected override Size MeasureOverride(Size constraint)
    {
        headers.Clear();
        rowHeight = 0;
        var column = Size.Zero;
        foreach (var child in Children)
        {
            if (child == null || child.Visibility == VisibilityType.Collapsed)
                continue;

            headers.Add(child);
            child.Measure(constraint);
            var size = GetDesiredSizeWithoutMargin(child);
            rowHeight = MathF.Max(rowHeight, size.Height);
            column = new(MathF.Max(column.Width, size.Width), column.Height + size.Height);
        }

        if (!IsHorizontal)
            return column;

        GetHeadersSize();
        Flow(constraint.Width, mostRows: int.MaxValue);
        numRows = rowEnds.Count;
        var widest = 0f;
        for (var row = 0; row < numRows; row++)
            widest = MathF.Max(widest, RowWidth(rowEnds, row));

        return new(MathF.Min(widest, constraint.Width), rowHeight * numRows);
    }

    protected override Size ArrangeOverride(Size arrangeSize)
    {
        if (IsHorizontal)
            ArrangeHorizontal(arrangeSize);
        else
            ArrangeVertical(arrangeSize);

        return arrangeSize;
    }

    void ArrangeVertical(Size size)
    {
        var y = 0f;
        foreach (var header in headers)
        {
            var height = GetDesiredSizeWithoutMargin(header).Height;
            header.Alive?.Arrange(new(0, y, size.Width, height));
            y += height;
        }
    }

    void ArrangeHorizontal(Size size)
    {
        GetHeadersSize();
        CalculateHeaderDistribution(size.Width);
        var rows = solution.Count;
        for (int row = 0, index = 0; row < rows; row++)
        {
            // The active row touches the content: it is the lowest of a strip above it.
            var place = TabAlignment == DockType.Top ? (row - GetActiveRow() + rows - 1) % rows : row;
            var gap = rows > 1 ? RowGap(solution, row, size.Width) : 0;
            for (var x = 0f; index < solution[row]; index++)
            {
                var closesRow = rows > 1 && index == solution[row] - 1;
                var width = MathF.Max(0, closesRow ? size.Width - x : widths[index] + gap);
                headers[index].Alive?.Arrange(new(x, place * rowHeight, width, rowHeight));
                x += width;
            }
        }
    }

    /// <summary>The panel knows of no selection: the first header counts as the active one.</summary>
    static int GetActiveRow() => 0;

    /// <summary>
    /// Hands headers down to the emptiest row for as long as they fit, and keeps the evenest outcome.
    /// </summary>
    void CalculateHeaderDistribution(float limit)
    {
        Flow(limit, mostRows: numRows);
        var bestGap = float.PositiveInfinity;
        while (true)
        {
            var (worst, worstGap) = (0, 0f);
            for (var row = 0; row < rowEnds.Count; row++)
            {
                var gap = RowGap(rowEnds, row, limit);
                if (gap > worstGap)
                    (worst, worstGap) = (row, gap);
            }

            if (worstGap < bestGap || rowEnds.Count == 1)
            {
                bestGap = worstGap;
                solution.Clear();
                solution.AddRange(rowEnds);
            }

            if (worst == 0 || rowEnds[worst - 1] == RowStart(rowEnds, worst - 1))
                return;

            rowEnds[worst - 1]--;
            if (RowWidth(rowEnds, worst) > limit)
                return;
        }
    }

    /// <summary>Fills each row as far as it goes. The last that is allowed takes all the rest.</summary>
    void Flow(float limit, int mostRows)
    {
        rowEnds.Clear();
        var width = 0f;
        for (var i = 0; i < NumHeaders; i++)
        {
            if (width > 0 && width + widths[i] > limit && rowEnds.Count + 1 < mostRows)
            {
                rowEnds.Add(i);
                width = 0;
            }

            width += widths[i];
        }

        rowEnds.Add(NumHeaders);
    }

    void GetHeadersSize()
    {
        widths.Clear();
        foreach (var header in headers)
            widths.Add(GetDesiredSizeWithoutMargin(header).Width);
    }

    float RowWidth(List<int> ends, int row)
    {
        var width = 0f;
        for (var i = RowStart(ends, row); i < ends[row]; i++)
            width += widths[i];

        return width;
    }

    /// <summary>How much each header of the row must grow for the row to be full.</summary>
    float RowGap(List<int> ends, int row, float limit) =>
        (limit - RowWidth(ends, row)) / Math.Max(1, ends[row] - RowStart(ends, row));

    static int RowStart(List<int> ends, int row) => row == 0 ? 0 : ends[row - 1];

    static Size GetDesiredSizeWithoutMargin(UIElement element) =>
        element.DesiredSize.Less(UIUtility.AdjustForDefinition(RectOffsetToSize(element.Margin)));
}
