namespace Dravon;

/// <summary>The steps of the tutorial, and how far the player is in them.</summary>
public sealed partial class TutorialEventManager : MonoSingletonAuto<TutorialEventManager>
{
    /// <summary>Off, every step counts as complete and none as active.</summary>
    public bool DebugNewTutorial { get; set; }

    /// <summary>The player wants to be shown hints.</summary>
    public bool Hints { get; set; } = true;

    public LevelController.LevelExitReason PrevMissionExitReason { get; set; }

    public Steps ReadStatus_Async(ServerResponseDel del)
    {
        var answer = new ServerWait();
        ProfileManager.Instance.RequestGetClientData(answer.Done);
        yield return answer;
        del(answer.Failed);
    }

    public void CheckConsumeMissionTutorials()
    {
        // Later: marks the lessons of the missions that are won as done.
    }

    // Later: the factor that the active step gives the squad's health in its mission.
    public float GetActiveTutorialMissionScaling(string missionID, int stage) => 1;

    // Later: the step, if its criteria hold and it is not done.
    /// <returns>Null unless the step is active.</returns>
    public TutorialData? GetActive(string id) => null;

    // Later: asks the profile. With no lessons to give, all count as done but the one that opens the chat.
    /// <summary>A step that is unknown is not complete.</summary>
    public bool IsComplete(string friendlyID) => !DebugNewTutorial || friendlyID != "enterName_1";

    // Later: also marks it as done.
    /// <returns>Whether it was done before.</returns>
    public bool CheckAndSetDone(string friendlyID) => IsComplete(friendlyID);

    public int MainMenuSinceGoldNag { get; set; }

    public bool IsActive(string id) => GetActive(id) != null;

    // Later: also for the step's twin in the other set of lessons.
    public bool IsActiveEither(string id) => IsActive(id);

    // Later: the id of the step that is due.
    public string GetActiveTutorialID() => "";

    public void Consume(string id)
    {
        // Later: marks the step done, here and on the server.
    }
}
