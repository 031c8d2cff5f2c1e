/*
 * Turns models into instanced draws by filling two shared lists, one entry per object and three
 * rows per bone, which Flush then hands to the device. Draw fills them from the front of a draw
 * list, and the caller goes on behind the count it returns. DrawAlone fills them for one mesh,
 * part by part, and DrawNothing sends a throwaway mesh the same way.
 */
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>Draws all neighbours in a list that have the same mesh and material as instances of one draw.</summary>
sealed class ModelBatcher(GraphicsDevice device)
{
    /// <summary>
    /// One draw has a single shown mesh, mirroring and vertex source, so records that differ in any
    /// of these flags cannot share it.
    /// </summary>
    const RecordFlags Alike = RecordFlags.Mirrored | RecordFlags.Coarse | RecordFlags.Skinned;

    readonly StreamBuffer boneBuffer =
        new(device, GLEnum.TextureBuffer, device.NewTexelBuffer(GraphicsDevice.BonesUnit));
    readonly List<ObjectValues> instances = [];
    readonly List<Vector4> bones = [];

    /// <summary>Draws the first record of the list and those that can go with it.</summary>
    /// <param name="instead">A material for all of them, in the place of their own.</param>
    /// <returns>How many those were.</returns>
    public int Draw(ReadOnlySpan<DrawList.Entry> list, Material? instead = null)
    {
        var (records, values) = (DrawRecords.All, DrawRecords.Values);
        ref readonly var first = ref records[list[0].Slot];
        var anyMaterial = instead != null;
        foreach (var (_, slot) in list)
        {
            ref readonly var record = ref records[slot];
            // The first mismatch ends the run, so only neighbours are joined. The first record
            // matches itself, so at least one is taken and a caller's loop moves on.
            if (!ReferenceEquals(record.Mesh, first.Mesh) || record.Part != first.Part
                || ((record.Flags ^ first.Flags) & Alike) != 0 || (record.State != first.State && !anyMaterial))
                break;

            instances.Add(values[slot]);
            if (record.Has(RecordFlags.Skinned))
            {
                // Set before the pose is added: if the first pose has 30 rows, the second object
                // gets 30. The span reaches the list's own element, where the indexer would give a
                // copy.
                CollectionsMarshal.AsSpan(instances)[^1].Index = bones.Count;
                bones.AddRange(((SkinnedRenderer)record.Renderer).Pose);
            }
        }

        var material = instead.Alive ?? first.Material!;
        return Flush(first.ShownMesh, first.Part, material, material.Look.Source.State,
            first.Has(RecordFlags.Mirrored));
    }

    /// <summary>Draws a mesh that has no renderer.</summary>
    public void DrawAlone(Mesh mesh, in Matrix4x4 where, Material material, bool overEverything)
    {
        var values = new ObjectValues { Each = material.Look.Each, ReceivesShadows = 1 };
        values.Place(where);
        var state = material.Look.Source.State;
        if (overEverything)
            state = state with { DepthTest = false };

        for (var part = 0; part < mesh.PartCount; part++)
        {
            instances.Add(values);
            // Without a skin the comparison with null is false and no bones are added, so Flush
            // picks Instanced. Otherwise every bone gets the object's own placement.
            for (var bone = 0; bone < mesh.Skin?.BindPoses.Length; bone++)
                bones.AddRange([values.ToX, values.ToY, values.ToZ]);
            Flush(mesh, part, material, state, where.GetDeterminant() < 0);
        }
    }

    /// <summary>Draws a triangle without an area.</summary>
    public void DrawNothing(Material material, VertexSource vertices, bool overEverything)
    {
        var mesh = new Mesh();
        mesh.SetVertices([Vector3.Zero, Vector3.Zero, Vector3.Zero]);
        mesh.SetTriangles([0, 1, 2]);
        if (vertices != VertexSource.Instanced)
        {
            // Flush judges by the skin, so the weights must lead it to the wanted source: 1 and 0,
            // or 0.5 twice, both on bone 0.
            var share = vertices == VertexSource.OneBone ? 1 : 0.5f;
            var weights = new BoneWeights(Vector4.Zero, new Vector4(share, 1 - share, 0, 0));
            mesh.Skin = new MeshSkin([""], [Matrix4x4.Identity], [weights, weights, weights], mesh.Vertices);
        }

        DrawAlone(mesh, Matrix4x4.Identity, material, overEverything);
        EngineObject.DestroyNow(mesh);
    }

    int Flush(Mesh mesh, int part, Material material, DrawState state, bool mirrored)
    {
        var count = instances.Count;
        var vertices = bones.Count == 0 ? VertexSource.Instanced
            : mesh.Skin!.Rigid || Quality.SkinBones <= 1 ? VertexSource.OneBone
            : VertexSource.FourBones;
        var (firstCorner, corners) = DeviceMesh.Bind(device, mesh, part, instances);
        if (bones.Count > 0)
            boneBuffer.Take(bones);

        ref readonly var look = ref material.Look;
        var kind = new ProgramKind(vertices, look.Keywords, Ink: false, Quality.Software);
        device.Draw(material, kind, state, mirrored, firstCorner, corners, count);
        if (look.Source.Ink)
        {
            // The ink pass repeats the same corners and instances with front faces culled, leaving
            // the back faces.
            device.Draw(material, kind with { Ink = true }, state with { Cull = Culling.Front }, mirrored, firstCorner,
                corners, count);
        }

        return count;
    }
}
