namespace Dravon;

/// <summary>One asset that an island needs.</summary>
public sealed record IslandAssetKey(string Key, string Value);
