namespace Dravon;

/// <summary>Reloads every gun of the island at once.</summary>
public sealed partial class UIRearmAllDialog
{
    // Later: opens the dialog with the price of all that is missing.
    public static void Show(MetaID cardID) { }
}
