namespace Dravon;

/// <summary>A panel that puts each child at its own offsets from two sides, and wants no room for them.</summary>
public class UICanvas : UIPanel
{
    protected override Size MeasureOverride(Size constraint)
    {
        foreach (var child in Children)
            child.Alive?.Measure(Size.Unbounded);

        return Size.Zero;
    }

    protected override Size ArrangeOverride(Size arrangeSize)
    {
        foreach (var child in Children)
        {
            if (child == null)
                continue;

            // From the left and the top, offsets come in scaled units already.
            var size = child.DesiredSize;
            var x = child.HorizontalOffset == HorizontalOffsetType.Left
                ? child.OffsetX
                : arrangeSize.Width - size.Width - UIUtility.AdjustForDefinition(child.OffsetX);
            var y = child.VerticalOffset == VerticalOffsetType.Top
                ? child.OffsetY
                : arrangeSize.Height - size.Height - UIUtility.AdjustForDefinition(child.OffsetY);
            child.Arrange(new(x, y, size.Width, size.Height));
        }

        return arrangeSize;
    }
}
