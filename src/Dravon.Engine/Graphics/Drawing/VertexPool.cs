using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>
/// The vertices of all small meshes in one buffer, each with the number of its record. A mesh that moves or is tinted
/// costs only its record's values, and any choice of meshes is one draw. Meshes are appended when they are first
/// drawn after a change; when the buffer is full a new round begins, and all come again as they are needed.
/// </summary>
sealed unsafe class VertexPool
{
    const int FirstCapacity = 1 << 13, ShortestRoundSteps = 30;

    readonly GraphicsDevice device;
    readonly uint array, vertexBuffer, objectBuffer;
    readonly StreamBuffer cornerBuffer;
    readonly List<int> chosen = [];
    Vertex[] fresh = new Vertex[1024];
    int[] corners = new int[1024];
    int capacity, used, freshCount, cornerCount, objectCapacity, roundBegan;

    public VertexPool(GraphicsDevice device)
    {
        this.device = device;
        var gl = device.Gl;
        (array, vertexBuffer) = (gl.GenVertexArray(), gl.GenBuffer());
        cornerBuffer = new StreamBuffer(device, GLEnum.ElementArrayBuffer, gl.GenBuffer());
        objectBuffer = device.NewTexelBuffer(GraphicsDevice.ObjectsUnit);
        device.BindVertexArray(array);
        gl.BindBuffer(GLEnum.ArrayBuffer, vertexBuffer);
        device.Attribute(Prelude.Position, 3, sizeof(Vertex), 0);
        device.Attribute(Prelude.Record, 1, sizeof(Vertex), 12);
        device.Attribute(Prelude.Colour, 4, sizeof(Vertex), 16);
        device.Attribute(Prelude.Uv, 4, sizeof(Vertex), 32);
        BeginRound();
    }

    /// <summary>How many corners were chosen since the last <see cref="Upload"/>.</summary>
    public int Chosen => chosen.Count;

    /// <summary>What was admitted in another one lies there no longer.</summary>
    public int Round { get; private set; }

    /// <returns>False if there is no room for it in this round.</returns>
    public bool Admit(int slot, ref DrawRecord record) => record.PoolRound == Round || Append(slot, ref record);

    public void BeginRound()
    {
        if (capacity == 0 || Clock.Frame - roundBegan < ShortestRoundSteps)
            capacity = Math.Max(capacity * 2, FirstCapacity);

        (used, freshCount, cornerCount, roundBegan) = (0, 0, 0, Clock.Frame);
        Round++;
        device.Gl.BindBuffer(GLEnum.ArrayBuffer, vertexBuffer);
        device.Gl.BufferData(GLEnum.ArrayBuffer, (nuint)(capacity * sizeof(Vertex)), null, GLEnum.DynamicDraw);
    }

    /// <summary>Lines up corners of admitted records for drawing.</summary>
    public void Choose(int first, int count) => Choose(corners.AsSpan(first, count));

    public void Choose(ReadOnlySpan<int> vertices) => chosen.AddRange(vertices);

    /// <summary>Hands the device all that the chosen corners need, and binds it.</summary>
    public void Upload()
    {
        device.BindVertexArray(array);
        cornerBuffer.Take(chosen);
        if (freshCount > 0)
            device.Write<Vertex>(GLEnum.ArrayBuffer, vertexBuffer, used - freshCount, fresh.AsSpan(0, freshCount));

        var (values, first, last) = (DrawRecords.Values, DrawRecords.FirstChanged, DrawRecords.LastChanged);
        if (objectCapacity != values.Length)
            device.Fill<ObjectValues>(GLEnum.TextureBuffer, objectBuffer, values, GLEnum.DynamicDraw);
        else if (first <= last)
            device.Write<ObjectValues>(GLEnum.TextureBuffer, objectBuffer, first, values.AsSpan(first..(last + 1)));

        (DrawRecords.FirstChanged, DrawRecords.LastChanged) = (int.MaxValue, -1);
        (objectCapacity, freshCount) = (values.Length, 0);
    }

    static void Reserve<T>(ref T[] array, int length)
    {
        if (length > array.Length)
            Array.Resize(ref array, length * 2);
    }

    bool Append(int slot, ref DrawRecord record)
    {
        var mesh = record.Mesh!;
        var points = mesh.Vertices;
        var triangles = mesh.Triangles(record.Part);
        if (used + points.Length > capacity)
            return false;

        Reserve(ref fresh, freshCount + points.Length);
        for (var i = 0; i < points.Length; i++)
        {
            var (colour, uv) = mesh.Surface(i);
            fresh[freshCount++] = new Vertex(points[i], slot, colour, uv);
        }

        (record.PoolFirst, record.PoolCount, record.PoolRound) = (cornerCount, triangles.Length, Round);
        Reserve(ref corners, cornerCount + triangles.Length);
        foreach (var corner in triangles)
            corners[cornerCount++] = used + corner;
        used += points.Length;
        return true;
    }

    readonly record struct Vertex(Vector3 Position, float Record, Vector4 Colour, Vector4 Uv);
}
