/*
 * Keeps a list of presets, in which name and model path together tell one from another, and
 * searches it from the front. To load a preset, it first files the caller's callback under that
 * preset, then starts an AssetBlob, whose completion calls all the callbacks filed there.
 * TextureProperties is separate state, filled on request from a preset or from an object's
 * materials.
 */
namespace Dravon;

/// <summary>Keeps a scene's presets and loads what they name. The game's own figures are made of skins instead.</summary>
public sealed class CharacterPresetManager : MonoSingleton<CharacterPresetManager>
{
    public delegate void CharacterCreationDelegate(SceneObject? character, CharacterPreset preset);

    public static readonly string[] DefaultTextureProperties =
    [
        "_BackTex", "_BumpMap", "_BumpSpecMap", "_Control", "_DecalTex", "_Detail", "_DownTex", "_FrontTex", "_GlossMap",
        "_Illum", "_LeftTex", "_LightMap", "_LightTextureB0", "_MainTex", "_ParallaxMap", "_RightTex", "_ShadowOffset",
        "_Splat0", "_Splat1", "_Splat2", "_Splat3", "_TranslucencyMap", "_UpTex", "_Tex", "_Cube",
    ];

    public List<CharacterPreset> CharacterPresets = [];

    /// <summary>
    /// The key is the preset object itself, not its name, so a preset put in by UpdatePreset does
    /// not take over the callbacks of the one it replaces.
    /// </summary>
    readonly Dictionary<CharacterPreset, CharacterCreationDelegate> asyncCreationDelegates = [];

    /// <summary>
    /// Empty until one of the two populating methods runs. Each replaces the whole list rather than
    /// adding to it.
    /// </summary>
    public IReadOnlyList<string> TextureProperties { get; private set; } = [];

    /// <summary>
    /// A skinned renderer holds its mesh itself; for others it is in the MeshHolder beside them,
    /// and without one the result is null.
    /// </summary>
    public static Mesh? GetMesh(Renderer renderer) =>
        renderer is SkinnedRenderer skinned ? skinned.Mesh : renderer.Get<MeshHolder>().Alive?.SharedMesh;

    public static void SetMesh(Renderer renderer, Mesh? mesh)
    {
        if (renderer is SkinnedRenderer skinned)
            skinned.Mesh = mesh;
        else
            renderer.Get<MeshHolder>().Alive?.SharedMesh = mesh;
    }

    public bool Exists(CharacterPreset preset) => Exists(preset.Name, preset.Asset);

    public bool Exists(string name, string asset) => GetPreset(name, asset) != null;

    public List<string> GetPresetsForAsset(string asset) =>
        [.. CharacterPresets.Where(preset => preset.Asset == asset).Select(preset => preset.Name)];

    /// <param name="asset">Null for any model.</param>
    public CharacterPreset? GetPreset(string name, string? asset = null) =>
        CharacterPresets.Find(preset => preset.Name == name && (asset == null || preset.Asset == asset));

    /// <summary>Takes the place of the one with its name and model, or comes last.</summary>
    public void UpdatePreset(CharacterPreset preset)
    {
        // Replacing at the same index keeps the list's order, and with it which preset a search by
        // name alone finds first.
        if (GetPreset(preset.Name, preset.Asset) is { } old)
            CharacterPresets[CharacterPresets.IndexOf(old)] = preset;
        else
            CharacterPresets.Add(preset);
    }

    public void PopulateTexturePropertiesFromPreset(CharacterPreset preset) =>
        TextureProperties = preset.EnumerateTextureProperties();

    /// <summary>
    /// Materials that are gone add nothing. Distinct runs after Prepend, so the main texture comes
    /// first and only once, even if a shader lists it too.
    /// </summary>
    public void PopulateTextureProperties(SceneObject go) => TextureProperties =
    [
        .. go.AllBelow<Renderer>().SelectMany(renderer => renderer.SharedMaterials)
            .SelectMany(material => material.Alive?.Shader.Properties ?? [])
            .Where(property => property.Kind == ShaderPropertyKind.Texture)
            .Select(property => property.Name).Prepend("_MainTex").Distinct(),
    ];

    /// <summary>
    /// For a new preset the lookup gives null, and null plus a callback is just that callback.
    /// Registering the same one twice has it called twice.
    /// </summary>
    public void RegisterCreateCallback(CharacterPreset preset, CharacterCreationDelegate callback) =>
        asyncCreationDelegates[preset] = asyncCreationDelegates.GetValueOrDefault(preset) + callback;

    /// <summary>Loads the preset's assets, then calls everyone who ever asked for it. They get no object.</summary>
    public void CreateCharacterFromPresetAsync(CharacterPreset preset, CharacterCreationDelegate callback)
    {
        // Has to come before the load, as the completion reads the entry with the indexer, which
        // throws for a preset it does not know.
        RegisterCreateCallback(preset, callback);
        new AssetBlob(preset.EnumerateAssets()) { OnLoadedCallback = _ => asyncCreationDelegates[preset](null, preset) }
            .Load(asyncLoad: false);
    }
}
