namespace Dravon;

/// <summary>Loads and reloads one gun or garage.</summary>
public sealed partial class ModalBuildingDefenceDialog
{
    // Later: opens the dialog for that building.
    public static void InvokeAsync(MetaID cardID) { }
}
