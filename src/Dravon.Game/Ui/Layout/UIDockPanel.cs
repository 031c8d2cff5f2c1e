namespace Dravon;

/// <summary>A panel whose children each take a strip from one edge of the room that is still free.</summary>
public class UIDockPanel : UIPanel
{
    public enum DockType { Left, Top, Right, Bottom }

    /// <summary>The last child gets all that is left, whatever its side.</summary>
    public bool LastChildFill { get; set => Set(ref field, value); } = true;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (FirstRegistration(PropertyChangedSubscriberFlags.UIDockPanel))
            Subscribe<UIDockPanel>(nameof(LastChildFill), InvalidateFlags.Arrange);
    }

    protected override Size MeasureOverride(Size constraint)
    {
        Size used = default, needed = default;
        foreach (var child in Children)
        {
            if (child == null)
                continue;

            child.Measure(constraint.Less(used));
            var size = child.DesiredSize;
            if (child.Dock is DockType.Left or DockType.Right)
            {
                needed.Height = MathF.Max(needed.Height, used.Height + size.Height);
                used.Width += size.Width;
            }
            else if (child.Dock is DockType.Top or DockType.Bottom)
            {
                needed.Width = MathF.Max(needed.Width, used.Width + size.Width);
                used.Height += size.Height;
            }
        }

        return new(MathF.Max(needed.Width, used.Width), MathF.Max(needed.Height, used.Height));
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var children = Children;
        float left = 0, top = 0, right = 0, bottom = 0;
        for (var i = 0; i < children.Length; i++)
        {
            var child = children[i];
            if (child == null)
                continue;

            var size = child.DesiredSize;
            var free = finalSize.Less(new(left + right, top + bottom));
            var slot = new Rect(left, top, free.Width, free.Height);
            switch (LastChildFill && i == children.Length - 1 ? null : (DockType?)child.Dock)
            {
                case DockType.Left:
                    slot.Width = size.Width;
                    left += size.Width;
                    break;
                case DockType.Top:
                    slot.Height = size.Height;
                    top += size.Height;
                    break;
                case DockType.Right:
                    right += size.Width;
                    slot.X = MathF.Max(0, finalSize.Width - right);
                    slot.Width = size.Width;
                    break;
                case DockType.Bottom:
                    bottom += size.Height;
                    slot.Y = MathF.Max(0, finalSize.Height - bottom);
                    slot.Height = size.Height;
                    break;
            }

            child.Arrange(slot);
        }

        return finalSize;
    }
}
