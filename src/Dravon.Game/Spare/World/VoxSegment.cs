using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>A block of voxels that shows its surface as one mesh, with a decoration on each outer voxel.</summary>
public sealed class VoxSegment : Script
{
    /// <summary>
    /// For each face in the order of its bit: the neighbour beyond it, and the corners of its triangles.
    /// </summary>
    /// <remarks>The bits 1, 2 and 4 of a corner's number say whether it lies at the far side in x, y and z.</remarks>
    static readonly (int X, int Y, int Z, int[] Corners)[] Faces =
    [
        (1, 0, 0, [1, 3, 5, 5, 3, 7]),
        (-1, 0, 0, [0, 4, 2, 2, 4, 6]),
        (0, 1, 0, [2, 6, 3, 6, 7, 3]),
        (0, -1, 0, [0, 1, 4, 4, 1, 5]),
        (0, 0, 1, [4, 5, 6, 6, 5, 7]),
        (0, 0, -1, [0, 2, 1, 1, 2, 3]),
    ];

    /// <summary>The frequencies of the waves along x and z.</summary>
    public float A = 0.3f, B = 0.2f;

    /// <summary>The heights of those two waves, and of their product.</summary>
    public float Aamp = 0.1f, Bamp = 0.07f, Camp = 0.01f;

    /// <summary>Their speeds.</summary>
    public float At = 1.5f, Bt = 2;

    /// <summary>The level of calm water. Like the heights it is a share of the block's depth.</summary>
    public float D = 0.15f;

    /// <summary>The decorations, from that of kind 1 on.</summary>
    public List<SceneObject?> Prefabs = [];

    public Transform? PoolTransform;
    public MeshHolder? MeshFilter;

    readonly Dictionary<int, SceneObject> objects = [];
    readonly Queue<SceneObject> pool = [];
    readonly Dictionary<int, int> vertexLookup = [];
    readonly List<Vector3> verticies = [];
    readonly List<int> tris = [];

    /// <summary>The kind at each corner of the lattice; 0 is empty.</summary>
    byte[] data = [];

    int sizeX, sizeY, sizeZ, yMul, zMul;

    protected override void OnCreated()
    {
        Init(40, 20, 40);
        CreateObjects();
    }

    /// <summary>Makes it a ball that fits the size.</summary>
    public void Init(int x, int y, int z)
    {
        Resize(x, y, z);
        SetSphere(Math.Min(x, Math.Min(y, z)) / 2, x / 2, y / 2, z / 2);
        Bake();
    }

    /// <summary>Also empties it.</summary>
    public void Resize(int x, int y, int z)
    {
        ClearObjects();
        (sizeX, sizeY, sizeZ, yMul, zMul) = (x, y, z, x + 1, (x + 1) * (y + 1));
        data = new byte[zMul * (z + 1)];
    }

    public void SetSphere(int r, int mx, int my, int mz)
    {
        foreach (var (x, y, z) in Voxels())
            Fill(x, y, z, (x - mx) * (x - mx) + (y - my) * (y - my) + (z - mz) * (z - mz) < r * r);
    }

    public void SetWave(float t)
    {
        foreach (var (x, y, z) in Voxels())
        {
            var (along, across) = (MathF.Sin(At * t + x * A), MathF.Sin(Bt * t + z * B));
            Fill(x, y, z, y < (int)((D + Aamp * along + Bamp * across + Camp * across * along) * sizeZ));
        }
    }

    public int Idx(int x, int y, int z) => x + y * yMul + z * zMul;

    public void Set(int x, int y, int z, byte c) => data[Idx(x, y, z)] = c;

    public byte Get(int idx) => data[idx];

    public byte Get(int x, int y, int z) => data[Idx(x, y, z)];

    /// <summary>What lies outside the block is empty.</summary>
    public byte GetSafe(int x, int y, int z) =>
        (uint)x < sizeX && (uint)y < sizeY && (uint)z < sizeZ ? Get(x, y, z) : default;

