namespace Dravon.Engine;

/// <summary>What a level will draw, so that it can be compiled while the level loads.</summary>
public sealed class ShaderList : DataAsset
{
    public List<Material?> Materials = [];

    /// <summary>Names of shaders that the game puts into materials itself.</summary>
    public List<string> Shaders = [];

    internal IEnumerable<Material?> All =>
        Materials.Concat(Shaders.Select(name => new Material(Shader.Named(name))));
}
