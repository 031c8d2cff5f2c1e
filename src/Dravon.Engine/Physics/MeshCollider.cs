using System.Runtime.CompilerServices;

namespace Dravon.Engine;

/// <summary>
/// A mesh, solid from the front of its triangles; or its hull, if it is convex or its body moves freely.
/// </summary>
public sealed class MeshCollider : Collider
{
    static readonly ConditionalWeakTable<Mesh, Tuple<int, TriangleTree>> Trees = [];

    (TriangleTree? Tree, Vector3 Scale, bool Hull) built;

    /// <summary>Without one it takes the mesh that its object shows.</summary>
    public Mesh? Mesh { get; set => Reshape(ref field, value); }

    public bool Convex { get; set => Reshape(ref field, value); }

    private protected override Vector3 Middle => built.Tree?.Middle ?? default;

    private protected override Solid? Shape(Solid? present, Vector3 scale)
    {
        var mesh = Mesh.Alive ?? Get<MeshHolder>().Alive?.SharedMesh;
        var tree = mesh == null ? null : TreeOf(mesh);
        var wanted = (tree, scale, Hull: Convex || Owner.Alive is { IsKinematic: false });
        if (wanted == built)
            return present;

        built = wanted;
        if (tree is not { Count: > 0 })
            return null;
        return wanted.Hull ? new HullSolid(this, tree, scale) : new MeshSolid(this, tree, scale);
    }

    static TriangleTree TreeOf(Mesh mesh)
    {
        if (Trees.TryGetValue(mesh, out var known) && known.Item1 == mesh.Version)
            return known.Item2;

        var tree = BuildTree(mesh);
        Trees.AddOrUpdate(mesh, new(mesh.Version, tree));
        return tree;
    }

    /// <summary>Apart, because its lambda costs an object even where the tree is known.</summary>
    static TriangleTree BuildTree(Mesh mesh) =>
        new([.. mesh.Vertices], Enumerable.Range(0, mesh.PartCount).SelectMany(part => mesh.Triangles(part).ToArray()));
}
