/*
 * Describes how to dress a model as a tree of plain, mutable data: body parts hold morphs and
 * materials, materials hold textures, and textures hold layers. Two methods flatten that tree
 * through BodyPartPreset.Textures, one into the paths to load, the other into the shader
 * properties that get a picture. Both walk the lists afresh at each call, so an edit shows up in
 * the next result but not in an array already handed out.
 */
namespace Dravon;

/// <summary>A named recipe for dressing one character model.</summary>
public sealed class CharacterPreset
{
    public string Name = "";

    /// <summary>The path of the model.</summary>
    public string Asset = "";

    public List<BodyPartPreset> BodyPartPresets = [];

    public string[] EnumerateAssets()
    {
        // The model's path comes first. Repeats are kept, so a picture used by two materials is
        // listed twice.
        List<string> paths = [Asset];
        foreach (var part in BodyPartPresets)
        {
            if (part.ReplacementPart.Length > 0)
                paths.Add(part.ReplacementPart);
            foreach (var texture in part.Textures)
            {
                if (texture.Asset.Length > 0)
                    paths.Add(texture.Asset);
                // This is outside the check above, so a texture without a picture of its own still
                // adds the paths of its layers.
                paths.AddRange(texture.Layers.Select(layer => layer.Asset));
            }
        }

        return [.. paths];
    }

    /// <summary>The main texture, and whatever else it has a picture for.</summary>
    public string[] EnumerateTextureProperties() =>
    [
        .. BodyPartPresets.SelectMany(part => part.Textures).Where(texture => texture.Asset.Length > 0)
            .Select(texture => texture.Property).Prepend("_MainTex").Distinct(),
    ];

    public sealed class BodyPartPreset
    {
        public bool Enabled = true;
        public string Name = "";

        /// <summary>The path of a model that takes its place.</summary>
        public string ReplacementPart = "";

        public List<MorphPreset> MorphPresets = [];
        public List<MaterialPreset> MaterialPresets = [];

        /// <summary>
        /// Lazy: it walks the materials in list order each time it is enumerated.
        /// </summary>
        internal IEnumerable<TexturePreset> Textures => MaterialPresets.SelectMany(material => material.TexturePresets);
    }

    public sealed class MorphPreset
    {
        public float Percent;
        public string Channel = "";
    }

    public sealed class MaterialPreset
    {
        public string Name = "";
        public List<TexturePreset> TexturePresets = [];
    }

    public sealed class TexturePreset
    {
        public string Name = "", Property = "", Asset = "";
        public List<TextureLayerPreset> Layers = [];
    }

    public sealed class TextureLayerPreset
    {
        public string Asset = "";
        public Vector2 Offset;
        public TextureLayer.BlendMode BlendMode;
        public float Opacity = 1;
        public float Red = 1, Green = 1, Blue = 1;
        public float Hue, Saturation, Value;
    }
}
