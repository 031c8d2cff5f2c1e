using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>What a shader's texture shows while its material has none.</summary>
enum BuiltInTexture
{
    White,
    Black,
    Clear,
    Grey,
}

sealed unsafe partial class GraphicsDevice
{
    readonly Dictionary<(ShaderSource, ProgramKind), ShaderProgram> programs = [];
    readonly Dictionary<int, PageBook> books = [];
    readonly Texture?[] builtIn = new Texture?[4];
    Texture? noise;
    bool? anisotropy;

    public ProgramStore Stored => field ??= new ProgramStore(Gl, Name);

    public Texture Noise => noise = noise.Alive ?? NoiseTexture.Make();

    public Texture BuiltIn(BuiltInTexture which)
    {
        ref var texture = ref builtIn[(int)which];
        if (texture != null)
            return texture;

        ReadOnlySpan<Colour> colours = [Colour.White, Colour.Black, Colour.Clear, Colour.Grey];
        texture = new Texture(1, 1);
        texture.SetPixels([colours[(int)which]]);
        return texture;
    }

    /// <summary>
    /// Compiled at the first asking. One that fails is reported, and shows the stand-in from then on.
    /// </summary>
    public ShaderProgram ProgramFor(ShaderSource source, ProgramKind kind)
    {
        if (programs.TryGetValue((source, kind), out var found))
            return found;

        var standIn = BuiltInMaterials.StandIn.Shader.Source;
        return programs[(source, kind)] = ShaderProgram.Make(this, source, kind)
            ?? (source == standIn
                ? throw new IOException("The graphics driver compiles no shaders.")
                : ProgramFor(standIn, kind));
    }

    /// <summary>The next draws begin with new ones.</summary>
    public void ForgetPrograms() => programs.Clear();

    public PageBook BookFor(Texture page)
    {
        if (!books.TryGetValue(page.PageShape, out var book))
            books[page.PageShape] = book = new PageBook(this, page.Width, page.Height, page.Mipmaps);
        return book;
    }

    /// <summary>It is left bound for editing.</summary>
    public DeviceObject NewTexture(GLEnum kind, Wrap wrap, bool mipmaps)
    {
        var (gl, handle) = (Gl, Gl.GenTexture());
        EditTexture(kind, handle);

        // Reading two levels would double what a pixel of the interface costs a processor.
        var smaller = !mipmaps ? GLEnum.Linear : IsSoftware ? GLEnum.LinearMipmapNearest : GLEnum.LinearMipmapLinear;
        var edge = wrap == Wrap.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge;
        gl.TexParameter(kind, GLEnum.TextureMinFilter, (int)smaller);
        gl.TexParameter(kind, GLEnum.TextureWrapS, (int)edge);
        gl.TexParameter(kind, GLEnum.TextureWrapT, (int)edge);
        if (mipmaps && !IsSoftware)
        {
            gl.TexParameter(kind, GLEnum.TextureLodBias, -0.5f);
            if (Quality.Anisotropic && (anisotropy ??= gl.IsExtensionPresent("EXT_texture_filter_anisotropic")))
                gl.TexParameter(kind, GLEnum.TextureMaxAnisotropy, 4f);
        }

        return new DeviceObject(this, handle, () => gl.DeleteTexture(handle));
    }

    /// <summary>A buffer that shaders read as rows of four floats, bound to its unit for good.</summary>
    public uint NewTexelBuffer(int unit)
    {
        var buffer = Gl.GenBuffer();
        Fill(GLEnum.TextureBuffer, buffer, [Vector4.Zero]);
        BindTexture(unit, GLEnum.TextureBuffer, Gl.GenTexture());
        Gl.TexBuffer(GLEnum.TextureBuffer, GLEnum.Rgba32f, buffer);
        return buffer;
    }

    /// <param name="colour">The texture to draw into; with 0 it gets memory of its own.</param>
    /// <param name="samples">A device that cannot have so many gives what it has.</param>
    public DeviceObject NewFramebuffer(int width, int height, uint colour, bool withDepth, int samples)
    {
        var (gl, handle, drawnTo) = (Gl, Gl.GenFramebuffer(), framebuffer);
        BindFramebuffer(handle);
        if (colour != 0)
            gl.FramebufferTexture2D(GLEnum.DrawFramebuffer, GLEnum.ColorAttachment0, GLEnum.Texture2D, colour, 0);
        var colours = colour == 0 ? Attach(GLEnum.Rgba8, GLEnum.ColorAttachment0, width, height, samples) : 0;
        var depths = withDepth ? Attach(GLEnum.DepthComponent24, GLEnum.DepthAttachment, width, height, samples) : 0;
        Clear(Colour.Clear);
        BindFramebuffer(drawnTo);
        return new DeviceObject(this, handle, () =>
        {
            gl.DeleteFramebuffer(handle);
            gl.DeleteRenderbuffers([colours, depths]);
        });
    }

    /// <summary>
    /// A texture of depths that shaders compare with, and the framebuffer that draws into it. It begins empty.
    /// </summary>
    public (DeviceObject Texture, DeviceObject Framebuffer) NewDepthMap(int size)
    {
        const GLEnum Kind = GLEnum.Texture2D;
        var texture = NewTexture(Kind, Wrap.Clamp, mipmaps: false);
        Gl.TexImage2D(Kind, 0, (int)GLEnum.DepthComponent16, (uint)size, (uint)size, 0, GLEnum.DepthComponent,
            GLEnum.UnsignedShort, null);
        Gl.TexParameter(Kind, GLEnum.TextureCompareMode, (int)GLEnum.CompareRefToTexture);

        var (gl, handle) = (Gl, Gl.GenFramebuffer());
        BindFramebuffer(handle);
        gl.BindFramebuffer(GLEnum.ReadFramebuffer, handle);
        gl.FramebufferTexture2D(GLEnum.DrawFramebuffer, GLEnum.DepthAttachment, Kind, texture.Handle, 0);
        gl.DrawBuffer(GLEnum.None);
        gl.ReadBuffer(GLEnum.None);
        Clear(null);
        return (texture, new DeviceObject(this, handle, () => gl.DeleteFramebuffer(handle)));
    }

    uint Attach(GLEnum format, GLEnum attachment, int width, int height, int samples)
    {
        var buffer = Gl.GenRenderbuffer();
        Gl.BindRenderbuffer(GLEnum.Renderbuffer, buffer);
        Gl.RenderbufferStorageMultisample(
            GLEnum.Renderbuffer, (uint)Math.Min(samples, mostSamples), format, (uint)width, (uint)height);
        Gl.FramebufferRenderbuffer(GLEnum.DrawFramebuffer, attachment, GLEnum.Renderbuffer, buffer);
        return buffer;
    }
}
