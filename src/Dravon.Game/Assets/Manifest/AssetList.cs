using System.Text.Json.Serialization;

namespace QOR;

/// <summary>The manifest: every installed asset, found by path, GUID or bundle.</summary>
public sealed class AssetList
{
    readonly Dictionary<string, AssetInfo> assetNameToAssetMap = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, AssetInfo> assetGUIDToAssetMap = [];
    readonly Dictionary<string, List<AssetInfo>> assetBundleNameToAssetsMap = [];
    readonly Dictionary<string, List<AssetInfo>> assetBundleNormalisedNameToAssetsMap = [];
    List<AssetFallbackSet> assetFallbacks = [];

    [JsonPropertyName("dataVersion")]
    public int DataVersion { get; set; } = -1;

    [JsonPropertyName("assetInfo")]
    public List<AssetInfo> AssetInfo { get; set => field = value?.FindAll(info => info != null) ?? []; } = [];

    public static string Serialize(AssetList assetList) => QORJson.ToJson(assetList, QORJson.JsonLib.MapperJson);

    /// <summary>The maps are not built.</summary>
    /// <exception cref="System.Text.Json.JsonException">The text is no stored list.</exception>
    public static AssetList? DeSerialize(string jsonString) =>
        QORJson.ToObject<AssetList>(jsonString, QORJson.JsonLib.ReflectionJson);

    /// <summary>Lines that begin no set, and sets that name no asset or no root, are left out.</summary>
    public static List<AssetFallbackSet> BuildAssetFallbackList(IReadOnlyList<string?>? rawFallbacks)
    {
        var sets = new List<AssetFallbackSet>();
        for (var index = 0; index < rawFallbacks?.Count;)
        {
            if (!AssetFallbackSet.IsHeader(rawFallbacks[index]))
            {
                index++;
                continue;
            }

            var set = new AssetFallbackSet();
            index = set.Parse(rawFallbacks, index);
            if (set is { FallbackAsset.Length: > 0, RootPattern: not null })
                sets.Add(set);
        }

        return sets;
    }

    public void BuildAssetFallbacks(IReadOnlyList<string?>? rawFallbacks) =>
        assetFallbacks = BuildAssetFallbackList(rawFallbacks);

    public void BuildAssetMaps()
    {
        assetNameToAssetMap.Clear();
        assetGUIDToAssetMap.Clear();
        assetBundleNameToAssetsMap.Clear();
        assetBundleNormalisedNameToAssetsMap.Clear();
        foreach (var info in AssetInfo)
        {
            assetNameToAssetMap[info.SourcePath] = info;
            assetNameToAssetMap.TryAdd(Path.ChangeExtension(info.SourcePath, null), info);
            assetGUIDToAssetMap[info.Guid] = info;
            Append(assetBundleNameToAssetsMap, info.BundlePath, info);
            Append(assetBundleNormalisedNameToAssetsMap, info.NormalisedBundlePath, info);
        }

        static void Append(Dictionary<string, List<AssetInfo>> map, string bundle, AssetInfo info)
        {
            if (!map.TryGetValue(bundle, out var entries))
                map[bundle] = entries = [];
            entries.Add(info);
        }
    }

    /// <param name="asset">A GUID, or a source path in any case, whose extension may be left out.</param>
    public AssetInfo? FindAsset(string? asset)
    {
        // A fallback may need a fallback itself, but a longer chain than there are sets runs in a circle.
        for (var hops = 0; !string.IsNullOrEmpty(asset) && hops <= assetFallbacks.Count; hops++)
        {
            if (assetNameToAssetMap.TryGetValue(asset, out var info)
                || assetGUIDToAssetMap.TryGetValue(asset.ToLowerInvariant(), out info))
            {
                return info;
            }

            asset = FallbackFor(asset);
        }

        return null;
    }

    public AssetInfo? FindAssetInfoByBundle(string asset) => FindAllAssetInfoByBundle(asset)?[0];

    public List<AssetInfo>? FindAllAssetInfoByBundle(string asset) =>
        EntriesOf(asset) ?? EntriesOf(asset.ToLowerInvariant());

    List<AssetInfo>? EntriesOf(string bundle) => assetBundleNameToAssetsMap.GetValueOrDefault(bundle)
        ?? assetBundleNormalisedNameToAssetsMap.GetValueOrDefault(bundle);

    string? FallbackFor(string asset)
    {
        foreach (var set in assetFallbacks)
        {
            if (set.TryGetAssetName(asset) is { Length: > 0 } name)
                return name;
        }

        return null;
    }

    /// <summary>An asset that stands in for missing ones whose names fit a root and one of some patterns.</summary>
    public sealed class AssetFallbackSet
    {
        public string FallbackAsset { get; private set; } = "";

        public string? RootPattern { get; private set; }

        public List<string> MatchingPatterns { get; } = [];

        /// <summary>Reads the header line at the index, the root line after it, and the patterns.</summary>
        /// <returns>Where the next set begins.</returns>
        public int Parse(IReadOnlyList<string?> rawFallbacks, int index)
        {
            FallbackAsset = SecondField(rawFallbacks[index++]) ?? "";
            if (index < rawFallbacks.Count)
                RootPattern = SecondField(rawFallbacks[index++]);

            for (; index < rawFallbacks.Count && !IsHeader(rawFallbacks[index]); index++)
            {
                if (rawFallbacks[index] is { } pattern)
                    MatchingPatterns.Add(pattern.ToLowerInvariant());
            }

            return index;
        }

        /// <returns>The empty text if the name does not fit.</returns>
        public string TryGetAssetName(string asset)
        {
            var name = asset.ToLowerInvariant();
            return RootPattern != null && name.Contains(RootPattern) && MatchingPatterns.Exists(name.Contains)
                ? FallbackAsset
                : "";
        }

        internal static bool IsHeader(string? line) => line != null && line.Contains("fallback:");

        static string? SecondField(string? line) =>
            line?.Split(':') is [_, var second, ..] ? second.ToLowerInvariant() : null;
    }
}
