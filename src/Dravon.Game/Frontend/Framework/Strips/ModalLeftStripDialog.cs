namespace Dravon;

/// <summary>The strip at the left edge, with the chat.</summary>
public sealed partial class ModalLeftStripDialog : ModalDialogBase
{
    public static void Shutdown()
    {
    }
}
