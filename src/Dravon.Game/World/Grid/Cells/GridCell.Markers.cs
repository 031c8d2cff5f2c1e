/*
 * Builds the hexagonal meshes of a cell: flat markers for building places and routes, and a prism
 * that takes touches. Markers are made when first enabled and belong to their cell, which releases
 * them when it is destroyed. The collision mesh is static and shared, and collisionMeshUsers
 * counts the cells that use it, so that the last one to go destroys it. The meshes are put
 * together from Hexagon and Fan, which have to agree that point 0 is the middle.
 */
namespace Dravon;

public sealed partial class GridCell
{
    const float MarkerHeight = 0.05f;
    const float PathMarkerHeight = 0.025f;
    const float CollisionDepth = 10;

    /// <summary>
    /// Shaped by the first call to GenerateCollision; later calls get the same mesh, whatever
    /// radius they pass.
    /// </summary>
    static Mesh? collisionMesh;
    static int collisionMeshUsers;

    CellMarker? marker, pathMarker;
    MeshCollider? touchShape;

    static GridCell() => GameLoop.OnReset(() => (collisionMesh, collisionMeshUsers) = (null, 0));

    /// <summary>Tells where a building may stand, or how far it reaches. Null until it is first needed.</summary>
    public SceneObject? MarkerObj => marker?.Object;

    /// <summary>Shows a route. Null until it is first needed.</summary>
    public SceneObject? PathMarkerObj => pathMarker?.Object;

    /// <summary>From the middle to a corner; null unless the cell lies under a live grid.</summary>
    float? RegisteredRadius => Transform.Parent.Alive is { } parent
        ? GridManager.Instance.Get(parent.Host.Name).Alive?.Info.CellHeight * 0.5f / 0.8660254f
        : null;

    protected override void OnStarted()
    {
        Host.Layer = (int)Layers.User_GridCell;
        // When this returns, touchShape stays null, which tells OnDestroyed not to lower a count
        // that was never raised.
        if (!EditorCollision || RegisteredRadius is not { } radius)
            return;

        touchShape = Host.Add<MeshCollider>();
        touchShape.Convex = true;
        touchShape.Mesh = GenerateCollision(radius, CollisionDepth);
        collisionMeshUsers++;
    }

    protected override void OnDestroyed()
    {
        marker?.Release();
        pathMarker?.Release();

        // A grid that is rebuilt has its new cells before the old ones go.
        if (!ReferenceEquals(touchShape, null) && --collisionMeshUsers == 0)
        {
            Destroy(collisionMesh);
            collisionMesh = null;
        }
    }

    /// <summary>A new flat hexagon.</summary>
    public static Mesh GenerateMarker(float radius, Vector3 offset)
    {
        // A radius of 1 lets the same points give the texture coordinates: the middle lands on
        // (0.5, 0.5) and corner 1, at (-0.5, 0.866), on (0.25, 0.933).
        var points = Hexagon(1);
        var mesh = new Mesh();
        mesh.SetVertices(Array.ConvertAll(points, point => offset + point * radius));
        mesh.SetUv(0, Array.ConvertAll(points, point => (Vector2.One + point.XZ) / 2));
        mesh.SetTriangles([.. Fan()]);
        mesh.RecalculateBounds();
        return mesh;
    }

    /// <summary>The prism, open below, that all cells share.</summary>
    public static Mesh GenerateCollision(float radius, float height) =>
        collisionMesh = collisionMesh.Alive ?? Prism(radius, height);

    public static Mesh Prism(float radius, float height)
    {
        var top = Hexagon(radius);
        var triangles = Fan();
        for (var corner = 1; corner <= Hex.Directions; corner++)
        {
            // Corner 6 wraps round to 1. The lower ring repeats the upper one 7 indices later, so
            // the side from corner 1 to 2 is made of the triangles 2, 1, 8 and 2, 8, 9.
            var next = corner % Hex.Directions + 1;
            triangles.AddRange(next, corner, corner + top.Length, next, corner + top.Length, next + top.Length);
        }

        var prism = new Mesh();
        prism.SetVertices([.. top, .. top.Select(point => point + Vector3.Down * height)]);
        prism.SetTriangles([.. triangles]);
        prism.RecalculateBounds();
        return prism;
    }

    /// <summary>
    /// Without a radius the marker stays null, and the next call tries again.
    /// </summary>
    public void GenerateMarker() => marker ??= CreateMarker("Marker", MarkerHeight);

    public void GeneratePathMarker() => pathMarker ??= CreateMarker("PathMarker", PathMarkerHeight);

    public void EnableMarker(Colour colour, bool fade)
    {
        GenerateMarker();
        marker?.Show(colour, fade);
    }

    public void DisableMarker(bool fade) => marker?.Hide(fade);

    public void EnablePathMarker(Colour colour, bool fade)
    {
        GeneratePathMarker();
        pathMarker?.Show(colour, fade);
    }

    public void DisablePathMarker(bool fade) => pathMarker?.Hide(fade);

    /// <summary>The middle, then the corners clockwise.</summary>
    static Vector3[] Hexagon(float radius)
    {
        var points = new Vector3[Hex.Directions + 1];
        for (var corner = 1; corner < points.Length; corner++)
        {
            // Corner 1 lies 30 degrees to the left of +Z and corner 3 on +X, so flat sides face
            // along Z. Half the cell height therefore reaches a side, and RegisteredRadius divides
            // it by the cosine of 30 degrees to reach a corner.
            var (sin, cos) = MathF.SinCos((60 * corner - 90) * Maths.DegToRad);
            points[corner] = new Vector3(sin, 0, cos) * radius;
        }

        return points;
    }

    static List<int> Fan() => [0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 1];

    /// <summary>
    /// The height above the ground is built into the vertices, so PutBack can set the marker's
    /// local position to zero without sinking it into the ground.
    /// </summary>
    CellMarker? CreateMarker(string name, float above) =>
        RegisteredRadius is { } radius
            ? new CellMarker(name, Transform, GenerateMarker(radius, Vector3.Up * above))
            : null;
}
