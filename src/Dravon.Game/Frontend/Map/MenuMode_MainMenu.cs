namespace Dravon;

/// <summary>The home screen.</summary>
public sealed partial class MenuMode_MainMenu : MenuMode
{
    public static void CheckForNewTutorial(MenuController.MenuModes mode)
    {
    }

    public static void UpdateTutorialArrow()
    {
    }

    public static void ClearOldTutorial()
    {
    }

    protected override string[] DoEnumerateScenes() => ["MenuScene_MainMenu"];
}
