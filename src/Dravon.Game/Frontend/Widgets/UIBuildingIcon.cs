namespace Dravon;

/// <summary>A live model of a building or a ship inside an element. Its owner must release it.</summary>
/// <remarks>The model fills the element that it is put into, and is cut off by the list that this lies in.</remarks>
public sealed class UIBuildingIcon
{
    public const int NoLayer = -1;

    const float ShownStorageLevel = 0.75f;

    SceneObject? frame;
    SceneObject? iconObject;

    /// <summary>Set once it has loaded, and so has something to give back.</summary>
    IGameAssetFactory? loadedFrom;

    string? boost;
    MaterialColorTintSwap.ColorTintType? plainTint;
    bool released;

    public UIBuildingIcon()
    {
    }

    /// <param name="assetKeyID">Such as a definition's <c>IconAssetKey</c>.</param>
    /// <param name="layer">Another layer than that of the models in the interface.</param>
    public UIBuildingIcon(
        string? assetKeyID, SceneObject root, float scale, float size, Vector3 position, bool rotate,
        int layer = NoLayer)
        : this(assetKeyID, root, scale, size, position, new(10, 180, 0), rotate, rotateSpeed: 1, rotateRange: 40, layer)
    {
    }

    public UIBuildingIcon(
        string? assetKeyID, SceneObject root, float scale, float size, Vector3 position, Vector3 eulerRot,
        bool rotate, float rotateSpeed, float rotateRange, int layer = NoLayer)
    {
        if (assetKeyID == null || GameAssetManager.Instance.GetAssetFactory(assetKeyID) is not { } factory)
            return;

        MenuController.Instance.StartCoroutine(Create3DIcon_Async(factory, root, layer, model =>
        {
            model.Transform.SetLocal(position, Quaternion.Euler(eulerRot), new(size * 0.01f * scale));
            model.Add<UI3DScaler>();
            if (!rotate)
                return;

            var swing = model.GetOrAdd<RotateObjectSin>();
            (swing.Speed, swing.AngleRange) = (rotateSpeed, rotateRange);
        }));
    }

    /// <summary>Null until the model has loaded.</summary>
    public SceneObject? GetIconObject() => iconObject.Alive;

    public Quaternion GetRotation() => iconObject.Alive?.Transform.LocalRotation ?? Quaternion.Identity;

    public void SetRotation(Quaternion rotation) => iconObject.Alive?.Transform.LocalRotation = rotation;

    public void Show(bool state) => iconObject.Alive?.Active = state;

    /// <summary>
    /// Gives the model the colour of a boost, now or when it has loaded. A boost without one leaves it its own.
    /// </summary>
    public void Tint(string boostAttribute)
    {
        boost = boostAttribute;
        if (iconObject.Alive?.Below<MaterialColorTintSwap>().Alive is not { } swap)
            return;

        plainTint ??= swap.TintType;
        if (swap.SetColourFromStringAttribute(boost).Length == 0)
            swap.SetColourTintType(plainTint.Value);
    }

    /// <summary>A model that is still loading is given back when it arrives.</summary>
    public void Release()
    {
        released = true;
        frame.Alive?.Active = false;
        EngineObject.Destroy(frame);
        loadedFrom?.Unload(null);
        (frame, iconObject, loadedFrom) = (null, null, null);
    }

    /// <summary>Leaves the looks of a thing of the world: nothing that acts, spawns, smokes or can be hit.</summary>
    static void Disarm(SceneObject model)
    {
        if (model.Get<BuildingController>().Alive?.BuildingPrefabLink.Alive is { } intact)
        {
            foreach (var child in Helper.FetchChildList(model.Transform).Where(child => child != intact.Host))
                EngineObject.DestroyNow(child);
        }

        // A mech's animation begins below the ground, waiting for its cue.
        if (model.Get<CharacterColliderSets>() != null && model.Get<Animator>().Alive is { } animator)
            EngineObject.DestroyNow(animator);

        foreach (var link in model.AllBelow<PrefabLink>())
            link.Initialise();

        foreach (var dressing in model.AllBelow<DressingRef>())
            dressing.Start();

        foreach (var part in model.AllBelow<Component>())
        {
            if (part is Collider or ParticleEffect or Light
                or (Script and not (MaterialColorTintMessage or MaterialColorTintSwap or StorageLevel or UIMechController)))
                EngineObject.DestroyNow(part);
        }

        IslandDetail.ShowBelow(model, near: false);
    }

    Steps Create3DIcon_Async(IGameAssetFactory factory, SceneObject root, int layer, Action<SceneObject> pose)
    {
        yield return Packaged.RoomToShow;

        var done = false;
        factory.Load(_ => done = true);
        while (!done)
            yield return Wait.Frame;

        loadedFrom = factory;
        if (released || root == null || factory.InstantiateDisabled()?.GameObject.Alive is not { } model)
        {
            Release();
            yield break;
        }

        Disarm(model);
        (frame, iconObject) = (UIModelFrame.Create(root), model);
        Helper.SetParentLocal(model, frame.Transform);
        pose(model);
        foreach (var store in model.AllBelow<StorageLevel>())
        {
            store.SetDynamicUpdate(false);
            store.SetNormalisedLevel(ShownStorageLevel);
        }

        yield return Wait.EndOfFrame;
        if (iconObject == null)
            yield break;

        model.SetLayer(layer == NoLayer ? (int)Layers.User_UI3D : layer, below: true);
        model.Active = true;
        if (boost != null)
            Tint(boost);
        LevelBuilder.Instance.InstallIslandClanEmblems(model);
        frame.Get<UIModelWindow>()!.Refresh();
    }
}
