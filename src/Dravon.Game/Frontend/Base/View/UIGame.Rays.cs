namespace Dravon;

// What lies under a point of the screen.
public sealed partial class UIGame
{
    const float RayLength = 1000;
    const int SelectableMask = 1 << (int)Layers.Default;
    const int GroundMask = 1 << (int)Layers.User_GridCell;
    const int CellMask =
        SelectableMask | 1 << (int)Layers.User_Enemy | 1 << (int)Layers.User_DestroySurface | GroundMask; // guns, walls

    static readonly List<UICanvasDrawer> Signs = [];

    readonly List<RayHit> hits = [];

    static Vector2 ScreenCentre => new Vector2(Window.Width, Window.Height) / 2;

    public static bool CardOccupiesLocation(MetaCard? card, GridLocation checkLocation) =>
        card != null && BuildingCardDefinition.Definition(card)?.Layout != null
        && card.GridLocations().Contains(checkLocation);

    public static MetaCard? GetBuildingCardFromLocation(GridLocation location) =>
        MissionManager.GetIslandCards()?.GetBuildingCardFromLocation(location);

    /// <returns>The cell whose ground, building or plant is in front; null if something tappable hides it.</returns>
    public GridCell? ScreenPointToGridCell(Vector2 clickPosition, int layerMask, out Vector3 hitPos) =>
        CellAlong(Camera3D!.ScreenRay(clickPosition), layerMask, out hitPos);

    public GridCell? ScreenPointToGridCell(Vector2 clickPosition) =>
        ScreenPointToGridCell(clickPosition, CellMask, out _);

    /// <summary>
    /// What a press means: the building whose sign it hit, or else what is in front. A building that waits to be confirmed
    /// is the only one that can be meant, and others' signs may hide it.
    /// </summary>
    public GridCell? TappedCell(Vector2 clickPosition) =>
        !LockSelection && SignedThingAt(clickPosition).Alive is { } thing
            ? thing.Above<GridCell>()
            : ScreenPointToGridCell(clickPosition);

    /// <summary>Looks through whatever stands on the ground.</summary>
    public GridCell? ScreenPointToGridCellOnly(Vector2 clickPosition) =>
        ScreenPointToGridCellOnly(clickPosition, out _);

    public GridCell? ScreenPointToGridCellOnly(Vector2 clickPosition, out Vector3 hitPos) =>
        ScreenPointToGridCell(clickPosition, GroundMask, out hitPos);

    public GridCell? GridCellUnderObject(SceneObject go, int layerMask, out Vector3 hitPos) =>
        CellAlong(new Ray(go.Transform.Position, Vector3.Down), layerMask, out hitPos);

    /// <summary>A sign over a thing stands for the thing.</summary>
    public UISelectable? ScreenPointToUISelectable(Vector2 clickPosition)
    {
        if (SignedThingAt(clickPosition).Alive is { } thing)
            return thing.Above<UISelectable>();

        Physics.RayAll(Camera3D!.ScreenRay(clickPosition), RayLength, SelectableMask, hits);
        foreach (var hit in hits)
        {
            if (hit.Collider.Host.Above<UISelectable>().Alive is { } selectable)
                return selectable;
        }

        return null;
    }

    public bool ScreenPointToTargetPlanePosition(Vector2 clickPosition, float groundHeight, out Vector3 position) =>
        ScreenPointToTargetPlanePosition(clickPosition, Vector3.Up, Vector3.Up * groundHeight, out position);

    public bool ScreenPointToTargetPlanePosition(
        Vector2 clickPosition, Vector3 normal, Vector3 origin, out Vector3 position)
    {
        var ray = Camera3D!.ScreenRay(clickPosition);
        var met = ray.Hits(new Plane(normal, -Vector3.Dot(normal, origin)), out var distance);
        position = met ? ray.At(distance) : Vector3.Zero;
        return met;
    }

    /// <summary>The thing over which floats what the player sees there.</summary>
    static SceneObject? SignedThingAt(Vector2 screenPoint)
    {
        Signs.Clear();
        SceneObject.All(Signs, inactive: false);
        var thing = Signs.Find(sign => sign.ShowsAt(screenPoint)).Alive?.Host;
        Signs.Clear();
        return thing;
    }

    GridCell? CellAlong(Ray ray, int layerMask, out Vector3 hitPos)
    {
        hitPos = Vector3.Zero;
        Physics.RayAll(ray, RayLength, layerMask, hits);
        foreach (var hit in hits)
        {
            for (var visited = hit.Collider.Transform; visited != null; visited = visited.Parent)
            {
                if (visited.Get<GridCell>().Alive is { } cell)
                {
                    if (hit.Collider.Host == cell.Host
                        && cell.Parent.Alive?.GroundAlong(ray).Alive is not { Host.Active: true })
                        return null;

                    hitPos = hit.Point;
                    return cell;
                }

                if (visited.Get<UISelectable>() is not (null or MapPin)) // a pin stands for its building
                    return null;
            }
        }

        return null;
    }
}
