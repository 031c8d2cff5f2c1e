using System.Text.Json;

namespace Dravon.Engine;

/// <summary>
/// Turns a model file into a template with a renderer for each of its meshes. The file's world is right-handed,
/// so x is mirrored and the corners of each triangle change their order.
/// </summary>
sealed partial class ModelReader(ContentFile file)
{
    const string CoarseSuffix = "_low";
    const int Triangles = 4;

    static readonly Matrix4x4 Mirror = Matrix4x4.CreateScale(-1, 1, 1);

    /// <summary>
    /// By the file's mesh number, so nodes that name the same mesh share one. Its skin is that of
    /// the first such node.
    /// </summary>
    readonly Dictionary<int, Mesh> meshes = [];
    /// <summary>
    /// Null until Prepare has succeeded, which is also how Prepare knows that it is done.
    /// </summary>
    GlbFile? model;
    JsonElement[] nodes = [], skins = [], materials = [];
    /// <summary>
    /// By node number; nodes that the scene does not reach stay null.
    /// </summary>
    SceneObject?[] objects = [];

    public static Vector3 Turn(Vector3 v) => new(-v.X, v.Y, v.Z);

    /// <summary>
    /// Mirroring x keeps a turn about the x axis and reverses those about y and z, hence the two
    /// signs.
    /// </summary>
    public static Quaternion Turn(Quaternion q) => new(q.X, -q.Y, -q.Z, q.W);

    public SceneObject Read()
    {
        try
        {
            Prepare();
            return Build();
        }
        catch (Exception e)
        {
            // Nothing is checked before it is used, so a damaged file can fail in any way.
            file.Error($"it is no model: {e.Message}");
            file.Parts.Clear();
            return StandIn.Model(file.Path);
        }
    }

    /// <summary>Does what needs no other file. Any thread may call it before the reading.</summary>
    public void Prepare()
    {
        if (model != null)
            return;

        var opened = new GlbFile(file.Bytes);
        var description = opened.Description;
        (nodes, skins, materials) =
            (description.List("nodes"), description.List("skins"), description.List("materials"));
        // Clips take bone names and resting places from the nodes, so those must be set by now.
        clips = ReadClips(opened);
        // Set last: if anything above throws, Read tries again and reports the error itself.
        model = opened;
    }

    /// <summary>
    /// Objects, skins and clip tracks all take their names from here, so a nameless node is, say,
    /// Node7 in each of them.
    /// </summary>
    static string NameOf(JsonElement node, int index) => node.Text("name") ?? $"Node{index}";

    /// <summary>
    /// Still in the file's own space; callers apply Turn.
    /// </summary>
    static (Vector3 Position, Quaternion Rotation, Vector3 Scale) PlaceOf(JsonElement node) =>
    (
        node.Floats("translation", 3) is { } place ? new Vector3(place) : Vector3.Zero,
        node.Floats("rotation", 4) is [var x, var y, var z, var w] ? new Quaternion(x, y, z, w) : Quaternion.Identity,
        node.Floats("scale", 3) is { } size ? new Vector3(size) : Vector3.One
    );

    /// <summary>A file with one top node is that node; several get a root above them.</summary>
    SceneObject Build()
    {
        var description = model!.Description;
        objects = new SceneObject?[nodes.Length];
        var joints = skins.SelectMany(skin => skin.Numbers("joints")).ToHashSet();
        var tops = description.List("scenes")[description.Number("scene") ?? 0].Numbers("nodes");
        // The root is renamed after the file, so a lone top node that is also a joint gets a root
        // above it and keeps its bone name.
        var root = tops is [var only] && !joints.Contains(only)
            ? BuildNode(only, null)
            : SceneObject.NewTemplate(file.Name);
        root.Name = file.Name;
        // The test runs as the loop goes, so it skips the node that became the root and those
        // already built as children.
        foreach (var top in tops.Where(top => objects[top] == null))
            BuildNode(top, root);

        var shapes = description.List("meshes");
        // Only now, because a skin may name any node as a bone, even one built after its own.
        for (var i = 0; i < nodes.Length; i++)
        {
            if (objects[i].Alive is { } host && nodes[i].Number("mesh") is { } shape)
                AddRenderer(host, shapes[shape], shape, nodes[i].Number("skin") is { } skin ? skins[skin] : null);
        }

        FindCoarseTwins();
        file.Parts.AddRange(clips);
        // The table keeps the clips alive for as long as the root is.
        ClipsOfTemplate.Add(root, clips);
        return root;
    }

