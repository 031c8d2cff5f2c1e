namespace Dravon;

/// <summary>The top of one screen, dialog or strip. It lays its tree out, and routes touches to its controls.</summary>
[StepOrder(900)]
public partial class UIRoot : UIDecorator
{
    public enum DisplayModeType { Orthographic, Perspective }

    /// <summary>The layer of a tree whose content names none.</summary>
    public const int DefaultLayer = (int)Layers.User_QORUI;

    static readonly List<UIRoot> ActiveRoots = [];
    static bool drawOrderStale;

    /// <summary>Negative: that of the root's object.</summary>
    int layer = -1;

    bool updateAgain;

    static UIRoot() => GameLoop.OnReset(() =>
    {
        ActiveRoots.Clear();
        RaycastHits.Clear();
        inputRoot = null;
    });

    /// <summary>The enabled roots that are not passthrough, in the order in which they were enabled.</summary>
    public static IReadOnlyList<UIRoot> ActiveUIRoots => ActiveRoots;

    /// <summary>The one that takes the touches. Without a list: each step asks.</summary>
    public static UIRoot? FrontDialog
    {
        get
        {
            UIRoot? front = null;
            foreach (var root in ActiveRoots)
            {
                if (root.Modal && (front == null || root.ZIndex > front.ZIndex))
                    front = root;
            }

            return front;
        }
    }

    /// <summary>The scene layer of the tree's objects.</summary>
    public int Layer
    {
        get => layer >= 0 ? layer : Host.Layer != 0 ? Host.Layer : DefaultLayer;
        set
        {
            var before = Layer;
            if (Set(ref layer, value))
                MoveLayer(Transform, before, PreviousLayer = value);
        }
    }

    public int PreviousLayer { get; private set; } = -1;

    /// <summary>The name of the <see cref="UISkin"/> that the tree's elements ask for styles.</summary>
    public string Skin { get; set => Set(ref field, value); } = "";

    /// <summary>Lies above all roots that were there before it, and keeps touches from them.</summary>
    public bool Modal { get; set => Set(ref field, value); }

    /// <summary>Lies above them as a modal root does, but takes only the touches on its own controls.</summary>
    public bool Floats { get; set => Set(ref field, value); }

    /// <summary>
    /// Makes it an ordinary element of the tree around it. Only such a root may stand inside another.
    /// </summary>
    public bool Passthrough { get; set => Set(ref field, value); }

    public float MinimumSize { get; set => Set(ref field, value); } = 640;

    /// <summary>Lays the tree out inside the call that enables the root.</summary>
    public bool UpdateOnEnable { get; set => Set(ref field, value); }

    /// <summary>Modal roots do not rise above this one.</summary>
    public bool ExcludeFromModalDepth { get; set; }

    public bool AttachToViewInVR { get; set; }

    /// <summary>The tree stands in the world: the root's object stays where it is put.</summary>
    public bool Is3DUI { get; set => Set(ref field, value); }

    /// <summary>What the z-indices of a 3D tree are multiplied by.</summary>
    public float ZIndexScale { get; set => Set(ref field, value); } = 1;

    /// <summary>While set, elements that are switched off keep their queued work.</summary>
    public bool Deactivated { get; private set; }

    [Runtime]
    public bool RequiresUpdate { get; set; } = true;

    internal LinkedList<UIElement> MeasureQueue { get; } = new();

    internal LinkedList<UIElement> ArrangeQueue { get; } = new();

    public static bool IsModalActive() => ActiveRoots.Exists(static root => root.Modal);

    public static bool IsAnyFloating() => ActiveRoots.Exists(static root => root.Floats);

    public static List<UIRoot> GetActiveModalRoots() => ActiveRoots.FindAll(static root => root.Modal);

    /// <returns>The mask of the layers of all active roots.</returns>
    public static int CalculateRootLayers()
    {
        var mask = 0;
        foreach (var root in ActiveRoots)
            mask |= 1 << root.Layer;

        return mask;
    }

    /// <summary>Finds the greatest sum of z-indices on any path of elements that begins at that object.</summary>
    public static void CalculateZRange(Transform transform, int current, ref int max)
    {
        var element = transform.Get<UIElement>();
        if (element == null)
            return;

        current += element.ZIndex;
        max = Math.Max(max, current);
        for (var i = 0; i < transform.ChildCount; i++)
            CalculateZRange(transform.Child(i), current, ref max);
    }

    public void Activate(bool setActiveState)
    {
        if (!Deactivated)
            return;

        Deactivated = false;
        if (setActiveState)
            Host.Active = true;
    }

    public void Deactivate(bool setActiveState)
    {
        if (Deactivated)
            return;

        Deactivated = true;
        if (setActiveState)
            Host.Active = false;
    }

    /// <summary>Two above all else, which leaves room for the plane that blocks touches and for a fader.</summary>
    public void CalculateModalZIndex()
    {
        var (rises, max) = (Modal || Floats, 0);
        foreach (var other in ActiveRoots)
        {
            if (rises && other != this && !other.ExcludeFromModalDepth)
                CalculateZRange(other.Transform, 0, ref max);
        }

        ZIndex = rises ? max + 2 : 0;
        InvalidateRender();
    }

