namespace Dravon;

/// <summary>The player's hand on an island that is only looked at: it moves the view and picks things out.</summary>
/// <remarks>It lives on a control below all others, and so gets the touches that they leave.</remarks>
public sealed class TouchCameraControl : Script
{
    const float RayLength = 1000, HoldSeconds = 0.5f, GroundLevel = 46.5f;
    const int SelectableMask = 1 << (int)Layers.Default | 1 << (int)Layers.User_GridCell;

    readonly IslandCamera view;

    /// <summary>Where code has placed it.</summary>
    IslandView first;

    Vector2 touchPosition;

    /// <summary>Since a finger came down; null once it has shown what it wants.</summary>
    float? touchTime;

    public TouchCameraControl() =>
        view = new(() => first, point => UIRoot.FindControlAt(point).Alive?.Host == Host, KeepOverIsland)
        {
            Middle = static () => LevelBuilder.Instance.IslandMiddle,
            HeightAt = point => ScreenPointToSelectableObject(point).Alive?.Transform.Position.Y,
        };

    /// <summary>Told of the cell or the pier that is touched; of null for a touch on nothing.</summary>
    public event Action<SceneObject?>? SelectionEvent;

    [Runtime] public Camera? Camera3D { get; set; }

    public float CameraMaxDistance { set => view.Farthest = value; }

    /// <summary>The player has moved the camera since code last placed it.</summary>
    public bool CameraUserModified { get; private set; }

    public void CameraSetTo(Vector3 position, Quaternion rotation)
    {
        CameraBlendTo(position, rotation);
        view.Show(Camera3D!);
    }

    public void CameraBlendTo(Vector3 position, Quaternion rotation)
    {
        first = IslandView.Of(position, rotation, GroundLevel);
        view.FlyTo(first);
        CameraUserModified = false;
    }

    protected override void OnEnabled() => UIUtility.AddClickEvent(Host, OnClick);

    protected override void OnStep()
    {
        CameraUserModified |= view.Step();
        if (view.IsDragged)
            touchTime = null;
        if (touchTime == null)
            return;

        if (InputManager.TouchCount > 0)
            touchPosition = InputManager.TouchPosition(0).XY;
        if (InputManager.TouchCount > 0 && (touchTime += Clock.Delta) <= HoldSeconds)
            return;

        touchTime = null;
        SelectionEvent?.Invoke(ScreenPointToSelectableObject(touchPosition));
    }

    protected override void OnDisabled()
    {
        view.Leave();
        UIUtility.RemoveClickEvent(Host, OnClick);
    }

    static IslandView KeepOverIsland(IslandView strayed) =>
        LevelBuilder.Instance.GetIslandCentreRadiusRough(out var centre, out var radius, accurate: false, extraHexes: 1)
            ? strayed.Within(radius, centre)
            : strayed;

    void OnClick(Vector2 clickPosition)
    {
        touchTime = 0;
        view.Take();
    }

    SceneObject? ScreenPointToSelectableObject(Vector2 screenPoint)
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
}
