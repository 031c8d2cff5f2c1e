namespace Dravon;

public sealed partial class TutorialEventManager
{
    // Later: the member whom the lesson on swapping wants in the boat, and the one who is to make room.
    public MetaID? EquipSquadNew { get; set; }

    public MetaID? EquipSquadOld { get; set; }

    // Later: also the step's twin in the other set of lessons.
    public TutorialData? GetActiveEither(string id) => GetActive(id);

    // Later: whether the profile has marked it as done.
    public bool CheckDone(string id) => false;

    public void SetActiveTutorialID(string? id)
    {
        // Later: remembers the step that is being given.
    }
}

public sealed partial class TutorialDialog
{
    public static void OpenTutorialConversation(string key, Action? onFinish, float initialDelay)
    {
        // Later: lets the guide say the lines of that text.
    }

    public static void DoHeroPoints2()
    {
        // Later: explains the skill charts, if that lesson is due.
    }
}

public sealed partial class UITutorialArrow
{
    public static void TrackBetween(
        UIElement element1, UIElement element2, Position position, ZTrack zTrack, int zOffset, string layerName)
    {
        // Later: moves from the one to the other.
    }
}
