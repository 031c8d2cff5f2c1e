namespace Dravon;

/// <summary>The screen that shows somebody else's island before a raid.</summary>
public sealed partial class MenuMode_IslandInspector : MenuMode
{
    public static void ShowIslandForPlayer(MetaID playerID, int playerVisibleLeague, int playerVisibleTrophies) =>
        MenuController.TransitionToMode(
            MenuModes.IslandInspector, playerID, playerVisibleLeague, playerVisibleTrophies);

    static MenuMode_IslandInspector() =>
        GameLoop.OnReset(() => (PlayerBaseID, PlayerBaseIslandCards, PlayerBaseMissionDecks) = (null, null, null));

    /// <summary>The player whose base is on show; null for any other island.</summary>
    public static MetaID? PlayerBaseID { get; set; }

    public static IslandCards? PlayerBaseIslandCards { get; set; }

    public static MissionDecks? PlayerBaseMissionDecks { get; set; }
}
