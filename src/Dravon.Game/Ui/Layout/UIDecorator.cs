namespace Dravon;

/// <summary>An element around one child, which it may clip. Those that draw a frame derive from it.</summary>
public class UIDecorator : UIWrapper
{
    /// <summary>A plain decorator uses border and padding for its clip area only, not for the layout.</summary>
    public Thickness Border { get; set => Set(ref field, value); } = new();

    public Thickness Padding { get; set => Set(ref field, value); } = new();

    /// <summary>Whether the clip area ends at border and padding instead of the edge of the box.</summary>
    public bool ClipToInside { get; set => Set(ref field, value); } = true;

    private protected override bool KeepsInactiveChild => false;

    public void OnClipContents() => Invalidate(InvalidateFlags.RenderRecursive);

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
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

    private protected override void DestroyReplaced(UIElement child) => Destroy(child.Host);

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
