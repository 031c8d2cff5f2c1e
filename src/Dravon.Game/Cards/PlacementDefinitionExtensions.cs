using System.Runtime.CompilerServices;

namespace Dravon;

/// <summary>The model that shows an obstacle in the present theme.</summary>
public static class PlacementDefinitionExtensions
{
    static readonly ConditionalWeakTable<PlacementCardDefinition, Dictionary<string, List<string>>> ResolvedAssetMap =
        [];

    extension(PlacementCardDefinition placement)
    {
        public static PlacementCardDefinition? Definition(MetaCard? card) =>
            CardDefinitionManager.Instance.CardDefinition<PlacementCardDefinition>(card?.FID);

        /// <returns>Empty for a base definition, and for an obstacle that has been cleared.</returns>
        public string AssetKey(int levelOfDetail)
        {
            if (string.IsNullOrEmpty(placement.BaseID))
                return "";

            var byTheme = ResolvedAssetMap.GetValue(
                placement,
                static level => ThemeManager.Instance.ResolveAssetPaths(Paths(level), Paths(level.BaseDefinition())));
            return ThemeManager.Instance.CurrentAssetKey(byTheme, levelOfDetail);
        }
    }

    static string[] Paths(PlacementCardDefinition? placement) =>
        (DeviceSettings.UseSmallMemoryModel ? placement?.TokenizedAssetPathALL_loMem : null)
            ?? placement?.TokenizedAssetPathALL
            ?? [];
}
