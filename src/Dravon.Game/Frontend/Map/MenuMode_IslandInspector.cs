namespace Dravon;

/// <summary>The screen that shows somebody else's island before a raid.</summary>
public sealed partial class MenuMode_IslandInspector : MenuMode
{
    public static void ShowIslandForPlayer(MetaID playerID, int playerVisibleLeague, int playerVisibleTrophies) =>
        MenuController.TransitionToMode(MenuModes.IslandInspector, playerID, playerVisibleLeague, playerVisibleTrophies);
}
