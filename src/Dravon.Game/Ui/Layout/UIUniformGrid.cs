namespace Dravon;

/// <summary>A panel of equal cells, each as large as the largest child, filled row by row.</summary>
public class UIUniformGrid : UIPanel
{
    int rows;
    int columns;

    /// <summary>0 is replaced at the next measure by what the children need, and then stays at that.</summary>
    public int Rows { get => rows; set => Set(ref rows, value); }

    /// <inheritdoc cref="Rows"/>
    public int Columns { get => columns; set => Set(ref columns, value); }

    /// <summary>Empty cells before the first child.</summary>
    public int FirstColumn { get; set => Set(ref field, value); }

    public void UpdateComputedValues()
    {
        if (FirstColumn >= columns)
            FirstColumn = 0;

        if (rows > 0 && columns > 0)
            return;

        var count = 0;
        foreach (var child in Children)
        {
            if (child != null && child.Visibility != VisibilityType.Collapsed)
                count++;
        }

        count = Math.Max(count, 1);
        if (rows > 0)
            columns = (count + rows - 1) / rows;
        else if (columns > 0)
            rows = (count + FirstColumn + columns - 1) / columns;
        else
            rows = columns = (int)Math.Ceiling(Math.Sqrt(count));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (FirstRegistration(PropertyChangedSubscriberFlags.UIUniformGrid))
            Subscribe<UIUniformGrid>([nameof(Rows), nameof(Columns), nameof(FirstColumn)], InvalidateFlags.Measure);
    }

    protected override Size MeasureOverride(Size constraint)
    {
        UpdateComputedValues();
        var cell = new Size(constraint.Width / columns, constraint.Height / rows);
        var largest = Vector2.Zero;
        foreach (var child in Children)
        {
            if (child == null)
                continue;

            child.Measure(cell);
            largest = Vector2.Max(largest, child.DesiredSize.ToVector());
        }

        return new(largest.X * columns, largest.Y * rows);
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        UpdateComputedValues();
        var cell = new Size(finalSize.Width / columns, finalSize.Height / rows);
        var index = FirstColumn;
        foreach (var child in Children)
        {
            if (child == null)
                continue;

            var (row, column) = Math.DivRem(index, columns);
            child.Arrange(new(column * cell.Width, row * cell.Height, cell.Width, cell.Height));
            if (child.Visibility != VisibilityType.Collapsed)
                index++;
        }

        return finalSize;
    }
}
