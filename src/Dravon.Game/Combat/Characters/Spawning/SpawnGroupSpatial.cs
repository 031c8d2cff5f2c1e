namespace Dravon;

/// <summary>Gathers the locators below it under a key.</summary>
public sealed partial class SpawnGroupSpatial : Script
{
    public string GroupKey = "A";
}
