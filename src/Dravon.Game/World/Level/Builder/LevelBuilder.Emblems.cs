namespace Dravon;

public sealed partial class LevelBuilder
{
    const string EmblemFolder = "Assets/Content/Base/Environments/Placements/Textures";

    // The logo, then its mask.
    readonly List<(string Path, AssetRef Asset)> islandClanTextures = [], playerClanTextures = [];

    /// <summary>The icon of the player's cartel; -1 without one.</summary>
    /// <remarks>Not the profile's: that is the icon of whichever cartel was looked at last.</remarks>
    public static int PlayerClanIndex => CartelDataManager.Instance.GetCachedPlayerCartelData().Icon;

    public Steps LoadIslandClanTextures(int islandClanIndex) => LoadClanTextures(islandClanTextures, islandClanIndex);

    public Steps LoadPlayerClanTextures() => LoadClanTextures(playerClanTextures, PlayerClanIndex);

    public void UnloadIslandClanTextures() => UnloadClanTextures(islandClanTextures);

    public void UnloadPlayerClanTextures() => UnloadClanTextures(playerClanTextures);

    public void InstallIslandClanEmblems(SceneObject? root) => InstallClanEmblems(islandClanTextures, root);

    public void InstallPlayerClanEmblems(SceneObject? root) => InstallClanEmblems(playerClanTextures, root);

    static Steps LoadClanTextures(List<(string Path, AssetRef Asset)> textures, int clanIndex)
    {
        UnloadClanTextures(textures);
        foreach (var kind in (string[])["Logo", "LogoMask"])
        {
            var path = $"{EmblemFolder}/CLN_{kind}_{Math.Max(clanIndex, 0):D2}.png";
            if (AssetManager.LoadAsset(path) is { } asset)
                textures.Add((path, asset));
        }

        yield return Wait.While(() => !textures.TrueForAll(texture => texture.Asset.Loaded));
    }

    static void UnloadClanTextures(List<(string Path, AssetRef Asset)> textures)
    {
        textures.ForEach(texture => AssetManager.UnloadAsset(texture.Path));
        textures.Clear();
    }

    static void InstallClanEmblems(List<(string Path, AssetRef Asset)> textures, SceneObject? root)
    {
        if (root == null || textures is not [var logo, var mask])
            return;

        foreach (var brand in root.AllBelow<ClanBrand>())
        {
            if (brand.Get<Renderer>().Alive is not { } renderer || brand.MatIndex < 0
                || brand.MatIndex >= renderer.MaterialCount
                || renderer.MaterialAt(brand.MatIndex).Alive is not { } material)
                continue;

            material.Set("_MainTex", logo.Asset.Asset as Texture);
            material.Set("_MaskTex", mask.Asset.Asset as Texture);
        }
    }
}
