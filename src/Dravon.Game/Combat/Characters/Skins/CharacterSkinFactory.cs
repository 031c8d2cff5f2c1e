/*
 * Assembles an inactive template figure from a rig and the models of its parts, and draws copies
 * of it from a pool. Load counts its callers and starts one routine, which loads the assets in
 * turn, waits for the animators, builds the template and then answers everyone waiting.
 * Instantiate takes a figure from the pool, which is set up on first need, and tints it. When the
 * count of loads is back at zero, Release undoes all of this. A null rootGo means that nothing is
 * ready, and callbacks receive true for an error.
 */
namespace Dravon;

/// <summary>Fits the parts of one skin onto their rig, once, and hands out pooled copies of the result.</summary>
public sealed class CharacterSkinFactory(CharacterSkinDefinition? skinDefinition) : IGameAssetFactory
{
    const int MaxInstances = 16, WarmUpInstances = 4;

    static readonly int Tint1ID = Shader.Id("_TintColor1");

    /// <summary>The rig, then the parts.</summary>
    readonly List<AssetRef> assets = [];

    /// <summary>
    /// A null callback is stored too, since the number of entries is what tells that a load is
    /// running.
    /// </summary>
    readonly List<Action<bool>?> waiting = [];
    SceneObject? rootGo;
    Routine? loading;
    /// <summary>
    /// Calls of Load less calls of Unload. A failed load counts as well, so each Load needs its
    /// Unload: after two loads, the first Unload leaves 1 and the second releases.
    /// </summary>
    int loads;

    public CharacterSkinFactory(string skinID)
        : this(CharacterManager.Instance.SkinDefinition(skinID))
    {
    }

    public SceneObject? Prefab => rootGo;

    /// <summary>It is not loading, and none of its figures is out.</summary>
    public bool Unused => waiting.Count == 0 && PoolBusyCount() == 0;

    public CharacterArchetypeDefinition? ArchetypeDefinition() =>
        skinDefinition == null ? null : CharacterManager.Instance.ArchetypeDefinition(skinDefinition.ArchetypeID);

    /// <summary>
    /// Looks the pool up without making one, so that asking for the count has no side effect.
    /// </summary>
    public int PoolBusyCount() => rootGo == null ? 0 : SceneManager.ObjectPools?.TryGetPool(rootGo)?.BusyCount ?? 0;

    public bool AssetExists() => AssetPaths().All(AssetManager.AssetExists);

    /// <summary>Loads that come while one is running join it; a ready factory answers at once.</summary>
    public void Load(Action<bool>? del)
    {
        loads++;
        if (rootGo != null)
        {
            del?.Invoke(false);
            return;
        }

        waiting.Add(del);
        // Only the first to wait starts the routine; a second caller brings the count to 2 and
        // shares the answer.
        if (waiting.Count == 1)
            loading = CharacterManager.Instance.Run(LoadAssets_Async());
    }

    /// <summary>The last one takes every figure of the skin with it.</summary>
    public void Unload(Action<bool>? del)
    {
        if (--loads <= 0)
            Release();
        del?.Invoke(false);
    }

    public void Release()
    {
        // Stopped first, or the routine would go on to build from assets that are unloaded below.
        if (loading is { Running: true })
            CharacterManager.Instance.Stop(loading);

        loads = 0;
        DropWhatWasBuilt();
        // Reaches only those whose load was cut short; once a load has finished, the list is
        // empty.
        Answer(error: true);
    }

    public PoolObject? WarmUpPool() => Pool()?.PrefabObject.Get<PoolObject>();

    public IGameAssetInstance? Instantiate() => Instantiate(Layers.Default, "");

    public IGameAssetInstance? InstantiateDisabled() => null;

    /// <returns>Null while nothing is loaded, and when all figures of the skin are out.</returns>
    public CharacterSkinInstance? Instantiate(Layers layer, string? colourSet)
    {
        var go = Pool()?.Instantiate(Vector3.Zero, Quaternion.Identity, null, warmupPool: false, instantiateDisabled: false);
        if (go.Alive?.Get<CharacterSkinInstance>().Alive is not { } instance)
            return null;

        instance.Host.SetLayer((int)layer, below: true);
        // Done at every draw, as a figure that was out before may still carry the tints of its
        // last use.
        ApplyMaterialColours(instance, colourSet);
        return instance;
    }

    public void Destroy(CharacterSkinInstance instance) => Pooled.Release(instance.Host);

    /// <summary>A colour set that nothing defines leaves the tint as it is.</summary>
    public void ApplyMaterialColours(IGameAssetInstance instance, string? colourSet)
    {
        // Only null falls back to the skin's own set; any other text is looked up as given.
        colourSet ??= skinDefinition?.ColourSet ?? "";
        if (instance is not CharacterSkinInstance
            || CharacterManager.Instance.SkinColourDefinition(colourSet) is not { } colours)
            return;

        foreach (var renderer in instance.Renderers)
        {
            for (var slot = 0; slot < renderer.MaterialCount; slot++)
            {
                // The first tint decides for both: a material that lacks it gets neither.
                if (renderer.MaterialAt(slot).Alive is not { } material || !material.Has(Tint1ID))
                    continue;

                material.Set(Tint1ID, colours.Tint1);
                material.Set(MaterialProperties.TintColor2, colours.Tint2);
            }
        }
    }

