namespace Dravon.Engine;

/// <summary>Which kind of file becomes which kind of asset.</summary>
static class AssetReaders
{
    static readonly Reader Plain = new(typeof(TextFile), file => new TextFile(file.Bytes));

    /// <summary>Files of an unknown kind are read as they are.</summary>
    public static Reader For(string path) => Path.GetExtension(path).ToLowerInvariant() switch
    {
        ".prefab" => new(typeof(SceneObject), file => new TreeReader(file).ReadTemplate()),
        ".asset" => new(typeof(DataAsset), file => new ValueReader(file).ReadDataAsset()),
        ".ogg" => new(typeof(Sound), file => new Sound(file.Bytes)),
        ".sounds" => new(typeof(SoundBank), file => new SoundBank(file)),
        ".controller" => new(typeof(AnimatorGraph), file => new GraphReader(file).Read()),
        ".clip" => new(typeof(Clip), ClipReader.ReadFile),
        ".png" => new(typeof(Texture), Texture.FromFile),
        ".shader" => new(typeof(Shader), ShaderFiles.Read),
        ".mat" => new(typeof(Material), MaterialReader.Read),
        ".glb" => new(typeof(SceneObject), file => (file.Prepared as ModelReader ?? new ModelReader(file)).Read()),
        _ => Plain,
    };

    /// <param name="Read">Answers null after it has reported why. What it throws is reported for it.</param>
    public readonly record struct Reader(Type Makes, Func<ContentFile, EngineObject?> Read)
    {
        public bool MayMake(Type wanted) => wanted.IsAssignableFrom(Makes) || Makes.IsAssignableFrom(wanted);
    }
}
