namespace Dravon;

public sealed partial class UIManager
{
    readonly record struct UIAtlasRef(UIAtlas Atlas, UIAtlas.UILOD UiLod);

    readonly OrderedDictionary<string, UIAtlasRef> registeredAtlasAssets = new(StringComparer.Ordinal);

    public void RegisterAtlasAsset(UIAtlas atlas, UIAtlas.UILOD lod) =>
        registeredAtlasAssets[atlas.Name] = new(atlas, lod);

    /// <summary>Each atlas loads its material again when it is next drawn.</summary>
    public void UnloadAllRegisteredAtlasAssets()
    {
        foreach (var (atlas, lod) in registeredAtlasAssets.Values)
            lod.ForceUnloadMaterial(atlas.AssetDeployType, lockMaterial: false);
    }

    /// <summary>Knows only atlases that have been drawn or loaded; the first one that has the sprite wins.</summary>
    public UIAtlas? FindAltlasContainingSprite(string spriteName, out int index)
    {
        foreach (var (atlas, _) in registeredAtlasAssets.Values)
        {
            index = atlas == null ? -1 : atlas.GetSpriteIndex(spriteName);
            if (index >= 0)
                return atlas;
        }

        index = -1;
        return null;
    }
}
