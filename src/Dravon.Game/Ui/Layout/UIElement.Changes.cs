using System.Runtime.CompilerServices;
using Flags = Dravon.UIElement.InvalidateFlags;

namespace Dravon;

// A setter tells its name; each class has a table that turns names into what must be done again.
public partial class UIElement
{
    [Flags]
    public enum PropertyChangedSubscriberFlags
    {
        UIElement = 1,
        UIBorder = 2,
        UIControl = 4,
        UIDecorator = 8,
        UIDockPanel = 16,
        UIGrid = 32,
        UIImage = 64,
        UIPanel = 128,
        UIRoot = 256,
        UIScrollViewer = 512,
        UIStackPanel = 2048,
        UISystemText = 4096,
        UITabPanel = 8192,
        UITextBlock = 16384,
        UIUniformGrid = 32768,
        UIViewport3D = 65536,
        UIWrapPanel = 131072,
        UIProceduralBorder = 262144,
        UIColumns = 524288,
    }

    /// <summary>The handlers of all element classes, by the name of the property they react to.</summary>
    public sealed class PropertyChangedEventSet
    {
        readonly Dictionary<string, Action<object>?> events = [];

        public int EventCount => events.Count;

        public void Add(string eventKey, Action<object> handler) =>
            events[eventKey] = events.GetValueOrDefault(eventKey) + handler;

        public void Remove(string eventKey, Action<object> handler)
        {
            if (events.TryGetValue(eventKey, out var handlers))
                events[eventKey] = handlers - handler;
        }

        public void CallFunc(string eventKey, object sender)
        {
            if (events.TryGetValue(eventKey, out var handlers))
                handlers?.Invoke(sender);
        }
    }

    /// <summary>Vectors nearer to each other than the root of this are the same.</summary>
    const float SameVector = 1e-10f;

    static PropertyChangedSubscriberFlags propertyChangedSubscriberFlags;

    public static PropertyChangedEventSet PropertyChanged { get; } = new();

    public static bool PropertyChangedIsValid => PropertyChanged.EventCount > 0;

    public void NotifyPropertyChanged(string propertyName) => PropertyChanged.CallFunc(propertyName, this);

    public void OnCastShadowsChanged(bool cast) => Get<Renderer>().Alive?.CastShadows = cast;

    public void OnReceiveShadowsChanged(bool receive) => Get<Renderer>().Alive?.ReceiveShadows = receive;

    /// <summary>Stores a value and tells of it, unless it is the one that is there.</summary>
    /// <returns>Whether it was another one.</returns>
    protected bool Set<T>(ref T storage, T value, [CallerMemberName] string property = "") =>
        !EqualityComparer<T>.Default.Equals(storage, value) && Store(ref storage, value, property);

    protected bool Set(ref float storage, float value, [CallerMemberName] string property = "") =>
        storage != value && Store(ref storage, value, property);

    protected bool Set(ref Vector2 storage, Vector2 value, [CallerMemberName] string property = "") =>
        Vector2.DistanceSquared(storage, value) >= SameVector && Store(ref storage, value, property);

    protected bool Set(ref Vector3 storage, Vector3 value, [CallerMemberName] string property = "") =>
        Vector3.DistanceSquared(storage, value) >= SameVector && Store(ref storage, value, property);

    protected bool Set(ref Colour storage, Colour value, [CallerMemberName] string property = "") =>
        Vector4.DistanceSquared(storage, value) >= SameVector && Store(ref storage, value, property);

    protected bool Set(ref Thickness storage, Thickness value, [CallerMemberName] string property = "") =>
        !storage.SameAs(value) && Store(ref storage, value, property);

    /// <returns>True once in the life of the process for each class.</returns>
    protected static bool FirstRegistration(PropertyChangedSubscriberFlags elementClass)
    {
        var first = (propertyChangedSubscriberFlags & elementClass) == 0;
        propertyChangedSubscriberFlags |= elementClass;
        return first;
    }

    protected static void Subscribe<T>(string property, Action<T> reaction)
        where T : UIElement => new PropertyChangedSubscriber<T>(property).Do(reaction);

    protected static void Subscribe<T>(string property, Flags flags)
        where T : UIElement => Subscribe<T>(property, element => element.Invalidate(flags));

    protected static void Subscribe<T>(ReadOnlySpan<string> properties, Action<T> reaction)
        where T : UIElement
    {
        foreach (var property in properties)
            Subscribe(property, reaction);
    }

    protected static void Subscribe<T>(ReadOnlySpan<string> properties, Flags flags)
        where T : UIElement => Subscribe<T>(properties, element => element.Invalidate(flags));

