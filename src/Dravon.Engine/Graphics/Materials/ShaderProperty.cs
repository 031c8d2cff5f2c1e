namespace Dravon.Engine;

public enum ShaderPropertyKind
{
    Colour,
    Vector,
    Float,
    Texture = 4,
}

/// <summary>One value that a shader declares in its head.</summary>
public sealed record ShaderProperty(string Name, ShaderPropertyKind Kind, Vector4 Default)
{
    public int Id { get; } = Shader.Id(Name);

    /// <summary>It comes from <c>Shader.SetGlobal</c> rather than from a material.</summary>
    public bool Global { get; init; }

    /// <summary>Which of the values that travel with each object it is; -1 if a whole draw shares it.</summary>
    internal int EachSlot { get; init; } = -1;

    /// <summary>Without this keyword the value is zero. Such a switch needs no program of its own.</summary>
    internal string? When { get; init; }

    /// <summary>What a texture shows while none is set.</summary>
    internal BuiltInTexture DefaultTexture { get; init; }
}
