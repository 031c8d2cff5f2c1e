namespace Dravon.Engine;

[Flags]
enum RecordFlags
{
    None = 0,
    Prepares = 1,
    InWorld = 2,
    Skinned = 4,
    Pooled = 8,
    Lit = 16,
    Seen = 32,
    Casts = 64,
    SeeThrough = 128,
    HasCoarse = 256,

    // These two go into a solid thing's key as they are, between its mesh and its distance.
    Mirrored = 1 << 12,

    /// <summary>The present camera takes the mesh's coarse twin.</summary>
    Coarse = 1 << 13,
}

/// <summary>One material of one renderer, with all that the drawer asks of it in every picture.</summary>
struct DrawRecord
{
    public Transform Transform;
    public Mesh? Mesh;
    public Material? Material;
    public int TransformVersion, AxesVersion, MeshVersion, MaterialVersion;

    /// <summary>What <see cref="DrawRecords.Changes"/> was when its mesh and material were looked at last.</summary>
    public int CheckedAt;

    public RecordFlags Flags;

    /// <summary>Its box in the world. The fourth numbers only make it quicker to write.</summary>
    public Vector4 Centre, Extents;

    /// <summary>From the object's place to that centre.</summary>
    public Vector4 Offset;

    /// <summary>Equal for records whose materials can share a draw.</summary>
    public ulong State;

    /// <summary>The bits of its sorting key that do not depend on the camera.</summary>
    public ulong Key;

    /// <summary>Where its corners lie in the pool, if that is still in the same round.</summary>
    public int PoolFirst, PoolCount, PoolRound;

    /// <summary>The step from which, unless it moves again, its shadow is kept instead of drawn.</summary>
    public int SettlesAt;

    public Renderer Renderer;
    public int Part;

    public readonly Box Bounds => new(Centre.AsVector3(), Extents.AsVector3() * 2);

    public readonly Mesh ShownMesh => Has(RecordFlags.Coarse) ? Mesh!.Coarse : Mesh!;

    public readonly bool Has(RecordFlags flag) => (Flags & flag) != 0;

    public void Set(RecordFlags flag, bool on) => Flags = on ? Flags | flag : Flags & ~flag;
}
