namespace Dravon;

/// <summary>Two keys are the same when their texts are; the hash only finds them faster.</summary>
public sealed class IslandAssetKeyComparer : IEqualityComparer<IslandAssetKey>
{
    public static readonly IslandAssetKeyComparer Instance = new();

    public bool Equals(IslandAssetKey? x, IslandAssetKey? y) => x == y;

    public int GetHashCode(IslandAssetKey obj) => obj.ComparerHash;
}
