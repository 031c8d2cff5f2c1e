namespace Dravon;

/// <summary>Knows all enabled touch planes. Hits come in the order in which the planes were enabled.</summary>
public sealed class UICollisionPlaneManager : MonoSingletonAuto<UICollisionPlaneManager>
{
    readonly List<UICollisionPlane> collisionPlanes = new(128);
    readonly List<UIRaycastHit> hitPlanes = new(8);

    public void Register(UICollisionPlane plane) => collisionPlanes.Add(plane);

    public void Deregister(UICollisionPlane plane) => collisionPlanes.Remove(plane);

    public UIRaycastHit[] Raycast(Ray ray, int layerMask)
    {
        hitPlanes.Clear();
        foreach (var plane in collisionPlanes)
        {
            if (plane.Raycast(ray, layerMask, out var hit))
                hitPlanes.Add(hit);
        }

        return [.. hitPlanes];
    }

    public UIRaycastHit[] Raycast(Ray ray, UIRoot? root)
    {
        hitPlanes.Clear();
        if (root != null)
            Raycast(ray, root, hitPlanes);

        return [.. hitPlanes];
    }

    /// <summary>Appends the hits on the elements of one root.</summary>
    public void Raycast(Ray ray, UIRoot root, List<UIRaycastHit> hits)
    {
        var layerMask = UIRoot.CalculateRootLayers();
        foreach (var plane in collisionPlanes)
        {
            if (plane.Element != null && ReferenceEquals(plane.Element.Root, root)
                && plane.Raycast(ray, layerMask, out var hit))
                hits.Add(hit);
        }
    }
}
