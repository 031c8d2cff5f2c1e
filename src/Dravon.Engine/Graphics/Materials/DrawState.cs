namespace Dravon.Engine;

enum Blending
{
    Off,
    Alpha,
    Add,
    Premultiplied,
    Multiply,
}

enum Culling
{
    Back,
    Front,
    Off,
}

/// <summary>The switches of the device that a shader's head sets.</summary>
readonly record struct DrawState(Blending Blend, Culling Cull, bool DepthTest, bool DepthWrite);
