namespace Dravon;

/// <summary>One kind of enemy: how it looks at each level, and how it acts.</summary>
public sealed class EnemyDefinition
{
    public string FriendlyID = "";

    /// <summary>"name:value": the value stands for "&lt;name&gt;" in every asset.</summary>
    public string[] AssetPathTokens = [];

    /// <summary>"label:asset" for each level, in high and low detail.</summary>
    public string[] AssetInfoLevelsH = [], AssetInfoLevelsL = [];

    /// <summary>The same for machines with little memory, if it differs.</summary>
    public string[] AssetInfoLevelsH_loMem = [], AssetInfoLevelsL_loMem = [];

    public string AiString = "";

    /// <summary>What a member of the squad with this body wears, like a jetpack.</summary>
    public string Equipment = "";

    List<string>? assetInfoLevelH, assetInfoLevelL, assetInfoLevelH_loMem, assetInfoLevelL_loMem;

    /// <summary>The key of the factory that makes the model; levels past the last look like the last.</summary>
    /// <param name="detailLevel">1 for high detail.</param>
    /// <returns>Null for a kind that has no model.</returns>
    public string? AssetInfoForLevel(int level, int detailLevel, bool canUseLoMem)
    {
        var assets = (detailLevel == 1, canUseLoMem) switch
        {
            (true, true) when AssetInfoLevelsH_loMem.Length > 0 =>
                assetInfoLevelH_loMem ??= BuildAssetInfoLevels(AssetInfoLevelsH_loMem),
            (false, true) when AssetInfoLevelsL_loMem.Length > 0 =>
                assetInfoLevelL_loMem ??= BuildAssetInfoLevels(AssetInfoLevelsL_loMem),
            (true, _) => assetInfoLevelH ??= BuildAssetInfoLevels(AssetInfoLevelsH),
            (false, _) => assetInfoLevelL ??= BuildAssetInfoLevels(AssetInfoLevelsL),
        };
        return assets.Count == 0 ? null : assets[Math.Clamp(level, 0, assets.Count - 1)];
    }

    /// <summary>The bare name of the skin or template.</summary>
    public string? RawAssetInfoForLevel(int level, int detailLevel) =>
        AssetInfoForLevel(level, detailLevel, canUseLoMem: false)?.Replace("SK:", "").Replace("PF:", "");

    /// <summary>Labels only tell the entries apart: the level is the place in the list.</summary>
    public List<string> BuildAssetInfoLevels(string[] levels)
    {
        Dictionary<string, string> assets = [];
        foreach (var entry in levels)
        {
            if (entry.Split(':', 2) is [var label, var asset])
                assets[label] = WithTokens(asset);
            else
                Log.Error($"Enemy {FriendlyID}: the asset \"{entry}\" has no level");
        }

        return [.. assets.Values];
    }

    string WithTokens(string asset)
    {
        foreach (var (name, value) in Pairs.Texts(AssetPathTokens))
            asset = asset.Replace($"<{name}>", value);

        return asset;
    }
}
