namespace Dravon;

/// <summary>Keeps a UI element floating over its object in the world: a building's name, a bubble to collect.</summary>
/// <remarks>
/// It steps after the cameras have moved and before the UI roots, so the label never trails its object.
/// </remarks>
[StepOrder(800)]
public sealed class UICanvasDrawer : Script
{
    const float FadeSeconds = 0.33f;

    UIElement? prefab;
    UIElement? drawableElement;
    UICanvas? canvas;
    Camera? gameCamera;
    bool validDestroyDelayed;
    bool retired;

    /// <summary>Setting it makes a new element at once; one made before stays where it is.</summary>
    public UIElement? Prefab
    {
        get => prefab;
        set
        {
            prefab = value;
            Create();
        }
    }

    /// <summary>From the object to the point that the element marks, in the world.</summary>
    public Vector3 Offset { get; set; }

    /// <summary>How far to the right of that point, and below it, the element stands, in the canvas's units.</summary>
    public Vector2 Sidestep { get; set; }

    /// <summary>An element that would come nearer than this to the canvas's top stands below the object instead.</summary>
    public float SpaceAbove { get; set; } = float.NegativeInfinity;

    /// <summary>Made on demand. An element that removes itself after a while is neither handed out nor moved.</summary>
    public UIElement? DrawableElement
    {
        get
        {
            if (drawableElement != null)
                return validDestroyDelayed ? null : drawableElement;

            if (!retired)
                Create();
            return drawableElement.Alive;
        }
    }

    protected override void OnEnabled() => retired = false;

    protected override void OnStep()
    {
        CalculateCanvasOffset();
        if (gameCamera.Alive is not { Enabled: true, Host.ActiveInHierarchy: true })
            gameCamera = FindGameCamera(); // a dialog that fills the screen switches it off
    }

    protected override void OnDisabled() => Destroy();

    protected override void OnDestroyed() => Destroy();

    /// <summary>Whether something that it shows lies on that pixel.</summary>
    public bool ShowsAt(Vector2 screenPoint)
    {
        if (drawableElement.Alive is not { } label || !label.GetIsVisibleInHierarchy()
            || label.Root.Alive?.ActiveCamera.Alive is not { } eye)
            return false;

        var place = eye.ScreenRay(screenPoint).Origin;
        return UIUtility.GetVisibleUIAtUIPoint(label, new(place.X, -place.Y)) != null;
    }

    /// <summary>Makes the element in the first canvas below the topmost ancestor of this object.</summary>
    public void Create()
    {
        retired = false;
        if (prefab == null)
            return;

        var top = Transform;
        while (top.Parent != null)
            top = top.Parent;
        canvas = top.Host.Below<UICanvas>().Alive ?? canvas;
        gameCamera = FindGameCamera();
        if (canvas == null)
            return;

        var copy = prefab.Host.Copy();
        copy.Name = prefab.Name;
        drawableElement = copy.Get<UIElement>()!;
        canvas.AddChild(drawableElement);
        validDestroyDelayed = copy.Get<DestroyDelayed>() != null;

        drawableElement.Measure(canvas.RenderSize);
        drawableElement.Arrange(new(canvas.RenderOffset, canvas.RenderSize.ToVector()));
        CalculateCanvasOffset();
    }

    /// <summary>The first camera that draws the world's layer.</summary>
    public static Camera? FindGameCamera()
    {
        var world = 1 << LayerTable.Number("Default");
        for (var i = 0; i < Camera.All.Count; i++)
        {
            if ((Camera.All[i].CullingMask & world) != 0)
                return Camera.All[i];
        }

        return null;
    }

    /// <summary>Puts the point that the element is aligned by onto the object.</summary>
    public void CalculateCanvasOffset()
    {
        var element = DrawableElement;
        var uiCamera = canvas.Alive?.Root.Alive?.CameraUI;
        if (element == null || uiCamera == null || gameCamera == null)
            return;

        var seen = gameCamera.WorldToViewport(Transform.Position + Offset);
        var viewport = gameCamera.Viewport;
        var viewHeight = 2 * uiCamera.OrthographicSize;
        var top = viewHeight * (1 - seen.Y) + Sidestep.Y
            + Shift(Anchor(element.VerticalAlignment), element.RenderSize.Height, element.Scale.Y);
        var least = UIUtility.AdjustForDefinition(SpaceAbove);
        if (top < least)
        {
            var foot = gameCamera.WorldToViewport(Transform.Position).Y;
            top = MathF.Max(least, viewHeight * (1 - foot + (seen.Y - foot) / 2));
        }

        element.OffsetXY = new(
            viewHeight * uiCamera.Aspect * (seen.X * viewport.Width + viewport.X) + Sidestep.X
                + Shift(Anchor(element.HorizontalAlignment), element.RenderSize.Width, element.Scale.X),
            top);
    }

    /// <summary>Fades the element out. A drawer that goes on stepping makes a new one.</summary>
    public void Destroy()
    {
        if (drawableElement == null || canvas == null)
            return;

        var label = drawableElement.Host;
        var remover = label.Add<UIDestroyWhenActive>();
        if (canvas.Host.ActiveInHierarchy)
        {
            remover.Delay = FadeSeconds;
            label.GetOrAdd<UIFader>().BeginFade(
                EasingFunctions.EaseType.BackEaseOut, 1, 0, FadeSeconds, 0, refresh: true);
        }

        drawableElement = null;
        canvas = null;
    }

    /// <summary>Fades the element out and makes no other until asked to, or enabled again.</summary>
    internal void Retire()
    {
        Destroy();
        retired = true;
    }

    /// <summary>The element is scaled about its middle, which moves its edges.</summary>
    static float Shift(float anchor, float length, float scale) => -anchor * length * scale - (1 - scale) * length / 2;

    static float Anchor(UIElement.HorizontalAlignmentType alignment) => alignment switch
    {
        UIElement.HorizontalAlignmentType.Left => 0,
        UIElement.HorizontalAlignmentType.Center or UIElement.HorizontalAlignmentType.Stretch => 0.5f,
        UIElement.HorizontalAlignmentType.Right => 1,
    };

    static float Anchor(UIElement.VerticalAlignmentType alignment) => alignment switch
    {
        UIElement.VerticalAlignmentType.Top => 0,
        UIElement.VerticalAlignmentType.Center or UIElement.VerticalAlignmentType.Stretch => 0.5f,
        UIElement.VerticalAlignmentType.Bottom => 1,
    };
}
