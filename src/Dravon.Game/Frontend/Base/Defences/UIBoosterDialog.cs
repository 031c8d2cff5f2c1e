namespace Dravon;

/// <summary>Shows a booster's boost, and draws another.</summary>
public sealed partial class UIBoosterDialog
{
    // Later: opens the dialog for the building that the context panel has selected.
    public static void Show() { }
}
