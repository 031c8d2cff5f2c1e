namespace Dravon;

/// <summary>Arms the headquarters with guns and a mech.</summary>
public sealed partial class ModalHQDefenceDialog
{
    // Later: opens the dialog.
    public static void InvokeAsync() { }
}
