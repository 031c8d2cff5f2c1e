namespace Dravon;

/// <summary>The screen that shows a cartel and its members.</summary>
public sealed partial class MenuMode_CartelView : MenuMode
{
    // Later: fetches the cartel before the screen opens.
    public static void ShowWithCartel(MetaID cartelID) =>
        MenuController.TransitionToMode(MenuModes.CartelView, cartelID);
}
