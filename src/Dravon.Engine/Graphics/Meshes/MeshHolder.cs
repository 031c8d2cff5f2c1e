namespace Dravon.Engine;

/// <summary>Holds the mesh that the <see cref="MeshRenderer"/> of its object draws.</summary>
public sealed class MeshHolder : Component
{
    Mesh? sharedMesh;
    Mesh? own;

    [AlsoNamed("mesh")]
    public Mesh? SharedMesh
    {
        get => sharedMesh;
        set
        {
            sharedMesh = value;
            TellRenderer();
        }
    }

    /// <summary>A mesh of its own: the first reading copies the shared one, or makes an empty one.</summary>
    [Runtime]
    public Mesh? Mesh
    {
        get
        {
            if (sharedMesh == null || sharedMesh != own)
                Mesh = sharedMesh == null ? new Mesh() : new Mesh(sharedMesh);
            return own;
        }
        set => SharedMesh = own = value;
    }

    protected override void OnCreated() => TellRenderer();

    protected override void OnDestroyed() => SharedMesh = null;

    void TellRenderer() => Get<MeshRenderer>().Alive?.Changed();
}
