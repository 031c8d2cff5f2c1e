namespace Dravon;

/// <summary>One kind of enemy: how it looks at each level, and how it acts.</summary>
public sealed partial class EnemyDefinition
{
    public string? RawAssetInfoForLevel(int level, int detailLevel, bool canUseLoMemAssets) => null;
}
