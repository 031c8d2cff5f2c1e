using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>The OpenGL context. It remembers what is set, so that nothing is set twice.</summary>
sealed unsafe partial class GraphicsDevice : IDisposable
{
    /// <summary>Texture units. Those below the first of these belong to materials.</summary>
    public const int ObjectsUnit = 8, BonesUnit = 9, ShadowUnit = 10, NoiseUnit = 11, EditUnit = 12;

    static readonly string[] SoftwareDrivers =
        ["llvmpipe", "softpipe", "SwiftShader", "GDI Generic", "Basic Render", "Software Renderer"];

    readonly ConcurrentQueue<Action> abandoned = new();
    readonly uint[] textures = new uint[EditUnit];
    readonly int mostSamples;
    uint program, vertexArray, framebuffer;
    int activeUnit;
    DrawState? state;
    bool mirrored;

    public GraphicsDevice(GL gl)
    {
        Gl = gl;
        Name = gl.GetStringS(GLEnum.Renderer);
        IsSoftware = Array.Exists(SoftwareDrivers, driver => Name.Contains(driver, StringComparison.OrdinalIgnoreCase));
        mostSamples = gl.GetInteger(GLEnum.MaxSamples);
        gl.FrontFace(GLEnum.CW);
        gl.DepthFunc(GLEnum.Lequal);
        gl.Disable(GLEnum.Dither);
        gl.PixelStore(GLEnum.UnpackAlignment, 1);
        Current = this;
    }

    /// <summary>Null in a headless run without pictures.</summary>
    public static GraphicsDevice? Current { get; private set; }

    public GL Gl { get; }

    public string Name { get; }

    public bool IsSoftware { get; }

    /// <summary>What is being drawn on.</summary>
    public Surface Surface { get; set; }

    /// <summary>Hears of each draw while somebody lists what there is to compile.</summary>
    public Action<ShaderVariant>? Drawn { get; set; }

    /// <summary>Counted since the device was opened.</summary>
    public long Draws { get; private set; }

    public long Triangles { get; private set; }

    /// <summary>All that is still on it goes with the context.</summary>
    public void Dispose() => Current = null;

    /// <summary>Any thread may call it.</summary>
    public void FreeLater(Action free) => abandoned.Enqueue(free);

    public void FreeAbandoned()
    {
        if (abandoned.IsEmpty)
            return;

        // The names will be given out again, so none of them may pass for bound.
        BindVertexArray(0);
        BindFramebuffer(0);
        Array.Clear(textures);
        while (abandoned.TryDequeue(out var free))
            free();
    }

    public void UseProgram(uint handle)
    {
        if (program != handle)
            Gl.UseProgram(program = handle);
    }

    public void BindVertexArray(uint handle)
    {
        if (vertexArray != handle)
            Gl.BindVertexArray(vertexArray = handle);
    }

    public void BindFramebuffer(uint handle)
    {
        if (framebuffer != handle)
            Gl.BindFramebuffer(GLEnum.DrawFramebuffer, framebuffer = handle);
    }

    public void BindTexture(int unit, GLEnum kind, uint handle)
    {
        if (textures[unit] == handle)
            return;

        Activate(unit);
        Gl.BindTexture(kind, textures[unit] = handle);
    }

    /// <summary>Binds it where no shader looks.</summary>
    public void EditTexture(GLEnum kind, uint handle)
    {
        Activate(EditUnit);
        Gl.BindTexture(kind, handle);
    }

    /// <summary>
    /// Gives a buffer new memory with these values, so that nobody waits for draws that still read the old.
    /// </summary>
    public void Fill<T>(GLEnum kind, uint buffer, ReadOnlySpan<T> values, GLEnum usage = GLEnum.StreamDraw)
        where T : unmanaged
    {
        Gl.BindBuffer(kind, buffer);
        fixed (T* first = values)
            Gl.BufferData(kind, (nuint)(values.Length * sizeof(T)), first, usage);
    }

    public void Write<T>(GLEnum kind, uint buffer, int at, ReadOnlySpan<T> values) where T : unmanaged
    {
        Gl.BindBuffer(kind, buffer);
        fixed (T* first = values)
            Gl.BufferSubData(kind, at * sizeof(T), (nuint)(values.Length * sizeof(T)), first);
    }

    /// <summary>Lets an attribute of the bound vertex array read floats from the bound buffer.</summary>
    public void Attribute(int location, int floats, int stride, int offset, bool perInstance = false)
    {
        Gl.EnableVertexAttribArray((uint)location);
        Gl.VertexAttribPointer((uint)location, floats, GLEnum.Float, false, (uint)stride, (void*)offset);
        if (perInstance)
            Gl.VertexAttribDivisor((uint)location, 1);
    }

