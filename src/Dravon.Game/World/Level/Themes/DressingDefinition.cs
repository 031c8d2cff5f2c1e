namespace Dravon;

/// <summary>One plant or stone of GroundDressingDefs.JSON.</summary>
public sealed class DressingDefinition
{
    /// <summary>The record that holds the tokens for all others.</summary>
    public const string BaseID = "dressingBase";

    public string FriendlyID = "";

    /// <summary>The quality levels at which it exists; null for all.</summary>
    public int[]? ValidLODs;

    public string[]? TokenizedAssetPathALL;

    Dictionary<string, List<string>>? resolvedAssetMap;

    public static DressingDefinition? BaseDefinition() => ThemeManager.Instance.GetDressingDefinition(BaseID);

    public string AssetKey(int qualityLevel)
    {
        if (ValidLODs?.Contains(qualityLevel) == false)
            return "";

        resolvedAssetMap ??=
            ThemeManager.Instance.ResolveAssetPaths(TokenizedAssetPathALL, BaseDefinition()?.TokenizedAssetPathALL);
        return ThemeManager.Instance.CurrentAssetKey(resolvedAssetMap, qualityLevel);
    }
}
