namespace Dravon;

/// <summary>The conversation that welcomes the player in the first mission.</summary>
public sealed partial class GameTutorialDialog : Script
{
    // Later: until its last line has scrolled off.
    public bool IsActive => false;

    // Later: finds the dialog in the mission's HUD and opens the welcome on it.
    public static GameTutorialDialog? OpenFirstPlay() => null;

    public static void CloseTutorialDialog()
    {
        // Later: scrolls the dialog off.
    }

    public void DoOnClick()
    {
        // Later: goes on to the next line.
    }
}
