namespace Dravon;

// A root with a camera fills that camera's picture. One without keeps its own size and is seen by the main camera.
public partial class UIRoot
{
    const float OrthographicCameraZ = -400;
    const float PerspectiveCameraZ = -40;

    /// <summary>Reference units to the metre, for a perspective root that names no world size.</summary>
    const float UnitsPerMetre = 40;

    const int AllLayers = -1;

    float worldWidth;
    float worldHeight;

    public DisplayModeType DisplayMode { get; set => Set(ref field, value); }

    /// <summary>The camera that draws the tree and through which it is touched. Many roots may share one.</summary>
    public Camera? CameraUI { get; set => Set(ref field, value); }

    /// <summary>The width of a perspective root in metres.</summary>
    public float WorldWidth { get => worldWidth; set => Set(ref worldWidth, value); }

    public float WorldHeight { get => worldHeight; set => Set(ref worldHeight, value); }

    /// <summary>Pushes the camera's viewport back onto the screen, and the camera along with it.</summary>
    public bool ViewportClipAdjust { get; set => Set(ref field, value); }

    public bool PreserveCameraZ { get; set => Set(ref field, value); }

    public Camera? ActiveCamera => CameraUI.Alive ?? Camera.Main;

    /// <summary>What is moved to place the camera.</summary>
    public Transform? CameraTransform =>
        CameraUI == null ? null : (CameraUI.Get<UICamera>().Alive?.TransformProxy).Alive ?? CameraUI.Transform;

    /// <summary>The width of the window, in scaled units; 0 for a tree that is no screen.</summary>
    internal float ScreenWidth { get; private set; }

    /// <summary>A screen is laid out in a column in the middle, which has the shape of the narrowest window.</summary>
    internal float ColumnWidth => ScreenWidth == 0
        ? float.PositiveInfinity
        : MathF.Min(ScreenWidth, UIUtility.AdjustForDefinition(ProjectGlobals.UiReferenceWidth));

    /// <summary>A screen has the reference size, whatever it asks for.</summary>
    public static Size LimitSize(float width, float height) => UIManager.AspectCorrecUIReferenceSize;

    public void CalculateWorldWidth() => worldWidth = worldHeight * Width / Height;

    public void CalculateWorldHeight() => worldHeight = worldWidth * Height / Width;

    public void ScaleUI()
    {
        if (DisplayMode == DisplayModeType.Orthographic)
        {
            Scale = Vector2.One / (Is3DUI ? UIManager.DefinitionScalar : 1);
            return;
        }

        if (!(worldWidth > 0 && worldHeight > 0))
            (worldWidth, worldHeight) = (Width / UnitsPerMetre, Height / UnitsPerMetre);

        if (Width > Height)
            CalculateWorldHeight();
        else
            CalculateWorldWidth();

        Scale = new(worldWidth / Width);
    }

    protected override Size MeasureOverride(Size constraint) =>
        base.MeasureOverride(constraint with { Width = MathF.Min(constraint.Width, ColumnWidth) });

    protected override Size ArrangeOverride(Size arrangeSize)
    {
        var column = MathF.Min(arrangeSize.Width, ColumnWidth);
        Child.Alive?.Arrange(new((arrangeSize.Width - column) / 2, 0, column, arrangeSize.Height));
        return arrangeSize;
    }

    /// <returns>The size to lay the tree out in.</returns>
    Size SetUpView()
    {
        var before = ScreenWidth;
        ScreenWidth = 0;
        if (CameraUI == null && Camera.Main != null)
        {
            MinWidth = MinHeight = 0;
            MaxWidth = MaxHeight = float.PositiveInfinity;
            return new(Width, Height);
        }

        var size = LimitSize(Width, Height);
        MinWidth = MaxWidth = size.Width / UIManager.DefinitionScalar;
        MinHeight = MaxHeight = size.Height / UIManager.DefinitionScalar;
        ScreenWidth = size.Width;

        // What bleeds goes by the window, though the room that its parent has is the same as before.
        if (before != 0 && before != ScreenWidth)
            InvalidateRecursive(InvalidateFlags.Measure | InvalidateFlags.Arrange);
        if (CameraUI != null)
            SetUpCamera(CameraUI, size);

        return size;
    }

    void SetUpCamera(Camera camera, Size size)
    {
        camera.Orthographic = DisplayMode == DisplayModeType.Orthographic;
        camera.SortMode = camera.Orthographic ? SortMode.Depth : SortMode.Distance;
        if (camera.Orthographic)
        {
            camera.OrthographicSize = size.Height / 2;
            camera.Aspect = size.Width / size.Height;
        }

        if (camera.CullingMask == AllLayers)
            camera.CullingMask = 1 << Layer;

        var mount = CameraTransform!;
        var usualZ = camera.Orthographic ? OrthographicCameraZ : PerspectiveCameraZ;
        var z = PreserveCameraZ ? mount.LocalPosition.Z : usualZ;

        // A camera beside the root must go where the root's pivot goes. One below a root is there already.
        var pivot = mount.Host.Above<UIRoot>() == null ? Pivot * size.ToVector() : Vector2.Zero;
        mount.LocalPosition = new(pivot.X, -pivot.Y, z);
    }

    void KeepViewportOnScreen()
    {
        if (Passthrough || CameraUI == null)
            return;

        var viewport = CameraUI.Viewport;
        var shift = new Vector2(
            viewport.X < 0 ? -viewport.X : MathF.Min(0, 1 - viewport.XMax),
            viewport.Y < 0 ? -viewport.Y : MathF.Min(0, 1 - viewport.YMax));
        if (shift == Vector2.Zero)
            return;

        CameraUI.Viewport = new(viewport.Min + shift, viewport.Size);
        var size = UIManager.AspectCorrecUIReferenceSize.ToVector();
        CameraTransform!.LocalPosition += (shift * size / viewport.Size).WithZ(0);
    }

    void OnWorldWidthChanged()
    {
        CalculateWorldHeight();
        ScaleUI();
    }

    void OnWorldHeightChanged()
    {
        CalculateWorldWidth();
        ScaleUI();
    }
}
