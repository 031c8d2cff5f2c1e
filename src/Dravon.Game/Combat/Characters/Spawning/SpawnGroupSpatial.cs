namespace Dravon;

/// <summary>Gathers the locators below it under a key.</summary>
public sealed class SpawnGroupSpatial : Script
{
    public string GroupKey = "A";

    /// <summary>Those that are switched on themselves, whatever is above them.</summary>
    public IEnumerable<SpawnLocator> EnumerateSpawnLocators() =>
        Host.AllBelow<SpawnLocator>().Where(locator => locator.Host.Active);
}