    /// <returns>The voxel's kind, or 0 if it is buried.</returns>
    public byte IsEdge(int x, int y, int z) => GetFaces(x, y, z) > 0 ? Get(x, y, z) : default;

    /// <returns>A bit for each open face: +x, -x, +y, -y, +z, -z.</returns>
    public int GetFaces(int x, int y, int z)
    {
        if (GetSafe(x, y, z) == 0)
            return 0;

        var open = 0;
        for (var i = 0; i < Faces.Length; i++)
            open |= GetSafe(x + Faces[i].X, y + Faces[i].Y, z + Faces[i].Z) == 0 ? 1 << i : 0;
        return open;
    }

    public void Bake()
    {
        vertexLookup.Clear();
        tris.Clear();
        verticies.Clear();
        foreach (var (x, y, z) in Voxels())
            AddOpenFaces(x, y, z);

        if (MeshFilter == null)
            return;

        var mesh = MeshFilter.Mesh.Alive ?? (MeshFilter.Mesh = new Mesh());
        mesh.Clear();
        mesh.SetVertices(CollectionsMarshal.AsSpan(verticies));
        mesh.SetUv(0, new Vector2[verticies.Count]);
        mesh.SetTriangles(CollectionsMarshal.AsSpan(tris));
        mesh.RecalculateBounds();
        mesh.RecalculateNormals();
    }

    public void CreateObjects()
    {
        ClearObjects();
        foreach (var (x, y, z) in Voxels())
        {
            if (DecorationOf(x, y, z).Alive is { } template)
                Place(template.Copy(), x, y, z);
        }
    }

    /// <summary>Decorations that were set aside are used first, whatever their kind.</summary>
    public void RefreshObjects()
    {
        foreach (var (x, y, z) in Voxels())
        {
            var (template, placed) = (DecorationOf(x, y, z), objects.GetValueOrDefault(Idx(x, y, z)));
            if (template != null && placed == null)
            {
                Place(pool.TryDequeue(out var spare) && spare != null ? spare : template.Copy(), x, y, z);
            }
            else if (template == null && placed != null)
            {
                pool.Enqueue(placed);
                placed.Transform.SetParent(PoolTransform);
                objects.Remove(Idx(x, y, z));
            }
        }
    }

    public void ClearObjects()
    {
        foreach (var placed in objects.Values)
            Destroy(placed);
        objects.Clear();
    }

    IEnumerable<(int X, int Y, int Z)> Voxels() =>
        from x in Enumerable.Range(0, sizeX)
        from y in Enumerable.Range(0, sizeY)
        from z in Enumerable.Range(0, sizeZ)
        select (x, y, z);

    void Fill(int x, int y, int z, bool solid) => Set(x, y, z, solid ? (byte)1 : default);

    void AddOpenFaces(int x, int y, int z)
    {
        var open = GetFaces(x, y, z);
        for (var face = 0; face < Faces.Length; face++)
        {
            if ((open & 1 << face) == 0)
                continue;

            foreach (var corner in Faces[face].Corners)
            {
                var (cx, cy, cz) = (x + (corner & 1), y + (corner >> 1 & 1), z + (corner >> 2));
                AddTriVertex(Idx(cx, cy, cz), new(cx, cy, cz));
            }
        }
    }

    void AddTriVertex(int idx, Vector3 v)
    {
        if (vertexLookup.TryAdd(idx, verticies.Count))
            verticies.Add(v);
        tris.Add(vertexLookup[idx]);
    }

    SceneObject? DecorationOf(int x, int y, int z) => Prefabs.ElementAtOrDefault(IsEdge(x, y, z) - 1);

    void Place(SceneObject decoration, int x, int y, int z)
    {
        decoration.Transform.SetParent(Transform);
        decoration.Transform.Position = Transform.Position + new Vector3(x, y, z);
        decoration.Transform.Rotation = Transform.Rotation;
        objects[Idx(x, y, z)] = decoration;
    }
}
