namespace Dravon;

/// <summary>The guide's conversation with the player.</summary>
public sealed partial class TutorialDialog : Script
{
    // Later: while a lesson waits for a touch on the island.
    public static bool IslandInteractionRequired() => false;

    // Later: while the guide speaks.
    public static bool IsActiveCheap() => false;

    // Later: the barge that the lesson points at.
    public static SceneObject? GetLootBarge(bool collectReward) => null;

    public static void DoJoinCartel1()
    {
        // Later: explains the list of cartels.
    }

    // Later: ends the lesson on cartels.
    public static void DoJoinedCartel() { }

    // Later: the number of the pier that the mission's stage insists on.
    public static int GetForcedPier() => -1;

    // Later: for any other than the forced pier, says why not and returns the forced one's number.
    public static int IsPierAllowed(int pierNumberUI) => -1;

    // Later: lets the characters say the lines first.
    public static void ShowCharacterConversation(string[] lines, Action? onComplete) => onComplete?.Invoke();

    // Later: ends the lesson on quests once the first has paid.
    public static void DoQuests2() { }

    // Later: asks whether the player wants reminders.
    public static void DoPushRequests() { }

    // Later: praises the first change of the ground.
    public static void DoFirstRaiseLand() { }

    // Later: explains a pier that is tapped before its lesson.
    public static void DoPierSelectEarly() { }

    // Later: goes on with the lesson on piers once all paths have been shown.
    public static void DoPierPVPUnlock2() { }

    // Later: ends the lesson on piers once a route has been shuffled.
    public static void DoPierPVPUnlock3() { }
}
