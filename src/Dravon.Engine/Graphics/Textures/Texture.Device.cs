using Silk.NET.OpenGL;

namespace Dravon.Engine;

public partial class Texture
{
    const int SmallestPage = 256, LargePixels = 1 << 18;

    DeviceObject? onDevice, pageLease;
    Task<byte[][]>? decoding;
    RectInt stale;

    /// <summary>Large ones that were loaded while the player waits, and so are probably shown soon.</summary>
    internal static Queue<Texture> Expected { get; } = [];

    /// <summary>It looks like an atlas: pooled meshes show it as one layer among all those of its shape.</summary>
    internal bool IsPage => !Readable && Wrap == Wrap.Clamp && Format == PixelFormat.Rgba32
        && Math.Min(Width, Height) >= SmallestPage && int.IsPow2(Width) && int.IsPow2(Height);

    internal int PageShape => int.Log2(Width) << 8 | int.Log2(Height) << 1 | (Mipmaps ? 1 : 0);

    /// <summary>The device holds it under a name of its own, not as a page of a book.</summary>
    internal bool HasDeviceName => onDevice != null;

    int Halvings =>
        packed != null && Mipmaps ? Math.Clamp(Quality.MaxTextureHalving, 0, int.Log2(Math.Max(Width, Height))) : 0;

    /// <summary>Hands the device the next expected picture, so that no step has to when it is first shown.</summary>
    /// <returns>False if none is ready.</returns>
    internal static bool UploadExpected()
    {
        while (Expected.TryPeek(out var texture) && texture.decoding is not { IsCompleted: false })
        {
            Expected.Dequeue();
            if (texture.decoding == null || texture.IsPage)
                continue;

            texture.HandleOn(GraphicsDevice.Current!);
            return true;
        }

        return false;
    }

    /// <summary>Its name on the device, where it is then up to date.</summary>
    internal virtual unsafe uint HandleOn(GraphicsDevice device)
    {
        if (onDevice?.Device == device && stale.Width > 0 && !Mipmaps)
        {
            device.EditTexture(GLEnum.Texture2D, onDevice.Handle);
            device.Gl.PixelStore(GLEnum.UnpackRowLength, Width);
            fixed (byte* first = &pixels![(stale.Y * Width + stale.X) * PixelBytes])
            {
                device.Gl.TexSubImage2D(GLEnum.Texture2D, 0, stale.X, stale.Y, (uint)stale.Width, (uint)stale.Height,
                    PixelBytes == 1 ? GLEnum.Red : GLEnum.Rgba, GLEnum.UnsignedByte, first);
            }

            device.Gl.PixelStore(GLEnum.UnpackRowLength, 0);
        }
        else if (onDevice?.Device != device || stale.Width > 0)
        {
            onDevice?.Dispose();
            onDevice = device.NewTexture(GLEnum.Texture2D, Wrap, Mipmaps);
            Upload(device.Gl);
        }

        stale = default;
        return onDevice.Handle;
    }

    /// <summary>Its layer in the book of its shape.</summary>
    internal int LayerOn(GraphicsDevice device)
    {
        if (pageLease?.Device != device)
            pageLease = device.BookFor(this).Add(TakeLevels());
        return (int)pageLease.Handle;
    }

    private protected virtual void LeaveDevice()
    {
        onDevice?.Dispose();
        pageLease?.Dispose();
        onDevice = pageLease = null;
    }

    unsafe void Upload(GL gl)
    {
        var (levels, first) = (TakeLevels(), Halvings);
        for (var level = first; level < levels.Length; level++)
        {
            fixed (byte* bytes = levels[level])
            {
                gl.TexImage2D(GLEnum.Texture2D, level - first, (int)(PixelBytes == 1 ? GLEnum.R8 : GLEnum.Rgba8),
                    (uint)Math.Max(Width >> level, 1), (uint)Math.Max(Height >> level, 1), 0,
                    PixelBytes == 1 ? GLEnum.Red : GLEnum.Rgba, GLEnum.UnsignedByte, bytes);
            }
        }

        if (Format == PixelFormat.Alpha8)
            gl.TexParameter(GLEnum.Texture2D, GLEnum.TextureSwizzleRgba, [1, 1, 1, (int)GLEnum.Red]);
    }

    byte[][] TakeLevels()
    {
        var levels = decoding?.Result
            ?? MakeLevels(packed == null ? pixels ??= new byte[Width * Height * PixelBytes] : Unpack(packed), Mipmaps);
        decoding = null;
        return Mipmaps ? levels : [levels[0]];
    }

    byte[][] MakeLevels(byte[] largest, bool mipmaps)
    {
        if (packed != null)
            Mipmapper.Bleed(largest, Width, Height);
        return mipmaps ? Mipmapper.Chain(largest, Width, Height, PixelBytes) : [largest];
    }
}
