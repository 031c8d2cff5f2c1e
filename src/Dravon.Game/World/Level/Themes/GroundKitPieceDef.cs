namespace Dravon;

/// <summary>One kind of ground of GroundKitPieceDefs.JSON.</summary>
public sealed class GroundKitPieceDef
{
    public string FriendlyID = "";

    /// <summary>The ground code.</summary>
    public string ShortID = "";

    /// <summary>The piece whose tokens complete this one's paths. Without one there is no asset.</summary>
    public string? BaseID;

    public string[]? TokenizedAssetPathALL, TokenizedAssetPathALLFallback;
    public bool CanBuildOn = true;
    public bool RequiresScaling = true;

    Dictionary<string, List<string>>? resolvedAssetMap, resolvedFallbackMap;

    public GroundKitPieceDef? BaseDefinition() =>
        string.IsNullOrEmpty(BaseID) ? this : LevelBuilder.Instance.FindKitPieceGround(BaseID);

    public string AssetKey(int loHi) => KeyOf(ref resolvedAssetMap, piece => piece.TokenizedAssetPathALL, loHi);

    public string AssetKeyFallback(int loHi) =>
        KeyOf(ref resolvedFallbackMap, piece => piece.TokenizedAssetPathALLFallback, loHi);

    string KeyOf(ref Dictionary<string, List<string>>? resolved, Func<GroundKitPieceDef, string[]?> paths, int loHi)
    {
        // A record that is its own base holds only tokens.
        if (BaseDefinition() is not { } tokens || tokens == this)
            return "";

        resolved ??= ThemeManager.Instance.ResolveAssetPaths(paths(this), paths(tokens));
        return ThemeManager.Instance.CurrentAssetKey(resolved, loHi);
    }
}
