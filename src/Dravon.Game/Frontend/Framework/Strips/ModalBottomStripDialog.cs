namespace Dravon;

/// <summary>The strip below the screens, with a button for each of the five main ones.</summary>
public sealed partial class ModalBottomStripDialog : ModalDialogBase
{
    public static void HighlightMode(MenuModes mode)
    {
    }

    public static bool GetPlayNewScreenSFXOnBegin(MenuModes mode) => false;

    public static void PromoteToAboveFader(int faderZIndex)
    {
    }

    public static void DemoteToBehindFader()
    {
    }

    public static void Disable()
    {
    }
}
