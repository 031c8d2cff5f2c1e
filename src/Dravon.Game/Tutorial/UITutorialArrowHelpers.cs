namespace Dravon;

/// <summary>Knows which hint is being given, and where it wants the player to go.</summary>
public static partial class UITutorialArrowHelpers
{
    public enum TutorialType
    {
        None = 0, Quests = 2, HeroPoints = 3, JoinCartel = 5, FreeGacha = 7, InboxRewards = 10, CollectLoot, BargesFull,
        CollectBarge, EquipSquad = 17,
    }

    static UITutorialArrowHelpers() => GameLoop.OnReset(() => CurrentType = TutorialType.None);

    public static TutorialType CurrentType { get; set; }

    // Later: the screen that the lesson leads to.
    public static MenuModes GetFocusOn_BottomStripMode() => MenuModes.NoMode;

    // Later: starts the lesson that is due on that screen.
    /// <returns>Whether a lesson has started.</returns>
    public static bool LaunchTutorialInsteadOfMenuMode(MenuModes mode) => false;

    // Later: the mission whose plot the lesson points at, or the carrier's.
    public static string? GetFocusOn_Archipelago(bool forcePVPShip) => GetFocusOn_ArchipelagoMissions();

    // Later: the mission that the lesson wants played.
    public static string? GetFocusOn_ArchipelagoMissions() => null;
}
