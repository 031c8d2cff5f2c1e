namespace Dravon;

/// <summary>An element around one child, which it may clip. Those that draw a frame derive from it.</summary>
public class UIDecorator : UIElement
{
    readonly UIElement?[] slot = new UIElement?[1];

    /// <summary>A plain decorator uses border and padding for its clip area only, not for the layout.</summary>
    public Thickness Border { get; set => Set(ref field, value); } = new();

    public Thickness Padding { get; set => Set(ref field, value); } = new();

    /// <summary>Whether the clip area ends at border and padding instead of the edge of the box.</summary>
    public bool ClipToInside { get; set => Set(ref field, value); } = true;

    /// <summary>Setting it moves no object: see <see cref="AddChild"/>.</summary>
    [Runtime]
    public UIElement? Child { get => slot[0]; set => slot[0] = value; }

    public override UIElement?[] Children => slot;

    /// <summary>Replaces the child, whose object is destroyed.</summary>
    public override void AddChild(UIElement? childToAdd)
    {
        if (childToAdd == null)
            return;

        if (Child != null && Child != childToAdd)
            Destroy(Child.Host);

        Adopt(childToAdd);
        Child = childToAdd;
        base.AddChild(childToAdd);
    }

    public override void RemoveChild(UIElement? childToRemove)
    {
        if (childToRemove != null)
            ForgetChild(childToRemove);

        base.RemoveChild(childToRemove);
    }

    public override void RefreshParentChildRelationships()
    {
        base.RefreshParentChildRelationships();
        Child = FindOnlyChild(Child, activeOnly: true);
    }

    public void OnClipContents() => Invalidate(InvalidateFlags.RenderRecursive);

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
    }

    protected override Size MeasureOverride(Size constraint)
    {
        if (Child == null)
            return Size.Zero;

        Child.Measure(constraint);
        return Child.DesiredSize;
    }

    protected override Size ArrangeOverride(Size arrangeSize)
    {
        Child.Alive?.Arrange(new(0, 0, arrangeSize.Width, arrangeSize.Height));
        return arrangeSize;
    }

    protected override void RenderOverride()
    {
        if (Child == null)
            return;

        if (ClipContents)
        {
            var scalar = ClipToInside ? UIManager.DefinitionScalar : 0;
            ClipBorder.Set(
                (int)((Border.Left + Padding.Left) * scalar),
                (int)((Border.Right + Padding.Right) * scalar),
                (int)((Border.Top + Padding.Top) * scalar),
                (int)((Border.Bottom + Padding.Bottom) * scalar));
        }

        RenderChildren();
    }

    private protected override void ForgetChild(UIElement child)
    {
        if (ReferenceEquals(child, Child))
            Child = null;

        base.ForgetChild(child);
    }

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIDecorator))
            return;

        Subscribe<UIDecorator>(
            [nameof(Border), nameof(Padding)],
            InvalidateFlags.Measure | InvalidateFlags.RenderRecursive | InvalidateFlags.Mesh);
        Subscribe<UIDecorator>(
            [nameof(ClipContents), nameof(ClipMethod), nameof(ClipToInside)], decorator => decorator.OnClipContents());
    }
}