    /// <summary>Draws corners of the bound vertices.</summary>
    public void Draw(
        Material material, ProgramKind kind, DrawState state, bool mirror, int firstCorner, int corners, int instances)
    {
        var source = material.Look.Source;
        ProgramFor(source, kind).Use(material);
        SetState(state, mirror);
        Gl.DrawElementsInstanced(GLEnum.Triangles, (uint)corners, GLEnum.UnsignedInt,
            (void*)(firstCorner * sizeof(int)), (uint)instances);
        Draws++;
        Triangles += corners / 3 * instances;
        if (Drawn == null || kind.Ink)
            return;

        var overEverything = source.State.DepthTest && !state.DepthTest;
        Drawn(ShaderVariant.Of(material, kind.Vertices, Surface, overEverything));
    }

    public void SetViewport(RectInt area) => Gl.Viewport(area.X, area.Y, (uint)area.Width, (uint)area.Height);

    /// <param name="colour">Null leaves the colours and wipes only the depth.</param>
    /// <param name="area">Null for all of the framebuffer, which is faster.</param>
    public void Clear(Colour? colour, RectInt? area = null)
    {
        SetState((state ?? default) with { DepthWrite = true }, mirrored);
        if (area is { } part)
        {
            Gl.Enable(GLEnum.ScissorTest);
            Gl.Scissor(part.X, part.Y, (uint)part.Width, (uint)part.Height);
        }

        if (colour is var (r, g, b, a))
            Gl.ClearColor(r, g, b, a);
        Gl.Clear((uint)(GLEnum.DepthBufferBit | (colour == null ? 0 : GLEnum.ColorBufferBit)));
        if (area != null)
            Gl.Disable(GLEnum.ScissorTest);
    }

    public void Blit(uint from, RectInt source, uint to, RectInt target, GLEnum what)
    {
        var drawnTo = framebuffer;
        Gl.BindFramebuffer(GLEnum.ReadFramebuffer, from);
        BindFramebuffer(to);
        Gl.BlitFramebuffer(source.X, source.Y, source.XMax, source.YMax, target.X, target.Y, target.XMax, target.YMax,
            (uint)what, GLEnum.Nearest);
        BindFramebuffer(drawnTo);
    }

    /// <param name="mirror">What is drawn next has been turned inside out by its scale.</param>
    public void SetState(DrawState wanted, bool mirror)
    {
        if (mirrored != mirror)
            Gl.FrontFace((mirrored = mirror) ? GLEnum.Ccw : GLEnum.CW);
        if (state == wanted)
            return;

        if (state?.Blend != wanted.Blend)
            SetBlending(wanted.Blend);
        if (state?.Cull != wanted.Cull)
        {
            Switch(GLEnum.CullFace, wanted.Cull != Culling.Off);
            Gl.CullFace(wanted.Cull == Culling.Front ? GLEnum.Front : GLEnum.Back);
        }

        if (state?.DepthTest != wanted.DepthTest)
            Switch(GLEnum.DepthTest, wanted.DepthTest);
        if (state?.DepthWrite != wanted.DepthWrite)
            Gl.DepthMask(wanted.DepthWrite);
        state = wanted;
    }

    public void Switch(GLEnum ability, bool on)
    {
        if (on)
            Gl.Enable(ability);
        else
            Gl.Disable(ability);
    }

    /// <summary>Alpha is blended apart, so that a target ends up knowing how much of it is covered.</summary>
    void SetBlending(Blending blend)
    {
        Switch(GLEnum.Blend, blend != Blending.Off);
        var (source, target, covers) = blend switch
        {
            Blending.Off => (GLEnum.One, GLEnum.Zero, true),
            Blending.Alpha => (GLEnum.SrcAlpha, GLEnum.OneMinusSrcAlpha, true),
            Blending.Add => (GLEnum.SrcAlpha, GLEnum.One, false),
            Blending.Premultiplied => (GLEnum.One, GLEnum.OneMinusSrcAlpha, true),
            Blending.Multiply => (GLEnum.DstColor, GLEnum.Zero, false),
        };
        var (sourceAlpha, targetAlpha) = covers ? (GLEnum.One, GLEnum.OneMinusSrcAlpha) : (GLEnum.Zero, GLEnum.One);
        Gl.BlendFuncSeparate(source, target, sourceAlpha, targetAlpha);
    }

    void Activate(int unit)
    {
        if (activeUnit != unit)
            Gl.ActiveTexture(GLEnum.Texture0 + (activeUnit = unit));
    }
}
