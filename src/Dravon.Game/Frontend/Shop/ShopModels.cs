namespace Dravon;

/// <summary>The shop's models in the slots of one dialog or badge: loaded when it shows, given back afterwards.</summary>
sealed class ShopModels(Layers layer)
{
    const string PathRoot = "Assets/Interface/MetaGame_Quorl/3DShop/PrefabsNew/";

    readonly List<AssetRef> templates = [];
    readonly Dictionary<string, SceneObject> instances = [];

    /// <summary>Counts the releases, so that a load can tell that it is no longer wanted.</summary>
    int generation;

    public bool IsLoadedOrLoading => templates.Count > 0;

    /// <summary>One after the other. Each model fills the element of its slot's name.</summary>
    public Steps Load(SceneObject root, params (string Slot, string Template)[] models)
    {
        Release();
        var wanted = generation;
        foreach (var (slot, template) in models)
        {
            var asset = AssetManager.LoadAsset($"{PathRoot}{template}.prefab");
            templates.Add(asset);
            while (!asset.Loaded && wanted == generation)
                yield return Wait.Frame;

            if (wanted != generation || root == null)
                yield break;

            if (asset.GetAsset<SceneObject>().Alive is { } model)
                instances[slot] = Place(model, root.Need(slot));
            else
                Log.WrongName("shop model", template);
        }
    }

    public void Show(string slot, bool shown) => instances.GetValueOrDefault(slot).Alive?.Active = shown;

    public void Release()
    {
        generation++;
        foreach (var instance in instances.Values)
            EngineObject.Destroy(instance);
        foreach (var template in templates)
            template.UnloadAsset();

        instances.Clear();
        templates.Clear();
    }

    SceneObject Place(SceneObject template, SceneObject slot)
    {
        var place = new SceneObject("Model Place");
        Helper.SetParentLocal(place, slot.Transform);
        Helper.SetParentLocal(template.Copy(), UIModelFrame.Create(place).Transform);
        place.SetLayer((int)layer, below: true);

        // In HD a model is larger, but the dialogs over it are no farther away: it would show through them.
        if (layer == Layers.User_QORUI)
            place.Transform.LocalScale = new(1, 1, 1 / UIManager.DefinitionScalar);
        return place;
    }
}
