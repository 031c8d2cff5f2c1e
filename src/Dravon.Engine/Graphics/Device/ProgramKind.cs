namespace Dravon.Engine;

/// <summary>How vertices reach a shader.</summary>
enum VertexSource
{
    Instanced,

    /// <summary>From the pool, each with the number of its object.</summary>
    Pooled,

    /// <summary>Pooled, and the main texture is a page of a book.</summary>
    Paged,
    OneBone,
    FourBones,
}

/// <summary>One of the programs that are made from a shader.</summary>
readonly record struct ProgramKind(VertexSource Vertices, int Keywords, bool Ink, bool Plain)
{
    /// <summary>Tells a shader's programs apart.</summary>
    public int Number => Keywords << 5 | (int)Vertices << 2 | (Ink ? 2 : 0) | (Plain ? 1 : 0);
}
