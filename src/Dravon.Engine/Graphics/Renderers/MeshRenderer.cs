namespace Dravon.Engine;

/// <summary>Draws the mesh that the <see cref="MeshHolder"/> of its object holds.</summary>
public sealed class MeshRenderer : Renderer
{
    internal override Mesh? DrawnMesh => Get<MeshHolder>().Alive?.SharedMesh;
}
