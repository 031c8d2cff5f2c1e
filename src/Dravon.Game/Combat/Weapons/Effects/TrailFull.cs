using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>
/// A trail that follows every bend of the way. It is a draw of its own, and fades when it stops emitting.
/// </summary>
public sealed class TrailFull : TrailBase
{
    static readonly List<Vector3> Vertices = [];
    static readonly List<Colour> Colours = [];
    static readonly List<Vector2> Uvs = [];
    static readonly List<int> Triangles = [];

    /// <summary>What each use starts with.</summary>
    public TrailFullProperties Properties = new();

    /// <summary>Those in force.</summary>
    [Runtime] public TrailFullProperties WorkProperties = new();

    /// <summary>The newest first.</summary>
    readonly List<Point> points = [];

    Action<Camera>? draw;
    Mesh? mesh;
    Material? instanceMaterial;
    float fadeOutRatio;

    /// <summary>It outlasts the pool: a trail that has ended stays away until it is asked to come back.</summary>
    bool emittingDone;

    public int PointCount => points.Count;

    public bool RenderMe { get; private set; }

    Colour Tint => instanceMaterial.Alive?.GetColour(MaterialProperties.TintColor) ?? Colour.White;

    float Alpha
    {
        get => Tint.A;
        set => instanceMaterial.Alive?.Set(MaterialProperties.TintColor, Tint.WithAlpha(value));
    }

    protected override void OnCreated()
    {
        (mesh, instanceMaterial) = (new Mesh { Dynamic = true }, Material == null ? null : new Material(Material));
        fadeOutRatio = 1 / Alpha;
        WarmStart();
    }

    protected override void OnEnabled() => Camera.Rendered += draw ??= Draw;

    protected override void OnStep()
    {
        ref var work = ref WorkProperties;
        emittingDone |= !work.Emit;
        work.Emit = !emittingDone;
        while (points.Count > 0 && points[^1].TimeAlive >= work.LifeTime)
            points.RemoveAt(points.Count - 1);

        // A long trail makes do with fewer points.
        if (points.Count > work.OptimizeCount)
        {
            work.MaxAngle += work.OptimizeAngleInterval;
            work.MaxVertexDistance += work.OptimizeDistanceInterval;
            work.OptimizeCount++;
        }

        if (work.SimulateCreate)
            (work.Emit, work.SimulateCreate, emittingDone, Alpha) = (true, false, false, 1);
        if (work.Emit)
            Follow();

        RenderMe = points.Count >= 2;
        if (RenderMe && work is { Emit: true, SimulateDestroy: false })
            BuildMesh();
        else if (RenderMe)
            Fade();
    }

    protected override void OnDisabled() => Camera.Rendered -= draw!;

    protected override void OnDestroyed()
    {
        Destroy(mesh);
        Destroy(instanceMaterial);
    }

    public override void WarmStart()
    {
        WorkProperties = Properties;
        points.Clear();
    }

    public override void PoolObject_OnDestroy()
    {
        RenderMe = false;
        points.Clear();
    }

    void Follow()
    {
        var here = Here();
        while (points.Count < 2)
            points.Insert(0, here);

        var distance = Vector3.Distance(points[1].Position, here.Position);
        if (distance > WorkProperties.MinVertexDistance
            && (distance > WorkProperties.MaxVertexDistance
                || here.Rotation.AngleTo(points[1].Rotation) > WorkProperties.MaxAngle))
            points.Insert(0, here);
        else
            points[0] = here;
    }

    void BuildMesh()
    {
        var span = (float)(points[0].TimeCreated - points[^1].TimeCreated);
        for (var i = 0; i < points.Count; i++)
        {
            var age = points[i].TimeAlive / WorkProperties.LifeTime;
            var along = span > 0 ? (float)(points[0].TimeCreated - points[i].TimeCreated) / span : 0;
            var (upper, lower) = points[i].Edges(WidthAt(age));
            Vertices.AddRange(upper, lower);
            Colours.AddRange(ColourAt(age), ColourAt(age));
            Uvs.AddRange(new Vector2(along, 0), new Vector2(along, 1));
            if (i > 0)
                Triangles.AddRange(2 * i - 2, 2 * i - 1, 2 * i, 2 * i + 1, 2 * i, 2 * i - 1);
        }

        mesh!.Clear();
        mesh.SetVertices(CollectionsMarshal.AsSpan(Vertices));
        mesh.SetColours(CollectionsMarshal.AsSpan(Colours));
        mesh.SetUv(0, CollectionsMarshal.AsSpan(Uvs));
        mesh.SetTriangles(CollectionsMarshal.AsSpan(Triangles));
        Vertices.Clear();
        Colours.Clear();
        Uvs.Clear();
        Triangles.Clear();
    }

    void Fade()
    {
        if (Alpha - fadeOutRatio / WorkProperties.LifeTime * Clock.Delta is > 0 and var alpha)
        {
            Alpha = alpha;
            return;
        }

        (WorkProperties.SimulateDestroy, emittingDone) = (false, true);
        points.Clear();
    }

    void Draw(Camera camera)
    {
        if (RenderMe && mesh != null && instanceMaterial != null && (camera.CullingMask & 1 << Host.Layer) != 0)
            Paint.Mesh(mesh, Matrix4x4.Identity, instanceMaterial);
    }
}

public record struct TrailFullProperties()
{
    public bool Emit = true;

    /// <summary>Ask it to fade out now, and to start again at full strength.</summary>
    public bool SimulateDestroy, SimulateCreate;

    public float LifeTime = 1;

    /// <summary>
    /// A new point comes after the longer distance, or after the shorter if the object has turned by more.
    /// </summary>
    public float MaxAngle = 2, MinVertexDistance = 0.1f, MaxVertexDistance = 1;

    /// <summary>What the limits grow by in each step with more than <see cref="OptimizeCount"/> points.</summary>
    public float OptimizeAngleInterval = 0.1f, OptimizeDistanceInterval = 0.05f;

    public int OptimizeCount = 30;
}
