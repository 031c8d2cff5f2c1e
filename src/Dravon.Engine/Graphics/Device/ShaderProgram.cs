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
    public static ShaderProgram? Compile(GraphicsDevice device, ShaderSource source, ProgramKind kind)
    {
        var gl = device.Gl;
        var handle = gl.CreateProgram();
        var vertex = Attach(GLEnum.VertexShader, Prelude.VertexStage(source, kind));
        var fragment = Attach(GLEnum.FragmentShader, Prelude.FragmentStage(source, kind));
        gl.LinkProgram(handle);
        gl.GetProgram(handle, GLEnum.LinkStatus, out var linked);
        if (linked == 0)
        {
            Log.Error($"The shader {source.Name} does not compile as {kind}: "
                + gl.GetShaderInfoLog(vertex) + gl.GetShaderInfoLog(fragment) + gl.GetProgramInfoLog(handle));
            gl.DeleteProgram(handle);
        }

        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        return linked == 0 ? null : new ShaderProgram(device, handle, source, kind);

        uint Attach(GLEnum stage, string code)
        {
            var shader = gl.CreateShader(stage);
            gl.ShaderSource(shader, code);
            gl.CompileShader(shader);
            gl.AttachShader(handle, shader);
            return shader;
        }
    }

    public void Use(Material material)
    {
        ref readonly var look = ref material.Look;
        foreach (var (property, unit) in samplers)
        {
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
        if (given == (look.PooledHash, Shader.GlobalsVersion))
            return;

        given = (look.PooledHash, Shader.GlobalsVersion);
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

    /// <returns>Whether the program has this sampler.</returns>
    bool Connect(string sampler, int unit)
    {
        var location = device.Gl.GetUniformLocation(handle, sampler);
        if (location >= 0)
            device.Gl.Uniform1(location, unit);
        return location >= 0;
    }

    record struct Uniform(ShaderProperty Property, int Location, Vector4 Value = default);
}
