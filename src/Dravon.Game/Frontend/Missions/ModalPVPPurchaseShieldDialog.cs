namespace Dravon;

/// <summary>Sells shields against raids.</summary>
public sealed partial class ModalPVPPurchaseShieldDialog
{
    // Later: opens the dialog.
    public static void InvokeAsync() { }
}
