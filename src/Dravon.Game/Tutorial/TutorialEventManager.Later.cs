namespace Dravon;

public sealed partial class TutorialEventManager
{
    // Later: the first of the lessons in a mission that is due.
    public TutorialData? GetActiveTutorialMission() => null;
}
