/*
 * Turns a shader source and a program kind into a linked GL program, and sets it up for a material
 * before a draw. Make restores a stored program or compiles one, and only then runs the
 * constructor, which looks up uniforms and ties samplers to texture units once. Use binds the
 * textures on every call, but sends only numbers that differ from those remembered here, so
 * nothing else may write this program's uniforms.
 */
using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>One compiled variant of a shader, and the values it was last given.</summary>
sealed class ShaderProgram
{
    readonly GraphicsDevice device;
    readonly uint handle;
    readonly Uniform[] uniforms;
    readonly (ShaderProperty Property, int Unit)[] samplers;
    readonly bool paged, usesNoise;
    (ulong Hash, int Globals) given;

    ShaderProgram(GraphicsDevice device, uint handle, ShaderSource source, ProgramKind kind)
    {
        (this.device, this.handle, paged) = (device, handle, kind.Vertices == VertexSource.Paged);
        // Uniform1 writes to the program in use, so this must come before any Connect.
        device.UseProgram(handle);
        Connect("objectRows", GraphicsDevice.ObjectsUnit);
        Connect("boneRows", GraphicsDevice.BonesUnit);
        Connect("shadowDepths", GraphicsDevice.ShadowUnit);
        usesNoise = Connect("noiseField", GraphicsDevice.NoiseUnit);

        List<Uniform> numbers = [];
        List<(ShaderProperty, int)> textures = [];
        foreach (var property in source.Properties)
        {
            if (property.Kind == ShaderPropertyKind.Texture)
            {
                // Material textures get units from 0 to just below ObjectsUnit, and those past
                // that are left out. One that the program does not sample takes no unit: if the
                // second of three is unused, the first gets 0 and the third gets 1.
                if (textures.Count < GraphicsDevice.ObjectsUnit && Connect(property.Name, textures.Count))
                    textures.Add((property, textures.Count));
            }
            else if (device.Gl.GetUniformLocation(handle, property.Name) is >= 0 and var location)
            {
                numbers.Add(new Uniform(property, location));
            }
        }

        (uniforms, samplers) = ([.. numbers], [.. textures]);
    }

    /// <returns>Null after the driver's complaint was logged.</returns>
    public static ShaderProgram? Make(GraphicsDevice device, ShaderSource source, ProgramKind kind)
    {
        var (vertex, fragment) = (Prelude.VertexStage(source, kind), Prelude.FragmentStage(source, kind));
        var handle = device.Gl.CreateProgram();
        var (name, code) = ($"{source.Name} {kind.Number:x}", vertex + fragment);
        if (!device.Stored.Restore(handle, name, code))
        {
            // Even an empty complaint is a failure, for only null means that the program linked.
            if (Compile(device.Gl, handle, vertex, fragment) is { } complaint)
            {
                Log.Error($"The shader {source.Name} does not compile as {kind}: {complaint}");
                device.Gl.DeleteProgram(handle);
                return null;
            }

            device.Stored.Keep(handle, name, code);
        }

        return new ShaderProgram(device, handle, source, kind);
    }

    public void Use(Material material)
    {
        ref readonly var look = ref material.Look;
        foreach (var (property, unit) in samplers)
        {
            // A paged variant samples its main texture from an array texture, found by the look's
            // page, which must not be null here.
            if (paged && property.Id == Material.MainTextureId)
            {
                device.BindTexture(unit, GLEnum.Texture2DArray, device.BookFor(look.Page!).Handle);
                continue;
            }

            var texture = material.ValueFor(property).Texture.Alive ?? device.BuiltIn(property.DefaultTexture);
            device.BindTexture(unit, GLEnum.Texture2D, texture.HandleOn(device));
        }

        if (usesNoise)
            device.BindTexture(GraphicsDevice.NoiseUnit, GLEnum.Texture2D, device.Noise.HandleOn(device));

        device.UseProgram(handle);
        // Materials with the same pooled hash count as having the same numbers, so switching
        // between them sends none until the globals' version changes.
        if (given == (look.PooledHash, Shader.GlobalsVersion))
            return;

        given = (look.PooledHash, Shader.GlobalsVersion);
        // By reference, so that the new value is remembered in the array and not in a copy.
        foreach (ref var uniform in uniforms.AsSpan())
        {
            var value = material.ValueFor(uniform.Property).Numbers;
            if (value == uniform.Value)
                continue;

            uniform.Value = value;
            if (uniform.Property.Kind == ShaderPropertyKind.Float)
                device.Gl.Uniform1(uniform.Location, value.X);
            else
                device.Gl.Uniform4(uniform.Location, value.X, value.Y, value.Z, value.W);
        }
    }

    /// <returns>What the driver has against it, or null.</returns>
    static string? Compile(GL gl, uint program, string vertexCode, string fragmentCode)
    {
        var vertex = Attach(GLEnum.VertexShader, vertexCode);
        var fragment = Attach(GLEnum.FragmentShader, fragmentCode);
        gl.LinkProgram(program);
        gl.GetProgram(program, GLEnum.LinkStatus, out var linked);
        // A stage that did not compile makes the link fail too, so the link status alone decides.
        // The logs must be read before the shaders are deleted.
        var complaint = linked != 0 ? null
            : gl.GetShaderInfoLog(vertex) + gl.GetShaderInfoLog(fragment) + gl.GetProgramInfoLog(program);
        // GL only marks an attached shader for deletion, and frees it once the program is gone.
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        return complaint;

        uint Attach(GLEnum stage, string code)
        {
            var shader = gl.CreateShader(stage);
            gl.ShaderSource(shader, code);
            gl.CompileShader(shader);
            gl.AttachShader(program, shader);
            return shader;
        }
    }

    /// <returns>Whether the program has this sampler.</returns>
    bool Connect(string sampler, int unit)
    {
        var location = device.Gl.GetUniformLocation(handle, sampler);
        if (location >= 0)
            device.Gl.Uniform1(location, unit);
        return location >= 0;
    }

    /// <summary>
    /// Value starts at zero, as GL's uniforms do after linking unless the shader initialises them,
    /// so a first value of zero is not sent.
    /// </summary>
    record struct Uniform(ShaderProperty Property, int Location, Vector4 Value = default);
}
