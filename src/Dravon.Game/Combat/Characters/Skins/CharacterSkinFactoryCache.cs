namespace Dravon;

/// <summary>Keeps a few skins built for the menus. One that is not in use makes room for the next.</summary>
public sealed class CharacterSkinFactoryCache(int maxFactories)
{
    /// <summary>Oldest first, those that are loading included.</summary>
    readonly OrderedDictionary<string, CharacterSkinFactory> skinFactoryMap = [];

    /// <param name="callback">
    /// Gets null for a skin that cannot be built, and while all room is in use. Take a figure at once: until then the
    /// factory counts as unused.
    /// </param>
    public void GetSkinFactory(string skinID, Action<CharacterSkinFactory?> callback)
    {
        if (!skinFactoryMap.TryGetValue(skinID, out var factory))
        {
            if (CharacterManager.Instance.SkinDefinition(skinID) is not { } skin || !MakeRoom())
            {
                callback(null);
                return;
            }

            skinFactoryMap[skinID] = factory = new CharacterSkinFactory(skin);
        }

        factory.Load(error => callback(error ? null : factory));
    }

    public void Release()
    {
        var factories = skinFactoryMap.Values.ToList();
        skinFactoryMap.Clear();
        factories.ForEach(factory => factory.Release());
    }

    bool MakeRoom()
    {
        for (var i = 0; i < skinFactoryMap.Count && skinFactoryMap.Count >= maxFactories; i++)
        {
            if (skinFactoryMap.GetAt(i).Value is not { Unused: true } factory)
                continue;

            skinFactoryMap.RemoveAt(i--);
            factory.Release();
        }

        return skinFactoryMap.Count < maxFactories;
    }
}
