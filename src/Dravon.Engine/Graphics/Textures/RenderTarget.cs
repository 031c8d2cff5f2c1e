using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>A texture that cameras draw into. It has a depth of its own and keeps alpha.</summary>
public sealed unsafe class RenderTarget(int width, int height, int samples = 1) : Texture(width, height)
{
    const int MostIdle = 6;

    static readonly List<RenderTarget> Idle = [];

    DeviceObject? texture, plain, sampled;
    bool unresolved;

    static RenderTarget() => GameLoop.OnReset(() =>
    {
        Idle.Clear();
        Active = null;
    });

    /// <summary>Where <see cref="Paint"/> paints instead of the picture.</summary>
    public static RenderTarget? Active { get; set; }

    /// <summary>Above 1, edges are smooth.</summary>
    public int Samples => samples;

    /// <summary>One that was returned, if there is one of this kind. What it shows is undefined.</summary>
    public static RenderTarget Borrow(int width, int height, int samples = 1)
    {
        for (var i = Idle.Count - 1; i >= 0; i--)
        {
            var idle = Idle[i];
            if (idle != null && (idle.Width, idle.Height, idle.Samples) == (width, height, samples))
            {
                Idle.RemoveAt(i);
                return idle;
            }
        }

        return new RenderTarget(width, height, samples);
    }

    /// <summary>The picture as it is drawn so far, in a borrowed target.</summary>
    public static RenderTarget Grab()
    {
        var copy = Borrow(Window.Width, Window.Height);
        Screen.Current?.CopyInto(copy);
        return copy;
    }

    public void Return()
    {
        if (Gone || Idle.Contains(this))
            return;

        Idle.Add(this);
        if (Idle.Count <= MostIdle)
            return;

        DestroyNow(Idle[0]);
        Idle.RemoveAt(0);
    }

    /// <summary>The framebuffer to draw into.</summary>
    internal uint Open(GraphicsDevice device)
    {
        Create(device);
        unresolved = sampled != null;
        return (sampled ?? plain)!.Handle;
    }

    internal override uint HandleOn(GraphicsDevice device)
    {
        Resolve(device);
        return texture!.Handle;
    }

    /// <returns>RGBA rows from the bottom; all clear without a device.</returns>
    internal byte[] ReadBack(RectInt part)
    {
        var rows = new byte[part.Width * part.Height * 4];
        if (GraphicsDevice.Current is not { } device)
            return rows;

        Resolve(device);
        device.Gl.BindFramebuffer(GLEnum.ReadFramebuffer, plain!.Handle);
        fixed (byte* first = rows)
        {
            device.Gl.ReadPixels(part.X, part.Y, (uint)part.Width, (uint)part.Height, GLEnum.Rgba, GLEnum.UnsignedByte,
                first);
        }
        return rows;
    }

    private protected override byte[] ReadableBytes() => ReadBack(new RectInt(0, 0, Width, Height));

    private protected override void LeaveDevice()
    {
        texture?.Dispose();
        plain?.Dispose();
        sampled?.Dispose();
        texture = plain = sampled = null;
    }

    void Resolve(GraphicsDevice device)
    {
        Create(device);
        var whole = new RectInt(0, 0, Width, Height);
        if (unresolved)
            device.Blit(sampled!.Handle, whole, plain!.Handle, whole, GLEnum.ColorBufferBit);
        unresolved = false;
    }

    void Create(GraphicsDevice device)
    {
        if (texture?.Device == device)
            return;

        texture = device.NewTexture(GLEnum.Texture2D, Wrap, mipmaps: false);
        device.Gl.TexImage2D(GLEnum.Texture2D, 0, (int)GLEnum.Rgba8, (uint)Width, (uint)Height, 0, GLEnum.Rgba,
            GLEnum.UnsignedByte, null);

        // Nearly every device has four samples, but not every one has two.
        plain = device.NewFramebuffer(Width, Height, texture.Handle, withDepth: samples <= 1, samples: 0);
        sampled = samples > 1 ? device.NewFramebuffer(Width, Height, colour: 0, withDepth: true, samples: 4) : null;
        unresolved = false;
    }
}
