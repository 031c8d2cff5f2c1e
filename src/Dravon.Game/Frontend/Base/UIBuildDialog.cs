namespace Dravon;

/// <summary>The menu of what can be built.</summary>
public sealed partial class UIBuildDialog : Script
{
    public static void ShowAndFocus(string buildingType, string baseID)
    {
    }
}
