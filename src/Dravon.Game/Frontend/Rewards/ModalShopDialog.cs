namespace Dravon;

/// <summary>The shop for gems.</summary>
public sealed partial class ModalShopDialog
{
    public static void InvokeAsync()
    {
        // Later: loads the group "Dialogs" and opens the shop.
    }

    public static void ForceDismissDialog()
    {
        // Later: closes it at once if it shows.
    }
}