    SceneObject BuildNode(int index, SceneObject? parent)
    {
        // The object is stored before its children are built, so a node that is its own descendant
        // ends here too, not in endless recursion.
        if (objects[index] != null)
            throw new InvalidDataException($"node {index} hangs in two places");

        var host = objects[index] = SceneObject.NewTemplate(NameOf(nodes[index], index), parent);
        var (position, rotation, scale) = PlaceOf(nodes[index]);
        // Scale stays as it is, since mirroring it on both sides cancels out.
        host.Transform.SetLocal(Turn(position), Turn(rotation), scale);
        foreach (var child in nodes[index].Numbers("children"))
            BuildNode(child, host);
        return host;
    }

    void AddRenderer(SceneObject host, JsonElement shape, int index, JsonElement? skin)
    {
        var parts = shape.List("primitives");
        if (!meshes.TryGetValue(index, out var mesh))
            file.Parts.Add(mesh = meshes[index] = MakeMesh(shape.Text("name") ?? "", parts, skin));

        // One for each primitive, in the order in which ReadMesh adds the parts.
        var looks = Array.ConvertAll(parts, part => (Material?)MaterialOf(part, skin != null));
        if (skin is not { } bones)
        {
            host.Add<MeshHolder>().SharedMesh = mesh;
            host.Add<MeshRenderer>().SharedMaterials = looks;
            return;
        }

        var skinned = host.Add<SkinnedRenderer>();
        skinned.Mesh = mesh;
        skinned.SharedMaterials = looks;
        // The same order as the bone names in ReadSkin, which the numbers in the weights count by.
        // A joint outside the scene has no object and fails the whole model.
        skinned.Bones = Array.ConvertAll(bones.Numbers("joints"), joint => objects[joint]!.Transform);
        skinned.RootBone = skinned.Bones[0];
    }

    /// <summary>
    /// The file contributes only a material's name. The first that exists wins: the one of that
    /// name, the default for figures or for the world, the built-in one.
    /// </summary>
    Material MaterialOf(JsonElement part, bool skinned) =>
        (part.Number("material") is { } index && materials[index].Text("name") is { } name
            ? Packaged.Find<Material>(name)
            : null).Alive
        ?? Packaged.Load<Material>(skinned ? "shaders/materials/Figure.mat" : "shaders/materials/World.mat").Alive
        ?? BuiltInMaterials.StandIn;

    /// <summary>Where steps are to stay short, another core reads what the file holds.</summary>
    Mesh MakeMesh(string name, JsonElement[] parts, JsonElement? skin)
    {
        if (!GameLoop.EvensSteps)
            return ReadMesh(name, parts, skin);

        return new Mesh(name, () =>
        {
            // This runs outside the try of Read. Uncaught, an error would be thrown on a pool
            // thread and again at whoever asks for the shape; here it costs only this mesh, which
            // becomes a cube.
            try
            {
                return ReadMesh(name, parts, skin);
            }
            catch (Exception e)
            {
                file.Error($"its mesh {name} is damaged: {e.Message}");
                return StandIn.Cube();
            }
        });
    }