    bool Store<T>(ref T storage, T value, string property)
    {
        storage = value;
        NotifyPropertyChanged(property);
        return true;
    }

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIElement))
            return;

        Subscribe<UIElement>(nameof(Visibility), element => element.OnVisibilityChanged());
        Subscribe<UIElement>(
            [nameof(HorizontalAlignment), nameof(VerticalAlignment)], Flags.Arrange | Flags.Render | Flags.Mesh);
        Subscribe<UIElement>(nameof(Dock), Flags.Mesh | Flags.ParentMeasure);
        Subscribe<UIElement>(nameof(ZIndex), element => element.OnZIndexChanged());
        Subscribe<UIElement>(
            [nameof(Width), nameof(Height), nameof(MinWidth), nameof(MinHeight), nameof(MaxWidth), nameof(MaxHeight)],
            Flags.Measure | Flags.Mesh);
        Subscribe<UIElement>([nameof(Bleed), nameof(BleedFrom)], Flags.Measure | Flags.ParentArrange);
        Subscribe<UIElement>(nameof(MarginMode), Flags.Measure | Flags.Arrange | Flags.Render | Flags.Mesh);
        Subscribe<UIElement>([nameof(Margin), nameof(MarginFloat)], Flags.Measure | Flags.Render | Flags.Mesh);
        Subscribe<UIElement>(
            [nameof(Row), nameof(Column), nameof(RowSpan), nameof(ColumnSpan)],
            element => element.OnGridPropertyChanged());
        Subscribe<UIElement>(nameof(ContributeToMeasure), Flags.Measure | Flags.Mesh | Flags.ParentMeasure);
        Subscribe<UIElement>([nameof(HorizontalOffset), nameof(VerticalOffset)], Flags.Mesh | Flags.ParentArrange);
        Subscribe<UIElement>([nameof(OffsetX), nameof(OffsetY), nameof(OffsetXY)], Flags.ParentArrange);
        Subscribe<UIElement>([nameof(Angle), nameof(Rotation)], element => element.OnAngleChanged());
        Subscribe<UIElement>(nameof(Pivot), Flags.RenderRecursive | Flags.Mesh);
        Subscribe<UIElement>(nameof(Scale), element => element.OnScaleChanged());
        Subscribe<UIElement>(
            nameof(Offset), element => element.InvalidateIfClipped(Flags.Render | Flags.ParentMeasure));
        Subscribe<UIElement>(nameof(Skew), Flags.Mesh);
    }

    void OnVisibilityChanged()
    {
        if (Visibility != VisibilityType.Visible)
            OnVisibilityChangedRecursive(false);
        else if (GetIsVisibleInHierarchy())
            OnVisibilityChangedRecursive(true);

        Parent.Alive?.OnChildDesiredSizeChanged(this);
        Invalidate(Flags.Render | Flags.ParentMeasure);
    }

    /// <summary>Switches the renderers and touch planes of the subtree, except below what is hidden itself.</summary>
    public void OnVisibilityChangedRecursive(bool state)
    {
        if (state)
        {
            if (Visibility != VisibilityType.Visible)
                return;

            InvalidateMesh();
            InvalidateRender();
        }

        foreach (var child in Children)
            child.Alive?.OnVisibilityChangedRecursive(state);

        if (HasMesh)
            Get<Renderer>().Alive?.Enabled = state;

        Get<UICollisionPlane>().Alive?.Enabled = state;
    }

    void OnGridPropertyChanged()
    {
        if (Parent.Alive is UIGrid grid)
            grid.InvalidateGrid(arrange: false);
    }

    void OnAngleChanged()
    {
        InvalidateIfClipped(Flags.RenderRecursive);
        OnRotationChanged();
    }

    void OnRotationChanged() =>
        Transform.LocalRotation = Quaternion.Euler(-Rotation.X, -Rotation.Y, -Rotation.Z - Angle);

    void OnScaleChanged()
    {
        // Clip areas are worked out in the root's space, where everything below has just moved.
        if (!ReferenceEquals(this, Root))
            InvalidateRenderRecursive();

        ApplyScale();
        OnZIndexChanged();
    }

    void ApplyScale() => Transform.LocalScale = new(Scale, MathF.Min(1, MathF.Max(Scale.X, Scale.Y)));

    public void OnZIndexChanged()
    {
        scaledZIndex = this is UIRoot && ZIndex != 0 ? ZIndex * Transform.WorldScale.Z : ZIndex;
        InvalidateRender();
    }

    /// <summary>Gives the element the depth it has in a tree that is shown in 3D.</summary>
    public void Scale3DUIZindex()
    {
        if (Root != null)
            scaledZIndex = ZIndex * Root.ZIndexScale * UIManager.DefinitionScalar;
    }
}
