namespace Dravon;

/// <summary>The rectangle on which an element can be touched.</summary>
public sealed class UICollisionPlane : Script
{
    /// <summary>The whole width and height.</summary>
    public Vector2 Extents { get; set; } = Vector2.One;

    /// <summary>From the element's pivot, along its own axes.</summary>
    public Vector3 Center { get; set; }

    public UIElement? Element { get; set; }

    /// <summary>Becomes the element's box.</summary>
    public void Cover(UIElement element)
    {
        Element = element;
        Extents = element.RenderSize.ToVector();
        var middle = Extents / 2 - element.PivotPoint;
        Center = new(middle.X, -middle.Y, 0);
    }

    /// <summary>The left and right edges belong to the rectangle, the upper and lower ones do not.</summary>
    public bool Raycast(in Ray ray, int layerMask, out UIRaycastHit hit)
    {
        hit = default;
        if (Element == null || (layerMask & (1 << Element.Host.Layer)) == 0)
            return false;

        var transform = Element.Transform;
        if (PassesFarFrom(ray, transform) || !ray.Hits(PlaneThrough(transform, Center.Z), out var distance))
            return false;

        var point = ray.At(distance);
        var local = transform.ToLocal(point).XY - Center.XY;
        if (MathF.Abs(local.X) > Extents.X / 2 || MathF.Abs(local.Y) >= Extents.Y / 2)
            return false;

        hit = new()
        {
            Distance = distance,
            Element = Element,
            SortValue = Vector3.Dot(point, ray.Direction),
            WorldPoint = point,
            ElementPoint = local,
            ControlPoint = UIRoot.ConvertWorldPointToControlPoint(Element, point),
            UiPoint = UIRoot.ConvertWorldPointToControlPoint(Element.Root.Alive ?? Element, point),
        };
        return true;
    }

    /// <summary>
    /// A screen point as measured from the element's top left corner, or upward from its bottom left.
    /// </summary>
    /// <returns>Zero if the root's camera does not see the plane there.</returns>
    public Vector3 TouchPositionToPlanePosition(Vector3 touchPosition, bool invertY)
    {
        var camera = Element.Alive?.Root.Alive?.ActiveCamera;
        if (Element == null || camera == null)
            return Vector3.Zero;

        var ray = camera.ScreenRay(touchPosition.XY);
        if (!ray.Hits(PlaneThrough(Element.Transform, Center.Z), out var distance))
            return Vector3.Zero;

        var point = UIRoot.ConvertWorldPointToControlPoint(Element, ray.At(distance));
        return new(point.X, invertY ? Element.RenderSize.Height - point.Y : point.Y, 0);
    }

    internal static Plane PlaneThrough(Transform transform, float depth)
    {
        var normal = transform.Forward;
        return new(normal, -Vector3.Dot(normal, transform.Position) - depth);
    }

    protected override void OnStarted() => Element = Element.Alive ?? Get<UIElement>();

    protected override void OnEnabled() => UICollisionPlaneManager.Instance.Alive?.Register(this);

    protected override void OnDisabled()
    {
        if (UICollisionPlaneManager.ValidInstance)
            UICollisionPlaneManager.Instance.Deregister(this);
    }

    /// <summary>The cheap test that nearly all planes fail: the ray misses a sphere around the rectangle.</summary>
    bool PassesFarFrom(in Ray ray, Transform transform)
    {
        ref readonly var world = ref transform.LocalToWorld;
        var scaleSquared = float.MaxNative(world.X.LengthSquared(), world.Y.LengthSquared());
        var reachSquared = (Extents.LengthSquared() / 2 + 2 * Center.LengthSquared()) * scaleSquared;
        return Vector3.Cross(world.Translation - ray.Origin, ray.Direction).LengthSquared() >= reachSquared;
    }
}
