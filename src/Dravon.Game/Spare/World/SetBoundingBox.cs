namespace Dravon;

/// <summary>Gives its mesh other bounds, for one that a shader moves. All who share the mesh get them.</summary>
public sealed class SetBoundingBox : Script
{
    /// <summary>The whole size of the box.</summary>
    public Vector3 Extents = new(5);

    protected override void OnStarted() =>
        Get<MeshHolder>().Alive?.SharedMesh.Alive?.Bounds = new Box(Vector3.Zero, Extents);
}
