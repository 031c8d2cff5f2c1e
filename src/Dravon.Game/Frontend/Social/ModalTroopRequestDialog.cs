namespace Dravon;

/// <summary>Asks the cartel for guards.</summary>
public sealed partial class ModalTroopRequestDialog
{
    // Later: opens the request, or tells that it takes a cartel and a boot camp.
    public static void CheckAndInvokeAsync() { }
}
