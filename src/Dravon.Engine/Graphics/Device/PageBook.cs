using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>
/// Atlas pages of one shape as the layers of one texture, so that turning the page does not end a draw.
/// </summary>
sealed unsafe class PageBook(GraphicsDevice device, int width, int height, bool mipmaps)
{
    const GLEnum Kind = GLEnum.Texture2DArray;

    readonly DeviceObject texture = device.NewTexture(Kind, Wrap.Clamp, mipmaps);
    readonly Stack<int> free = [];
    int layers;

    public uint Handle => texture.Handle;

    /// <returns>A lease on a layer, whose number is its handle.</returns>
    public DeviceObject Add(byte[][] levels)
    {
        device.EditTexture(Kind, Handle);
        if (free.Count == 0)
            Grow(levels.Length);

        var layer = free.Pop();
        for (var level = 0; level < levels.Length; level++)
            Upload(level, layer, 1, levels[level]);
        return new DeviceObject(device, (uint)layer, () => free.Push(layer));
    }

    (uint Width, uint Height) SizeOf(int level) =>
        ((uint)Math.Max(width >> level, 1), (uint)Math.Max(height >> level, 1));

    void Upload(int level, int firstLayer, int count, byte[] pixels)
    {
        var (w, h) = SizeOf(level);
        fixed (byte* first = pixels)
        {
            device.Gl.TexSubImage3D(Kind, level, 0, 0, firstLayer, w, h, (uint)count, GLEnum.Rgba, GLEnum.UnsignedByte,
                first);
        }
    }

    /// <summary>A texture cannot grow: its pages are read out and put into a thicker one.</summary>
    void Grow(int levelCount)
    {
        var kept = new byte[levelCount][];
        for (var level = 0; level < levelCount && layers > 0; level++)
        {
            kept[level] =
                GC.AllocateUninitializedArray<byte>((int)(SizeOf(level).Width * SizeOf(level).Height) * layers * 4);
            fixed (byte* first = kept[level])
                device.Gl.GetTexImage(Kind, level, GLEnum.Rgba, GLEnum.UnsignedByte, first);
        }

        var more = layers + 1 + layers / 2;
        for (var level = 0; level < levelCount; level++)
        {
            var (w, h) = SizeOf(level);
            device.Gl.TexImage3D(Kind, level, (int)GLEnum.Rgba8, w, h, (uint)more, 0, GLEnum.Rgba, GLEnum.UnsignedByte,
                null);
        }

        for (var level = 0; level < levelCount && layers > 0; level++)
            Upload(level, 0, layers, kept[level]);
        while (layers < more)
            free.Push(layers++);
    }
}
