namespace Dravon;

/// <summary>The two buttons over a building that is not bought yet.</summary>
public sealed partial class UIBuildConfirmation : Script
{
    public static void SetOKButtonState(bool enabled)
    {
    }
}
