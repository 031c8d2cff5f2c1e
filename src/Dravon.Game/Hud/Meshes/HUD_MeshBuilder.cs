namespace Dravon;

/// <summary>Gives its object a flat mesh of its own making, and frees it again.</summary>
public abstract class HUD_MeshBuilder : Script
{
    Mesh? mesh;

    protected override void OnDestroyed() => Destroy(mesh);

    protected void SetMesh(
        ReadOnlySpan<Vector3> vertices, ReadOnlySpan<Vector2> uvs, ReadOnlySpan<int> triangles, ReadOnlySpan<Colour> colours)
    {
        if (mesh == null)
            Host.GetOrAdd<MeshHolder>().SharedMesh = mesh = new Mesh { Dynamic = true };

        mesh.Clear();
        mesh.SetVertices(vertices);
        mesh.SetUv(0, uvs);
        mesh.SetColours(colours);
        mesh.SetTriangles(triangles);
        mesh.RecalculateBounds();
    }

    protected void SetMesh(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<Vector2> uvs, ReadOnlySpan<int> triangles, Colour colour) =>
        SetMesh(vertices, uvs, triangles, [.. Enumerable.Repeat(colour, vertices.Length)]);
}
