namespace Dravon;

/// <summary>
/// The player's hand on an island that is only looked at: it pans, zooms, turns and picks things out.
/// </summary>
/// <remarks>It lives on a control below all others, and so gets the touches that they leave.</remarks>
public sealed partial class TouchCameraControl : Script
{
    public enum InputMode { Inactive, Idle = 2, DetectIntent, DragView, ZoomView, CameraBlendTo }

    /// <param name="selected">A cell or a pier; null for a touch on nothing.</param>
    public delegate void TouchItemSelected(SceneObject? selected);

    public delegate void TouchIdleTimeout();

    const float RayLength = 1000, HoldSeconds = 0.5f;
    const int SelectableMask = 1 << (int)Layers.Default | 1 << (int)Layers.User_GridCell;

    public float IdleTimeout = 20;

    /// <summary>The height that counts as ground where nothing lies under a finger.</summary>
    public float GroundLevel = 46.5f;

    readonly LogicControllerBase inputLogicController = new();
    WheelPinch wheel = null!;
    Vector2 touchPosition, touchStart;
    float inactiveTime, touchTime;

    static TouchCameraControl() => GameLoop.OnReset(() => (SelectionEvent, IdleTimeoutEvent) = (null, null));

    public static event TouchItemSelected? SelectionEvent;

    /// <summary>While anybody listens, the camera does not begin to circle by itself.</summary>
    public static event TouchIdleTimeout? IdleTimeoutEvent;

    [Runtime] public Camera? Camera3D { get; set; }

    public float CameraMinDistance { get; set; } = 30;

    public float CameraMaxDistance { get; set; } = 120;

    /// <summary>The player has moved the camera since code last placed it.</summary>
    [Runtime] public bool CameraUserModified { get; set; }

    static Vector2 Finger => InputManager.TouchPosition(0).XY;

    Transform Eye => Camera3D!.Transform;

    public InputMode GetLogicMode() => (InputMode)inputLogicController.CurrentMode;

    public void SetLogicMode(InputMode mode) => inputLogicController.SetLogicMode((int)mode);

    public void CameraSetTo(Vector3 position, Quaternion rotation)
    {
        if (Camera3D == null)
            return;

        SetLogicMode(InputMode.Inactive);
        StopGlide();
        (Eye.Position, Eye.Rotation, CameraUserModified) = (position, rotation, false);
    }

    public SceneObject? ScreenPointToSelectableObject(Vector2 screenPoint)
    {
        List<RayHit> hits = []; // not kept: the island that it names goes when the view closes
        Physics.RayAll(Camera3D!.ScreenRay(screenPoint), RayLength, SelectableMask, hits);
        foreach (var hit in hits)
        {
            // A pin stands below its cell, so it needs no case of its own.
            for (var visited = hit.Collider.Transform; visited != null; visited = visited.Parent)
            {
                if (visited.Get<GridCell>() != null || visited.Get<UIIndexer>() != null)
                    return visited.Host;
            }
        }

        return null;
    }

    protected override void OnCreated()
    {
        wheel = new(point => !UIRoot.IsModalActive() && UIRoot.FindControlAt(point).Alive?.Host == Host);
        var modes = inputLogicController;
        modes.RegisterLogicMode((int)InputMode.Inactive, BeginInactive, UpdateInactive, _ => StopGlide());
        modes.RegisterLogicMode((int)InputMode.Idle, BeginIdle, UpdateIdle, EndIdle);
        modes.RegisterLogicMode((int)InputMode.DetectIntent, BeginDetectIntent, UpdateDetectIntent);
        modes.RegisterLogicMode((int)InputMode.DragView, BeginDragView, UpdateDragView);
        modes.RegisterLogicMode((int)InputMode.ZoomView, BeginZoomView, UpdateZoomView);
        modes.RegisterLogicMode((int)InputMode.CameraBlendTo, null, UpdateBlend);
    }

    protected override void OnEnabled()
    {
        UIUtility.AddClickEvent(Host, OnClick);
        SetLogicMode(InputMode.Inactive);
    }

    protected override void OnStep()
    {
        if (Camera3D == null)
            return;

        if (wheel.Offer())
            OnClick(default);
        inputLogicController.UpdateController();
        KeepOverIsland();
    }

    protected override void OnDisabled()
    {
        Input.PinchWithWheel = false;
        UIUtility.RemoveClickEvent(Host, OnClick);
    }

    void OnClick(Vector2 clickPosition)
    {
        if (GetLogicMode() is InputMode.Inactive or InputMode.CameraBlendTo)
            SetLogicMode(InputMode.DetectIntent);
    }

    void BeginDetectIntent(int previousMode) => (touchTime, touchPosition, touchStart) = (0, Finger, Finger);

    void UpdateDetectIntent()
    {
        var fingers = InputManager.TouchCount;
        if (fingers == 1)
            (touchPosition, touchTime) = (Finger, touchTime + Clock.Delta);

        if (fingers > 1)
        {
            SetLogicMode(InputMode.ZoomView);
        }
        else if (Vector2.Distance(touchPosition, touchStart) > UIRoot.TremblingDistance)
        {
            SetLogicMode(InputMode.DragView);
        }
        else if (fingers == 0 || touchTime > HoldSeconds)
        {
            SetLogicMode(InputMode.Inactive);
            SelectionEvent?.Invoke(ScreenPointToSelectableObject(touchPosition));
        }
    }

    void KeepOverIsland()
    {
        if (!LevelBuilder.Instance.GetIslandCentreRadiusRough(
            out var centre, out var radius, accurate: false, extraHexes: 1)
            || OnGround(Camera3D!.PixelRect.Center, centre.Y) is not { } middle)
            return;

        var excess = Vector3.Distance(middle, centre) - radius;
        if (excess > 0)
            Eye.Position += (centre - middle).Normalized * excess;
    }

    Vector3? OnGround(Vector2 screenPoint, float height) => OnPlane(screenPoint, Vector3.Up, Vector3.Up * height);

    Vector3? OnPlane(Vector2 screenPoint, Vector3 normal, Vector3 origin)
    {
        var ray = Camera3D!.ScreenRay(screenPoint);
        return ray.Hits(new Plane(normal, -Vector3.Dot(normal, origin)), out var distance) ? ray.At(distance) : null;
    }
}
