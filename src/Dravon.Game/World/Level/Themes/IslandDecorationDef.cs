namespace Dravon;

/// <summary>One fixed piece of an island of IslandDecorationDefs.JSON: a sky, a beach, a pier.</summary>
public sealed class IslandDecorationDef
{
    public const string Cover = "IslandCover", Sky = "Sky", Pier = "Pier";

    public string FriendlyID = "";

    /// <summary>The decoration whose tokens complete this one's paths. Without one there is no asset.</summary>
    public string? BaseID;

    public string[]? TokenizedAssetPathALL;
    public bool RequiresScaling = true;
    public string? TypeID;

    // On which islands it is used. What is not given does not matter.
    public string? IslandType, LightingConditions, Vip;

    Dictionary<string, List<string>>? resolvedAssetMap;

    public IslandDecorationDef? BaseDefinition() =>
        string.IsNullOrEmpty(BaseID) ? this : LevelBuilder.Instance.FindIslandDecorationByFriendlyID(BaseID);

    public string AssetKey(int loHi)
    {
        // A record that is its own base holds only tokens.
        if (BaseDefinition() is not { } tokens || tokens == this)
            return "";

        resolvedAssetMap ??=
            ThemeManager.Instance.ResolveAssetPaths(TokenizedAssetPathALL, tokens.TokenizedAssetPathALL);
        return ThemeManager.Instance.CurrentAssetKey(resolvedAssetMap, loHi);
    }
}
