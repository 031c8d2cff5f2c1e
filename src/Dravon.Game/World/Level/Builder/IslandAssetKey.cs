namespace Dravon;

/// <summary>One asset that an island needs.</summary>
/// <param name="Key">The friendly id or ground code by which the build asks for it.</param>
/// <param name="Value">What the asset manager knows it by.</param>
public sealed record IslandAssetKey(string Key, string Value)
{
    public int ComparerHash { get; } = GlobalStringCache.GetHashCode($"{Key}__{Value}");

    public override int GetHashCode() => ComparerHash;
}
