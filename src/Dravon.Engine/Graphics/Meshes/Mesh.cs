using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>
/// Vertices and triangles, in parts that each take one material. It copies what it is given, in any order.
/// Triangles are clockwise seen from the front.
/// </summary>
public sealed class Mesh : EngineObject
{
    const int MostPooledVertices = 8192;

    Shape shape = new();
    Lazy<Shape>? arriving;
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
        Is.Bounds = original.Bounds;
    }

    /// <summary>
    /// Another core makes it. Whoever needs its shape sooner waits for that, or makes it himself if nobody has begun.
    /// </summary>
    internal Mesh(string name, Func<Mesh> make)
    {
        Name = name;
        var shape = arriving = new Lazy<Shape>(() => make().shape);
        ThreadPool.UnsafeQueueUserWorkItem(static shape => _ = shape.Value, shape, preferLocal: false);
    }

    /// <summary>It will often be filled anew.</summary>
    public bool Dynamic { get; set; }

    public int VertexCount => Is.Vertices.Count;

    public int PartCount => Is.PartCount;

    public ReadOnlySpan<Vector3> Vertices => CollectionsMarshal.AsSpan(Is.Vertices);

    public ReadOnlySpan<Vector3> Normals => CollectionsMarshal.AsSpan(Is.Normals);

    public ReadOnlySpan<Colour> Colours => CollectionsMarshal.AsSpan(Is.Colours);

    /// <summary>Follows the vertices whenever they are set, and may be overruled after that.</summary>
    public Box Bounds
    {
        get => Is.Bounds;
        set
        {
            Is.Bounds = value;
            Version++;
        }
    }

    /// <summary>How bones move it; null if they do not.</summary>
    public MeshSkin? Skin
    {
        get => Is.Skin;
        set
        {
            Is.Skin = value;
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
            if (twin != null && !twin.HasArrived)
                return this;

            var fits = twin != null && twin.PartCount == PartCount
                && (twin.Skin?.BoneNames ?? []).SequenceEqual(Skin?.BoneNames ?? []);
            return field = fits ? twin! : this;
        }
    }

    /// <summary>Nobody has to wait for its shape.</summary>
    internal bool HasArrived => arriving is not { IsValueCreated: false };

    /// <summary>Grows with every change.</summary>
    internal int Version
    {
        get;
        private set
        {
            field = value;
            DrawRecords.NoteChange();
        }
    } = 1;

    /// <summary>Small and unlit: it is drawn from the pool, together with its like.</summary>
    internal bool Pooled => Normals.IsEmpty && Skin == null && VertexCount <= MostPooledVertices;

    internal DeviceMesh? OnDevice { get; set; }

    Shape Is
    {
        get
        {
            if (arriving != null)
                (shape, arriving) = (arriving.Value, null);
            return shape;
        }
    }

    public ReadOnlySpan<Vector2> Uv(int channel) => CollectionsMarshal.AsSpan(channel == 0 ? Is.Uv0 : Is.Uv1);

    public ReadOnlySpan<int> Triangles(int part = 0) => part < PartCount ? CollectionsMarshal.AsSpan(Is.Parts[part]) : [];

    public void Clear()
    {
        Is.Vertices.Clear();
        Is.Normals?.Clear();
        Is.Colours?.Clear();
        Is.Uv0?.Clear();
        Is.Uv1?.Clear();
        Is.PartCount = 0;
        Bounds = default;
    }

    public void SetVertices(ReadOnlySpan<Vector3> points)
    {
        Fill(Is.Vertices, points);
        RecalculateBounds();
    }

    public void SetNormals(ReadOnlySpan<Vector3> directions) => Fill(Is.Normals ??= [], directions);

    public void SetColours(ReadOnlySpan<Colour> values) => Fill(Is.Colours ??= [], values);

    /// <param name="channel">0 or 1.</param>
    public void SetUv(int channel, ReadOnlySpan<Vector2> values) =>
        Fill(channel == 0 ? Is.Uv0 ??= [] : Is.Uv1 ??= [], values);

    public void SetTriangles(ReadOnlySpan<int> corners, int part = 0)
    {
        for (; PartCount <= part; Is.PartCount++)
        {
            if (PartCount == Is.Parts.Count)
                Is.Parts.Add([]);
            Is.Parts[PartCount].Clear();
        }

        Fill(Is.Parts[part], corners[..(corners.Length / 3 * 3)]);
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
        CollectionsMarshal.SetCount(Is.Normals ??= [], VertexCount);
        var points = Vertices;
        var sums = CollectionsMarshal.AsSpan(Is.Normals);
        sums.Clear();
        for (var part = 0; part < PartCount; part++)
        {
            var corners = CanDraw(part) ? Triangles(part) : [];
            for (var i = 0; i < corners.Length; i += 3)
            {
                var first = points[corners[i]];
                var face = Vector3.Cross(points[corners[i + 1]] - first, points[corners[i + 2]] - first);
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
        Is.Vertices.EnsureCapacity(vertexCount);
        (Is.Uv0 ??= []).EnsureCapacity(vertexCount);
        (Is.Colours ??= []).EnsureCapacity(vertexCount);
        if (Is.Parts.Count == 0)
            Is.Parts.Add([]);
        Is.Parts[0].EnsureCapacity(cornerCount);
    }

    /// <summary>Whether the part has triangles, and only such whose vertices exist.</summary>
    internal bool CanDraw(int part)
    {
        var corners = Triangles(part);
        if (corners.IsEmpty || VertexCount == 0 || (Skin != null && Skin.Weights.Length != VertexCount))
            return false;
        if (!corners.ContainsAnyExceptInRange(0, VertexCount - 1))
            return true;

        if (!warned)
            Log.Warn($"{this}: a triangle names a vertex that is not among its {VertexCount}.");
        warned = true;
        return false;
    }

    /// <summary>Channels that are shorter than the vertices give white and zeros.</summary>
    internal (Vector4 Colour, Vector4 Uv) Surface(int vertex)
    {
        var (uv0, uv1, colours) = (Is.Uv0, Is.Uv1, Is.Colours);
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

    sealed class Shape
    {
        public List<Vector3> Vertices { get; } = [];

        public List<List<int>> Parts { get; } = [];

        /// <summary>Lists beyond these wait to be filled again.</summary>
        public int PartCount { get; set; }

        public List<Vector3>? Normals { get; set; }

        public List<Colour>? Colours { get; set; }

        public List<Vector2>? Uv0 { get; set; }

        public List<Vector2>? Uv1 { get; set; }

        public Box Bounds { get; set; }

        public MeshSkin? Skin { get; set; }
    }
}