    /// <summary>
    /// May run on another core, so it uses only its arguments and the model and nodes, which stay
    /// as Prepare left them.
    /// </summary>
    Mesh ReadMesh(string name, JsonElement[] parts, JsonElement? skin)
    {
        var mesh = new Mesh { Name = name };
        var points = Channel<Vector3>(parts, "POSITION");
        foreach (ref var point in points.AsSpan())
            point = Turn(point);
        mesh.SetVertices(points);

        var normals = Channel<Vector3>(parts, "NORMAL");
        foreach (ref var normal in normals.AsSpan())
            normal = Turn(normal);
        mesh.SetNormals(normals);

        var uvs = Channel<Vector2>(parts, "TEXCOORD_0");
        // The file counts v from the top: 0.25 becomes 0.75.
        foreach (ref var uv in uvs.AsSpan())
            uv.Y = 1 - uv.Y;
        mesh.SetUv(0, uvs);
        mesh.SetColours(Channel<Colour>(parts, "COLOR_0"));

        // All parts share one list of vertices, one part after the other. With parts of 100 and 50
        // vertices, corner 0 of the second becomes 100.
        var first = 0;
        foreach (var part in parts)
            mesh.SetTriangles(ReadTriangles(part, ref first), mesh.PartCount);
        // Has to follow the triangles, from which the normals are worked out.
        if (normals.Length != points.Length)
            mesh.RecalculateNormals();
        if (skin is { } bones)
            mesh.Skin = ReadSkin(bones, parts, points);
        return mesh;
    }

    /// <returns>A value for each vertex; none unless all parts have this channel.</returns>
    T[] Channel<T>(JsonElement[] parts, string name) where T : unmanaged
    {
        var channels = Array.ConvertAll(parts, part => part.GetProperty("attributes").Number(name));
        // If one part lacks the channel, the values of later parts would slide onto the wrong
        // vertices, so all go without.
        return channels switch
        {
            [{ } only] => model!.Read<T>(only),
            _ when channels.Contains(null) => [],
            _ => [.. channels.SelectMany(channel => model!.Read<T>(channel!.Value))],
        };
    }

    /// <param name="first">The number of the part's first vertex; comes back with that of the next part.</param>
    int[] ReadTriangles(JsonElement part, ref int first)
    {
        if ((part.Number("mode") ?? Triangles) != Triangles)
            throw new InvalidDataException("it is not made of triangles");

        var count = model!.CountOf(part.GetProperty("attributes").GetProperty("POSITION").GetInt32());
        // Without indices, each three vertices in a row are a triangle.
        int[] corners =
            part.Number("indices") is { } indices ? model!.ReadWhole(indices) : [.. Enumerable.Range(0, count)];
        for (var i = 0; i < corners.Length; i++)
            corners[i] += first;
        // Corners 0, 1, 2 become 0, 2, 1. One or two left over at the end are not swapped, and
        // SetTriangles drops them.
        for (var i = 0; i + 2 < corners.Length; i += 3)
            (corners[i + 1], corners[i + 2]) = (corners[i + 2], corners[i + 1]);
        first += count;
        return corners;
    }

    /// <summary>
    /// The points come in already mirrored. Each pose is therefore mirrored on both sides: back
    /// into the file's space, through the pose, and out again.
    /// </summary>
    MeshSkin ReadSkin(JsonElement skin, JsonElement[] parts, Vector3[] points)
    {
        var (bones, shares) = (Channel<Vector4>(parts, "JOINTS_0"), Channel<Vector4>(parts, "WEIGHTS_0"));
        // The file stores columns for column vectors and Matrix4x4 stores rows for row vectors, so
        // the numbers fit without transposing.
        var poses = model!.Read<Matrix4x4>(skin.GetProperty("inverseBindMatrices").GetInt32());
        return new MeshSkin(
            Array.ConvertAll(skin.Numbers("joints"), joint => NameOf(nodes[joint], joint)),
            Array.ConvertAll(poses, pose => Mirror * pose * Mirror),
            [.. bones.Zip(shares, (bone, share) => new BoneWeights(bone, share))], points);
    }

    /// <summary>The twin's file is read only when a picture first wants it.</summary>
    void FindCoarseTwins()
    {
        // The path must end in .glb, as four characters are cut off unseen: figure.glb leads to
        // figure_low.glb.
        var twin = file.Path[..^".glb".Length] + CoarseSuffix + ".glb";
        if (!Packaged.Exists(twin))
            return;

        // The twin's mesh is found by the same name; Mesh.Coarse turns it down if its parts or
        // bones differ.
        foreach (var mesh in meshes.Values)
            mesh.CoarsePath = $"{twin}#{mesh.Name}";
    }
}
