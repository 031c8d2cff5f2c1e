namespace Dravon;

/// <summary>The settings of the fight that is being played.</summary>
public static partial class DravonSettings
{
    public static string IslandName { get; private set; } = "";

    public static string IslandNamePrev { get; set; } = "";

    public static void Initialise() => IslandName = "";
}
