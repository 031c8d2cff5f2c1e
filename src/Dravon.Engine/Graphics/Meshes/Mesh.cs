using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>
/// Vertices and triangles, in parts that each take one material. It copies what it is given, in any order.
/// Triangles are clockwise seen from the front.
/// </summary>
public sealed class Mesh : EngineObject
{
    const int MostPooledVertices = 8192;

    readonly List<Vector3> vertices = [];
    readonly List<List<int>> parts = [];
    List<Vector3>? normals;
    List<Colour>? colours;
    List<Vector2>? uv0, uv1;
    Box bounds;
    bool warned;

    public Mesh()
    {
    }

    public Mesh(Mesh original)
    {
        Name = original.Name;
        Dynamic = original.Dynamic;
        Skin = original.Skin;
        SetVertices(original.Vertices);
        SetNormals(original.Normals);
        SetColours(original.Colours);
        SetUv(0, original.Uv(0));
        SetUv(1, original.Uv(1));
        for (var part = 0; part < original.PartCount; part++)
            SetTriangles(original.Triangles(part), part);
        bounds = original.bounds;
    }

    /// <summary>It will often be filled anew.</summary>
    public bool Dynamic { get; set; }

    public int VertexCount => vertices.Count;

    public int PartCount { get; private set; }

    public ReadOnlySpan<Vector3> Vertices => CollectionsMarshal.AsSpan(vertices);

    public ReadOnlySpan<Vector3> Normals => CollectionsMarshal.AsSpan(normals);

    public ReadOnlySpan<Colour> Colours => CollectionsMarshal.AsSpan(colours);

    /// <summary>Follows the vertices whenever they are set, and may be overruled after that.</summary>
    public Box Bounds
    {
        get => bounds;
        set
        {
            bounds = value;
            Version++;
        }
    }

    /// <summary>How bones move it; null if they do not.</summary>
    public MeshSkin? Skin
    {
        get;
        set
        {
            field = value;
            Version++;
        }
    }

    /// <summary>Where the same shape with fewer triangles lies, for distance and slow machines.</summary>
    internal string? CoarsePath { get; set; }

    /// <summary>
    /// That twin, or the mesh itself where there is none that fits, and until a step has room to read it.
    /// </summary>
    internal Mesh Coarse
    {
        get
        {
            if (field != null)
                return field;
            if (CoarsePath != null && Packaged.Room.Holds)
                return this;

            var twin = CoarsePath == null ? null : Packaged.Load<Mesh>(CoarsePath);
            var fits = twin != null && twin.PartCount == PartCount
                && (twin.Skin?.BoneNames ?? []).SequenceEqual(Skin?.BoneNames ?? []);
            return field = fits ? twin! : this;
        }
    }

    /// <summary>Grows with every change.</summary>
    internal int Version { get; private set; } = 1;

    /// <summary>Small and unlit: it is drawn from the pool, together with its like.</summary>
    internal bool Pooled => Normals.IsEmpty && Skin == null && vertices.Count <= MostPooledVertices;

    internal DeviceMesh? OnDevice { get; set; }

    public ReadOnlySpan<Vector2> Uv(int channel) => CollectionsMarshal.AsSpan(channel == 0 ? uv0 : uv1);

    public ReadOnlySpan<int> Triangles(int part = 0) => part < PartCount ? CollectionsMarshal.AsSpan(parts[part]) : [];

    public void Clear()
    {
        vertices.Clear();
        normals?.Clear();
        colours?.Clear();
        uv0?.Clear();
        uv1?.Clear();
        PartCount = 0;
        Bounds = default;
    }

    public void SetVertices(ReadOnlySpan<Vector3> points)
    {
        Fill(vertices, points);
        RecalculateBounds();
    }

    public void SetNormals(ReadOnlySpan<Vector3> directions) => Fill(normals ??= [], directions);

    public void SetColours(ReadOnlySpan<Colour> values) => Fill(colours ??= [], values);

    /// <param name="channel">0 or 1.</param>
    public void SetUv(int channel, ReadOnlySpan<Vector2> values) =>
        Fill(channel == 0 ? uv0 ??= [] : uv1 ??= [], values);

    public void SetTriangles(ReadOnlySpan<int> corners, int part = 0)
    {
        for (; PartCount <= part; PartCount++)
        {
            if (PartCount == parts.Count)
                parts.Add([]);
            parts[PartCount].Clear();
        }

        Fill(parts[part], corners[..(corners.Length / 3 * 3)]);
    }

    public void RecalculateBounds()
    {
        var points = Vertices;
        Vector3 min = points.IsEmpty ? default : points[0], max = min;
        foreach (var point in points)
            (min, max) = (Vector3.MinNative(min, point), Vector3.MaxNative(max, point));
        Bounds = Box.FromCorners(min, max);
    }

    /// <summary>Each vertex gets the mean of its triangles' normals, weighted by their area.</summary>
    public void RecalculateNormals()
    {
        CollectionsMarshal.SetCount(normals ??= [], vertices.Count);
        var sums = CollectionsMarshal.AsSpan(normals);
        sums.Clear();
        for (var part = 0; part < PartCount; part++)
        {
            var corners = CanDraw(part) ? Triangles(part) : [];
            for (var i = 0; i < corners.Length; i += 3)
            {
                var first = vertices[corners[i]];
                var face = Vector3.Cross(vertices[corners[i + 1]] - first, vertices[corners[i + 2]] - first);
                foreach (var corner in corners.Slice(i, 3))
                    sums[corner] += face;
            }
        }

        foreach (ref var sum in sums)
            sum = sum == Vector3.Zero ? Vector3.Up : Vector3.Normalize(sum);
        Version++;
    }

    /// <summary>So many vertices with one texture and colours, in one part, will then fit without new memory.</summary>
    internal void MakeRoom(int vertexCount, int cornerCount)
    {
        vertices.EnsureCapacity(vertexCount);
        (uv0 ??= []).EnsureCapacity(vertexCount);
        (colours ??= []).EnsureCapacity(vertexCount);
        if (parts.Count == 0)
            parts.Add([]);
        parts[0].EnsureCapacity(cornerCount);
    }

    /// <summary>Whether the part has triangles, and only such whose vertices exist.</summary>
    internal bool CanDraw(int part)
    {
        var corners = Triangles(part);
        if (corners.IsEmpty || vertices.Count == 0 || (Skin != null && Skin.Weights.Length != vertices.Count))
            return false;
        if (!corners.ContainsAnyExceptInRange(0, vertices.Count - 1))
            return true;

        if (!warned)
            Log.Warn($"{this}: a triangle names a vertex that is not among its {vertices.Count}.");
        warned = true;
        return false;
    }

    /// <summary>Channels that are shorter than the vertices give white and zeros.</summary>
    internal (Vector4 Colour, Vector4 Uv) Surface(int vertex)
    {
        var first = uv0 != null && vertex < uv0.Count ? uv0[vertex] : default;
        var second = uv1 != null && vertex < uv1.Count ? uv1[vertex] : default;
        var colour = colours != null && vertex < colours.Count ? colours[vertex] : Colour.White;
        return (colour, new Vector4(first, second.X, second.Y));
    }

    protected override void OnDestroyed()
    {
        OnDevice?.Dispose();
        OnDevice = null;
        Version++;
    }

    void Fill<T>(List<T> list, ReadOnlySpan<T> from)
    {
        CollectionsMarshal.SetCount(list, from.Length);
        from.CopyTo(CollectionsMarshal.AsSpan(list));
        Version++;
    }
}
