namespace Dravon;

/// <summary>What the menus keep built for as long as the front end lasts.</summary>
public sealed class UIAssetManager : MonoSingleton<UIAssetManager>
{
    readonly CharacterSkinFactoryCache skinFactoryCache = new(maxFactories: 4);

    public CharacterSkinFactoryCache SkinFactoryCache() => skinFactoryCache;
}
