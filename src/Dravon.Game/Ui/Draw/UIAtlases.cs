/*
 * Holds the front end's atlases and loads or forgets their materials together, for the active
 * definition, passing over slots without a live atlas.
 */
namespace Dravon;

/// <summary>The atlases of the front end, by what they show.</summary>
public sealed class UIAtlases
{
    public UIAtlas? AtlasCartelIcons;
    public UIAtlas? AtlasSocial;
    public UIAtlas? AtlasLeagueIcons;
    public UIAtlas? AtlasUIElements;

    /// <summary>
    /// An atlas left out here is missed by both loops.
    /// </summary>
    UIAtlas?[] All => [AtlasCartelIcons, AtlasSocial, AtlasLeagueIcons, AtlasUIElements];

    public void LoadAtlasMaterials()
    {
        foreach (var atlas in All)
            atlas.Alive?.LoadMaterial();
    }

    public void DestroyAtlasMaterials()
    {
        foreach (var atlas in All)
            atlas.Alive?.DestroyMaterial();
    }
}
