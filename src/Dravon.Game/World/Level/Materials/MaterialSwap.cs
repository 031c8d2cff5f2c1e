namespace Dravon;

/// <summary>Exchanges one of a set of materials for another, wherever the object uses it.</summary>
public sealed class MaterialSwap : Script
{
    public const string DefaultMaterialKey = "DEFAULT";

    [Authored] List<MaterialKeyValuePair> swapMaterials = [];

    Dictionary<string, Material?>? swapMaterialMap;
    Renderer[] swapRenderers = [];

    /// <summary>An unknown key gives the default material, or else the first.</summary>
    public void SwapMaterials(string key)
    {
        if (swapMaterials.Count == 0)
            return;

        swapMaterialMap ??= Prepare();
        if (!swapMaterialMap.TryGetValue(key, out var material)
            && !swapMaterialMap.TryGetValue(DefaultMaterialKey, out material))
            material = swapMaterials[0].Value;

        foreach (var renderer in swapRenderers)
            renderer.Alive?.SharedMaterial = material;
    }

    Dictionary<string, Material?> Prepare()
    {
        Dictionary<string, Material?> map = [];
        foreach (var pair in swapMaterials)
            map[pair.Key] = pair.Value;

        var names = map.Values.Select(material => material.Alive?.Name).ToHashSet();
        swapRenderers = Array.FindAll(Host.AllBelow<Renderer>(), renderer =>
            renderer.SharedMaterial != null && names.Contains(renderer.SharedMaterial.Name));
        return map;
    }
}
