namespace Dravon;

/// <summary>The home screen.</summary>
public sealed partial class MenuMode_MainMenu
{
    public static void CheckForNewTutorial(MenuController.MenuModes mode)
    {
    }

    public static void UpdateTutorialArrow()
    {
    }
}
