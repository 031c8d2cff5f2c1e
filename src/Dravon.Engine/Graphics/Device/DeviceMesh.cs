/*
 * Keeps a mesh's vertices, bone weights and triangle corners in device buffers, under one vertex
 * array that records how shaders read them. Drawing starts at the static Bind, which makes the
 * buffers on first use, refills them when the mesh's version has moved on, and hands over the
 * instances. The vertex array has to be bound before the uploads, since it records the attribute
 * and corner bindings made during them.
 */
using System.Buffers;
using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>A mesh in buffers of its own, from which any number of instances are drawn at once.</summary>
sealed unsafe class DeviceMesh : IDisposable
{
    readonly GraphicsDevice device;
    readonly DeviceObject array;
    readonly uint vertices, weights, corners;
    readonly StreamBuffer instances;
    readonly List<(int First, int Count)> parts = [];
    int version;

    DeviceMesh(GraphicsDevice device)
    {
        this.device = device;
        var (gl, handle) = (device.Gl, device.Gl.GenVertexArray());
        (vertices, weights, corners) = (gl.GenBuffer(), gl.GenBuffer(), gl.GenBuffer());
        instances = new StreamBuffer(device, GLEnum.ArrayBuffer, gl.GenBuffer());
        // The deleter is static and captures only the GL object and handles, so it does not keep
        // this mesh alive and its finalizer can still run.
        array = new DeviceObject(device, handle, Deleter(gl, handle, [vertices, weights, corners, instances.Handle]));

        device.BindVertexArray(handle);
        gl.BindBuffer(GLEnum.ArrayBuffer, vertices);
        // Each attribute keeps the buffer bound at this moment, so the vertex buffer must be bound
        // before these calls and the instance buffer only after them.
        device.Attribute(Prelude.Position, 3, sizeof(Vertex), 0);
        device.Attribute(Prelude.Normal, 3, sizeof(Vertex), 12);
        device.Attribute(Prelude.Colour, 4, sizeof(Vertex), 24);
        device.Attribute(Prelude.Uv, 4, sizeof(Vertex), 40);
        gl.BindBuffer(GLEnum.ArrayBuffer, instances.Handle);
        for (var row = 0; row < ObjectValues.Rows; row++)
        {
            device.Attribute(Prelude.FirstObjectRow + row, 4, sizeof(ObjectValues), row * sizeof(Vector4),
                perInstance: true);
        }
    }

    /// <summary>Binds the mesh, brought up to date, with these instances. Their list is emptied.</summary>
    /// <returns>Where the part's corners lie.</returns>
    public static (int First, int Count) Bind(GraphicsDevice device, Mesh mesh, int part, List<ObjectValues> instances)
    {
        // Handles mean nothing on another device, so a mesh last drawn there gets new buffers.
        if (mesh.OnDevice?.device != device)
            mesh.OnDevice = new DeviceMesh(device);

        var own = mesh.OnDevice;
        device.BindVertexArray(own.array.Handle);
        if (own.version != mesh.Version)
            own.Upload(mesh);
        own.instances.Take(instances);
        // A part beyond the list gives (0, 0), an empty range.
        return part < own.parts.Count ? own.parts[part] : default;
    }

    public void Dispose() => array.Dispose();

    static Action Deleter(GL gl, uint array, uint[] buffers) => () =>
    {
        gl.DeleteVertexArray(array);
        gl.DeleteBuffers(buffers);
    };

    void Upload(Mesh mesh)
    {
        version = mesh.Version;
        var usage = mesh.Dynamic ? GLEnum.StreamDraw : GLEnum.StaticDraw;
        // The rented array may be longer than asked for, hence the slice when filling.
        var packed = ArrayPool<Vertex>.Shared.Rent(mesh.VertexCount);
        for (var i = 0; i < mesh.VertexCount; i++)
        {
            var (colour, uv) = mesh.Surface(i);
            packed[i] =
                new Vertex(mesh.Vertices[i], i < mesh.Normals.Length ? mesh.Normals[i] : Vector3.UnitY, colour, uv);
        }

        device.Fill<Vertex>(GLEnum.ArrayBuffer, vertices, packed.AsSpan(0, mesh.VertexCount), usage);
        ArrayPool<Vertex>.Shared.Return(packed);

        if (mesh.Skin != null)
        {
            device.Fill<BoneWeights>(GLEnum.ArrayBuffer, weights, mesh.Skin.Weights, usage);
            device.Attribute(Prelude.Bones, 4, sizeof(BoneWeights), 0);
            device.Attribute(Prelude.Shares, 4, sizeof(BoneWeights), sizeof(Vector4));
        }

        UploadCorners(mesh, usage);
    }

    void UploadCorners(Mesh mesh, GLEnum usage)
    {
        parts.Clear();
        var total = 0;
        for (var part = 0; part < mesh.PartCount; part++)
        {
            // A part that cannot be drawn keeps its index with a count of 0: lengths 6, 3 (not
            // drawable) and 9 give (0, 6), (6, 0) and (6, 9), 15 corners in all.
            parts.Add((total, mesh.CanDraw(part) ? mesh.Triangles(part).Length : 0));
            total += parts[part].Count;
        }

        var all = ArrayPool<int>.Shared.Rent(total);
        for (var part = 0; part < mesh.PartCount; part++)
            mesh.Triangles(part)[..parts[part].Count].CopyTo(all.AsSpan(parts[part].First));
        device.Fill<int>(GLEnum.ElementArrayBuffer, corners, all.AsSpan(0, total), usage);
        ArrayPool<int>.Shared.Return(all);
    }

    /// <summary>
    /// Field order and sizes must match the constructor's byte offsets 0, 12, 24 and 40.
    /// </summary>
    readonly record struct Vertex(Vector3 Position, Vector3 Normal, Vector4 Colour, Vector4 Uv);
}