    /// <summary>Lays the tree out and renders it now, for code that needs the sizes at once.</summary>
    public override void ForceUpdate()
    {
        if (Passthrough || this == null)
            return;

        UpdateUI();
        RequiresUpdate = false;
    }

    /// <summary>
    /// What is invalidated during an update asks for no other. This does, before the picture is drawn.
    /// </summary>
    public void UpdateAgainBeforeDrawing() => updateAgain = true;

    public void UpdateUI()
    {
        if (Passthrough)
            return;

        UpdateLayout();
        UIClipper.ResetClippingInfo();
        NumberAllForDrawing();
        Render();
        if (Modal)
            BlockTouches();
    }

    public override string ToString() => $"{Name} : {Transform.Root.Name} {Host.Id}";

    internal void UpdateLayout()
    {
        UIManager.Create();
        var size = SetUpView();
        Measure(size);
        Arrange(new(0, 0, size.Width, size.Height));

        // Arranging may ask for measuring, as pages do that learn the size of their viewport.
        DrainQueues();
        DrainQueues();
    }

    /// <summary>Elements have come, or changed places.</summary>
    internal static void InvalidateDrawOrder() => drawOrderStale = true;

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
        UIManager.Create();
        if (float.IsNaN(Width))
            Width = ProjectGlobals.UiReferenceWidth;

        if (float.IsNaN(Height))
            Height = ProjectGlobals.UiReferenceHeight;

        PreviousLayer = layer = Layer;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (Passthrough)
            return;

        ScaleUI();
        ActiveRoots.AddUnique(this);
        CalculateModalZIndex();
        Press.Renew(this);
        processInput = false;
        RequiresUpdate = true;
        if (UpdateOnEnable)
            UpdateUI();
    }

    protected override void OnStep()
    {
        if (RequiresUpdate)
            ForceUpdate();
    }

    protected override void OnLateStep()
    {
        // Routines, tweens and state modifiers have run since the step. Their changes belong in this picture.
        if (RequiresUpdate || updateAgain)
        {
            updateAgain = false;
            ForceUpdate();
        }

        if (ViewportClipAdjust)
            KeepViewportOnScreen();
    }

    protected override void OnDisabled()
    {
        ActiveRoots.Remove(this);
        DropTouch();
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        ResetAllEvents();
        base.OnDestroyed();
    }

    /// <summary>An element leaves its queue when it is measured or arranged, whoever does it.</summary>
    void DrainQueues()
    {
        while (MeasureQueue.First is { } node)
        {
            var element = node.Value;
            element.LeaveMeasureQueue();
            element.Alive?.Measure(element.PreviousConstraint);
        }

        while (ArrangeQueue.First is { } node)
        {
            var element = node.Value;
            element.LeaveArrangeQueue();
            element.Alive?.Arrange(element.NeverArranged
                ? new(Vector2.Zero, element.DesiredSize.ToVector())
                : element.PreviousArrangeRect);
        }
    }

    void BlockTouches()
    {
        var plane = Host.GetOrAdd<UICollisionPlane>();
        plane.Cover(this);
        plane.Extents *= 2;
        plane.Center += Vector3.UnitZ;
        plane.Enabled = Visibility == VisibilityType.Visible;
    }

    void OnModalChanged()
    {
        CalculateModalZIndex();
        if (!Modal)
            Destroy(Get<UICollisionPlane>());
    }

    /// <summary>Within a tree, later elements lie on top of earlier ones. So do later roots.</summary>
    static void NumberAllForDrawing()
    {
        if (!drawOrderStale)
            return;

        drawOrderStale = false;
        var next = 1;
        foreach (var root in ActiveRoots)
            next = root.NumberForDrawing(next);
    }

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIRoot))
            return;

        const InvalidateFlags Everything =
            InvalidateFlags.Measure | InvalidateFlags.Arrange | InvalidateFlags.Render | InvalidateFlags.Mesh;
        Subscribe<UIRoot>(
            [nameof(Skin), nameof(ZIndexScale), nameof(Is3DUI)], root => root.InvalidateRecursive(Everything));
        Subscribe<UIRoot>(nameof(DisplayMode), root => root.ScaleUI());
        Subscribe<UIRoot>(nameof(WorldWidth), root => root.OnWorldWidthChanged());
        Subscribe<UIRoot>(nameof(WorldHeight), root => root.OnWorldHeightChanged());
        Subscribe<UIRoot>([nameof(DisplayMode), nameof(CameraUI)], InvalidateFlags.Render);
        Subscribe<UIRoot>(nameof(Modal), root => root.OnModalChanged());
        Subscribe<UIRoot>(nameof(Floats), root => root.CalculateModalZIndex());
        Subscribe<UIRoot>(nameof(Passthrough), root => root.Modal = false);
    }
}
