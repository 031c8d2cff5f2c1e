namespace Dravon;

/// <summary>Gives its object a mesh of its own, so that changes to it reach nobody else.</summary>
public sealed class MeshOptimizer : Script
{
    protected override void OnStarted() => _ = Get<MeshHolder>().Alive?.Mesh;
}