    /// <summary>Binds a part to the rig. Its own skeleton goes, or every figure would carry one for each part.</summary>
    static void Fit(SceneObject part, SkinnedRenderer reference, CharacterAvatarRoot avatar)
    {
        // All meshes are bound before the skeleton goes, because the name of each root bone is
        // read from the part's own bones. A skeleton with a renderer below it stays, as that
        // renderer would go with it.
        var meshes = part.AllBelow<SkinnedRenderer>();
        foreach (var mesh in meshes)
        {
            CharacterManager.RemapSkinParts(mesh, reference);
            if (mesh.RootBone != null)
                mesh.RootBone = avatar.FindBone(mesh.RootBone.Name);
        }

        if (part.Below("GameRoot").Alive is { } skeleton && skeleton.Below<Renderer>() == null)
            EngineObject.DestroyNow(skeleton);
    }

    /// <summary>
    /// The rig must come first, since CreateAndPoolSkin takes the first template for it. Empty
    /// paths drop out.
    /// </summary>
    IEnumerable<string> AssetPaths() => (skinDefinition?.BodyPartPrefabMap().Values.AsEnumerable() ?? [])
        .Prepend(ArchetypeDefinition()?.AvatarPrefab ?? "")
        .Where(path => path.Length > 0);

    Steps LoadAssets_Async()
    {
        foreach (var path in AssetPaths())
        {
            yield return Wait.For(Packaged.ReadAhead(path, Packaged.Room));
            yield return Packaged.Room;
            // Listed before it has finished loading, so that a Release in the meantime unloads it
            // too.
            assets.Add(AssetManager.LoadAsset(path));
            while (!assets[^1].Loaded)
                yield return Wait.Frame;
        }

        yield return Wait.For(Packaged.ReadAhead(GameAssetManager.AnimResourcesPath, Packaged.Room));
        var hasAnimators = false;
        // The callback's argument is ignored: the build goes on whatever it says.
        GameAssetManager.Instance.LoadAnimators(_ => hasAnimators = true);
        while (!hasAnimators)
            yield return Wait.Frame;

        yield return Packaged.Room;
        // Cleared before the answers go out, as a callback may call Release, which would otherwise
        // stop the routine it is being called from.
        loading = null;
        rootGo = CreateAndPoolSkin();
        if (rootGo == null)
        {
            Log.Error($"The skin {skinDefinition?.FriendlyID} lacks its definition, its rig or one of its parts.");
            DropWhatWasBuilt();
        }

        Answer(error: rootGo == null);
    }

    SceneObject? CreateAndPoolSkin()
    {
        var templates = assets.Select(asset => asset.GetAsset<SceneObject>()).OfType<SceneObject>().ToList();
        // OfType drops assets that gave no object, so with 6 assets and one missing, 5 < 6 ends
        // the build. The rig's path is checked first because, were it empty, a part would stand at
        // index 0.
        if (ArchetypeDefinition() is not { AvatarPrefab.Length: > 0 } || templates.Count < assets.Count
            || templates[0].Below<SkinnedRenderer>() == null)
            return null;

        // The definition cannot be null here, as ArchetypeDefinition would have returned null
        // above.
        var root = new SceneObject(skinDefinition!.FriendlyID) { Active = false };
        var rig = templates[0].Copy(root);
        var parts = templates.Skip(1).Select(template => template.Copy(root)).ToList();
        var avatar = rig.GetOrAdd<CharacterAvatarRoot>();
        avatar.SetupColliders();
        avatar.ReparentObjects();

        // The rig's own meshes only list its bones.
        var rigMeshes = rig.AllBelow<SkinnedRenderer>();
        // This also marks them: MakeInstance binds only enabled meshes, which leaves the rig's own
        // out of a figure's renderers.
        Array.ForEach(rigMeshes, mesh => mesh.Enabled = false);
        parts.ForEach(part => Fit(part, rigMeshes[0], avatar));

        var settings = root.Add<PoolObject>();
        (settings.MaxInstances, settings.MaxWarmUpInstances) = (MaxInstances, WarmUpInstances);
        CharacterManager.Instance.AddSourceSkin(root);
        return root;
    }

    /// <summary>Made anew when needed: all pools are forgotten between levels, and a skin may outlast that.</summary>
    ObjectPoolManager.ObjectPool? Pool()
    {
        if (rootGo == null || SceneManager.ObjectPools is not { } pools)
            return null;
        if (pools.TryGetPool(rootGo) is { } known)
            return known;

        var pool = pools.GetPool(rootGo);
        pool.WarmUpPartition = PartitionID.Skins;
        // Needed before the first figure is drawn: MakeInstance adds the CharacterSkinInstance
        // without which Instantiate returns null.
        pool.SetInstantiateDelegate(MakeInstance);
        return pool;
    }

    SceneObject MakeInstance()
    {
        var go = rootGo!.CopyInactive();
        var instance = go.Add<CharacterSkinInstance>();
        instance.Bind(this, [.. go.AllBelow<SkinnedRenderer>().Where(mesh => mesh.Enabled)]);
        // Each copy moves its own root, not the template's.
        instance.Animator.Alive?.MotionRoot = go.Transform;
        return go;
    }

    /// <summary>
    /// Also serves a load that broke off, when there are assets but no template yet. Otherwise the
    /// pool is emptied before the template it is keyed by is destroyed, and the assets go last.
    /// </summary>
    void DropWhatWasBuilt()
    {
        if (rootGo != null && SceneManager.ObjectPools is { } pools)
        {
            pools.TryGetPool(rootGo)?.Release();
            pools.EmptyPool(rootGo, remove: true);
        }

        EngineObject.Destroy(rootGo);
        rootGo = null;
        assets.ForEach(asset => asset.UnloadAsset());
        assets.Clear();
    }

    void Answer(bool error)
    {
        // Copied and cleared first, so that a callback may call Load again: it then joins an empty
        // list and starts a new routine, without disturbing this loop.
        var callbacks = waiting.ToArray();
        waiting.Clear();
        foreach (var callback in callbacks)
            callback?.Invoke(error);
    }
}
