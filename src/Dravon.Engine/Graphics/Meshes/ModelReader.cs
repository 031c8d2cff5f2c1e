using SharpGLTF.Schema2;
using SharpGLTF.Validation;
using FileMesh = SharpGLTF.Schema2.Mesh;

namespace Dravon.Engine;

/// <summary>
/// Turns a model file into a template with a renderer for each of its meshes. The file's world is right-handed,
/// so x is mirrored and the corners of each triangle change their order.
/// </summary>
sealed partial class ModelReader(ContentFile file)
{
    const string CoarseSuffix = "_low";

    static readonly Matrix4x4 Mirror = Matrix4x4.CreateScale(-1, 1, 1);

    readonly Dictionary<Node, SceneObject> objects = [];
    readonly Dictionary<FileMesh, Mesh> meshes = [];

    public static Vector3 Turn(Vector3 v) => new(-v.X, v.Y, v.Z);

    public static Quaternion Turn(Quaternion q) => new(q.X, -q.Y, -q.Z, q.W);

    public SceneObject Read()
    {
        try
        {
            return Build(ModelRoot.ParseGLB(file.Bytes, new ReadSettings { Validation = ValidationMode.Skip }));
        }
        catch (Exception e)
        {
            // Without validation, which takes ten times as long, a damaged file can fail in any way.
            file.Error($"it is no model: {e.Message}");
            file.Parts.Clear();
            return StandIn.Model(file.Path);
        }
    }

    static Material MaterialOf(MeshPrimitive part, bool skinned) =>
        (part.Material?.Name is { } name ? Packaged.Find<Material>(name) : null).Alive
        ?? Packaged.Load<Material>(skinned ? "shaders/materials/Figure.mat" : "shaders/materials/World.mat").Alive
        ?? BuiltInMaterials.StandIn;

    static Mesh ReadMesh(FileMesh source, Skin? skin)
    {
        var count = source.Primitives.Sum(part => part.GetVertexAccessor("POSITION").Count);
        List<Vector3> points = new(count), normals = new(count);
        List<Colour> colours = new(count);
        List<Vector2> uvs = new(count);
        List<BoneWeights> weights = new(skin == null ? 0 : count);
        var mesh = new Mesh { Name = source.Name ?? "" };
        foreach (var part in source.Primitives)
        {
            var (first, positions) = (points.Count, part.GetVertexAccessor("POSITION").AsVector3Array());
            var directions = part.GetVertexAccessor("NORMAL")?.AsVector3Array();
            var paint = part.GetVertexAccessor("COLOR_0")?.AsColorArray();
            var places = part.GetVertexAccessor("TEXCOORD_0")?.AsVector2Array();
            var bones = part.GetVertexAccessor("JOINTS_0")?.AsVector4Array();
            var shares = part.GetVertexAccessor("WEIGHTS_0")?.AsVector4Array();
            for (var i = 0; i < positions.Count; i++)
            {
                points.Add(Turn(positions[i]));
                colours.Add(paint?[i] ?? Vector4.One);
                if (directions != null)
                    normals.Add(Turn(directions[i]));
                if (places != null)
                    uvs.Add(new Vector2(places[i].X, 1 - places[i].Y));
                if (skin != null)
                    weights.Add(new BoneWeights(bones?[i] ?? default, shares?[i] ?? Vector4.UnitX));
            }

            List<int> corners = new(part.IndexAccessor?.Count ?? positions.Count);
            foreach (var (a, b, c) in part.GetTriangleIndices())
            {
                corners.Add(first + a);
                corners.Add(first + c);
                corners.Add(first + b);
            }

            mesh.SetTriangles([.. corners], mesh.PartCount);
        }

        mesh.SetVertices([.. points]);
        mesh.SetColours([.. colours]);
        mesh.SetUv(0, [.. uvs]);
        mesh.SetNormals([.. normals]);
        if (normals.Count != points.Count)
            mesh.RecalculateNormals();
        if (skin != null)
        {
            var joints = Enumerable.Range(0, skin.JointsCount).Select(skin.GetJoint).ToList();
            mesh.Skin = new MeshSkin([.. joints.Select(joint => joint.Joint.Name)],
                [.. joints.Select(joint => Mirror * joint.InverseBindMatrix * Mirror)], [.. weights], mesh.Vertices);
        }

        return mesh;
    }

    /// <summary>A file with one top node is that node; several get a root above them.</summary>
    SceneObject Build(ModelRoot model)
    {
        var tops = (model.DefaultScene ?? model.LogicalScenes[0]).VisualChildren.ToList();
        var root = tops is [{ IsSkinJoint: false } only] ? BuildNode(only, null) : SceneObject.NewTemplate(file.Name);
        root.Name = file.Name;
        foreach (var top in tops.Where(top => !objects.ContainsKey(top)))
            BuildNode(top, root);

        foreach (var (node, host) in objects.Where(pair => pair.Key.Mesh != null))
            AddRenderer(node, host);
        FindCoarseTwins();
        AddClips(model, root);
        return root;
    }

    SceneObject BuildNode(Node node, SceneObject? parent)
    {
        var host = SceneObject.NewTemplate(node.Name ?? $"Node{node.LogicalIndex}", parent);
        objects.Add(node, host);
        var place = node.LocalTransform.GetDecomposed();
        host.Transform.SetLocal(Turn(place.Translation), Turn(place.Rotation), place.Scale);
        foreach (var child in node.VisualChildren)
            BuildNode(child, host);
        return host;
    }

    void AddRenderer(Node node, SceneObject host)
    {
        if (!meshes.TryGetValue(node.Mesh, out var mesh))
            file.Parts.Add(mesh = meshes[node.Mesh] = ReadMesh(node.Mesh, node.Skin));

        Material?[] materials = [.. node.Mesh.Primitives.Select(part => MaterialOf(part, node.Skin != null))];
        if (node.Skin == null)
        {
            host.Add<MeshHolder>().SharedMesh = mesh;
            host.Add<MeshRenderer>().SharedMaterials = materials;
            return;
        }

        var skinned = host.Add<SkinnedRenderer>();
        skinned.Mesh = mesh;
        skinned.SharedMaterials = materials;
        skinned.Bones = [.. node.Skin.Joints.Select(joint => objects[joint].Transform)];
        skinned.RootBone = skinned.Bones[0];
    }

    /// <summary>The twin's file is read only when a picture first wants it.</summary>
    void FindCoarseTwins()
    {
        var twin = file.Path[..^".glb".Length] + CoarseSuffix + ".glb";
        if (!Packaged.Exists(twin))
            return;

        foreach (var mesh in meshes.Values)
            mesh.CoarsePath = $"{twin}#{mesh.Name}";
    }
}
