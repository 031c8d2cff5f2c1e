namespace Dravon.Engine;

/// <summary>What a level will draw, so that it can be compiled while the level loads.</summary>
public sealed class ShaderList : DataAsset
{
    public List<Material?> Materials = [];

    /// <summary>Names of shaders that the game puts into materials itself, each with its keywords after it.</summary>
    public List<string> Shaders = [];

    internal IEnumerable<Material?> All => Materials.Concat(Shaders.Select(MaterialOf));

    static Material MaterialOf(string shader)
    {
        var words = shader.Split(' ');
        return new Material(Shader.Named(words[0])) { Keywords = [.. words[1..]] };
    }
}
