namespace Dravon.Engine;

/// <summary>A material as the drawer sees it. Materials with equal hashes can share a draw.</summary>
struct MaterialLook
{
    public ShaderSource Source;

    /// <summary>One bit for each of the shader's keywords.</summary>
    public int Keywords;

    public ulong Hash;

    /// <summary>The hash for pooled meshes, to which all pages of one shape are the same texture.</summary>
    public ulong PooledHash;

    /// <summary>The main texture, if pooled meshes show it as a page.</summary>
    public Texture? Page;

    public EachValues Each;
}
