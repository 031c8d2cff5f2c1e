namespace Dravon;

/// <summary>Keeps one factory for each key, such as "PF:" and a path, and warms up what a level shows.</summary>
public sealed class GameAssetManager : MonoSingletonAuto<GameAssetManager>
{
    public const string GameResourcesPath = "Assets/GameData/GameResource/Prefabs/GameResources.prefab";
    public const string AnimResourcesPath = "Assets/GameData/GameResource/Prefabs/AnimResources.prefab";

    static readonly string[] TextureProperties =
        ["_MainTex", "_Cube", "_TransparencyLM", "_DirtyLensTexture", "_Mask", "_DecalTex"];

    readonly Dictionary<string, IGameAssetFactoryCreator> assetFactoryCreators = [];
    readonly Dictionary<string, IGameAssetFactory> assetFactoryCache = [];
    readonly Dictionary<string, HashSet<string>> assetFactoryCacheContexts = [];
    readonly List<string> mapEditorAssets = [];

    public bool UseLoMemAssets => DeviceSettings.UseSmallMemoryModel;

    public static Steps LoadLevelCharactersAsync()
    {
        yield return Instance.Run(EnemyManager.Instance.LoadEnemies_Async());
    }

    public void RegisterAssetFactory(string key, IGameAssetFactoryCreator fac) => assetFactoryCreators.Add(key, fac);

    /// <param name="keyID">A kind, a colon, and what the kind makes of it.</param>
    /// <returns>Null for a kind that nobody has registered.</returns>
    public IGameAssetFactory? GetAssetFactory(string keyID, string context = "")
    {
        if (!assetFactoryCacheContexts.TryGetValue(context, out var keys))
            assetFactoryCacheContexts[context] = keys = [];
        keys.Add(keyID);

        if (!assetFactoryCache.TryGetValue(keyID, out var factory)
            && keyID.Split(':') is [var kind, var data, ..]
            && assetFactoryCreators.GetValueOrDefault(kind)?.Create(data) is { } made)
        {
            assetFactoryCache[keyID] = factory = made;
        }

        return factory;
    }

    /// <summary>Makes <see cref="GameResourceHolder"/> exist. The callback gets true if that failed.</summary>
    public void LoadGameResources(Action<bool>? del = null) => LoadHolder<GameResourceHolder>(GameResourcesPath, del);

    /// <summary>Makes <see cref="AnimResourceHolder"/> exist. The callback gets true if that failed.</summary>
    public void LoadAnimators(Action<bool>? del = null) => LoadHolder<AnimResourceHolder>(AnimResourcesPath, del);

    /// <summary>Copies the holders anew from their templates, after the installed content has changed.</summary>
    public void RenewHolders()
    {
        Renew<GameResourceHolder>(GameResourcesPath);
        Renew<AnimResourceHolder>(AnimResourcesPath);

        static void Renew<T>(string path) where T : MonoSingleton<T>
        {
            if (MonoSingleton<T>.CachedInstance.Alive is not { } old)
                return;

            EngineObject.DestroyNow(old.Host);
            LoadHolder<T>(path, null);
        }
    }

    /// <param name="key">In capitals.</param>
    public AnimatorGraph? AnimController(string key) => AnimResourceHolder.Instance.Alive?.AnimController(key);

    public Steps TryUnloadLevelAssets()
    {
        yield return Run(EnemyManager.Instance.UnloadEnemies_Async());
        yield return Run(ProjectileManager.Instance.UnloadProjectilesAsync());
        yield return Run(WeaponManager.Instance.UnloadLevelWeapons_Async());
    }

    /// <summary>Ends at once: the level builder loads each building when it places it.</summary>
    public Steps PreloadMapBuildings()
    {
        yield break;
    }

    public void AddMapEditorAsset(string assetKeyID, Action<bool>? del = null)
    {
        mapEditorAssets.Add(assetKeyID);
        if (GetAssetFactory(assetKeyID) is { } factory)
            factory.Load(del);
        else
            del?.Invoke(true);
    }

    /// <summary>The load stays held: the building may have been placed, and is still drawn from it.</summary>
    public void RemoveMapEditorAsset(string assetKeyID)
    {
        if (mapEditorAssets.Remove(assetKeyID) && !mapEditorAssets.Contains(assetKeyID))
            GetAssetFactory(assetKeyID)?.Release();
    }

    public void ReleaseAllMapEditorAssets()
    {
        foreach (var key in mapEditorAssets)
            GetAssetFactory(key)?.Unload(static _ => { });
        mapEditorAssets.Clear();
    }

    /// <summary>Asks for the textures under these objects while the level loads, before they are seen.</summary>
    public void TouchMaterials(IEnumerable<SceneObject?> gameObjects)
    {
        var materials = new HashSet<Material?>(256);
        foreach (var renderer in AllBelow<Renderer>(gameObjects))
            materials.UnionWith(renderer.SharedMaterials);

        foreach (var material in materials)
        {
            foreach (var property in TextureProperties)
            {
                if (material != null && material.Has(property))
                    _ = material.GetTexture(property).Alive?.Width;
            }
        }
    }

    public void WarmUpFonts(IEnumerable<SceneObject?> warmUpList)
    {
        var definition = UIManager.Definition;
        var handled = new HashSet<UIFont>(ReferenceEqualityComparer.Instance);
        foreach (var block in AllBelow<UITextBlock>(warmUpList))
        {
            if (block.FontStyle.Alive is { Font: { } font } style && handled.Add(font)
                && (font.FontMaterial == null || font.FontInfo == null))
            {
                font.Init(definition, style);
            }
        }
    }

    public void WarmUpObjectPools(IEnumerable<PoolObject> pools)
    {
        if (!UseLoMemAssets)
            SceneManager.ObjectPools?.WarmUpObjectPools([.. pools]);
    }

    protected override void OnCreated()
    {
        RegisterAssetFactory("SK", new AssetFactoryCreator<CharacterSkinFactory>());
        RegisterAssetFactory("PF", new AssetFactoryCreator<PrefabFactory>());
    }

    static IEnumerable<T> AllBelow<T>(IEnumerable<SceneObject?> roots) where T : Component =>
        roots.SelectMany(root => root.Alive?.AllBelow<T>() ?? []);

    // The load is never given back: a holder stays for the rest of the run.
    static void LoadHolder<T>(string path, Action<bool>? del) where T : MonoSingleton<T>
    {
        if (MonoSingleton<T>.ValidInstance())
        {
            del?.Invoke(false);
            return;
        }

        AssetManager.LoadAsset(path, loaded =>
        {
            if (loaded.GetAsset<SceneObject>().Alive is not { } template)
                Log.Error($"There is no template {path}.");
            else if (!MonoSingleton<T>.ValidInstance())
                SingletonGlobals.ManualAddSingleton(template.Copy());

            var exists = MonoSingleton<T>.ValidInstance();
            del?.Invoke(!exists);
        });
    }
}
