using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>
/// A buffer that is filled anew for each draw. It is always handed the same length, if it can be: drivers then swap
/// in memory that they have ready, where another length makes them build a new buffer.
/// </summary>
sealed class StreamBuffer(GraphicsDevice device, GLEnum kind, uint handle)
{
    const int MostWaste = 16;

    /// <summary>Software drivers compile shaders again for a buffer of bones below 256 bytes.</summary>
    const int LeastLength = 20;

    int length;

    public uint Handle => handle;

    /// <summary>Binds the buffer, fills it with the values, and empties their list.</summary>
    public void Take<T>(List<T> values) where T : unmanaged
    {
        if (values.Count > length || Math.Max(values.Count, LeastLength) * MostWaste < length)
            length = Math.Max(values.Count + values.Count / 4, LeastLength);

        CollectionsMarshal.SetCount(values, length);
        device.Fill<T>(kind, handle, CollectionsMarshal.AsSpan(values));
        values.Clear();
    }
}
