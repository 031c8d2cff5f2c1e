namespace Dravon;

/// <summary>The light that reaches one cell of space, as spherical harmonics.</summary>
public sealed class LightCellCoefficients
{
    public float[] Coefficients = [];
}

/// <summary>Marks the mesh that parts a scene into cells of light.</summary>
public sealed class LightCellMesh : Component;

/// <summary>Marks a light that is baked into the cells.</summary>
public sealed class SHLight : Component;

/// <summary>Marks a baked light that changes.</summary>
public sealed class AnimateSHLight : Component;

/// <summary>Marks an object that has baked light of its own.</summary>
public sealed class SetCustomSH : Component;
