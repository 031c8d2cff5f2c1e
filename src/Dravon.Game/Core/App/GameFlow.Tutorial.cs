namespace Dravon;

public static partial class GameFlow
{
    /// <summary>A new player's first mission comes before the front end, again and again until it is won.</summary>
    /// <remarks>
    /// A request that fails ends the stage with a restart forced, so that the boot makes another pass.
    /// </remarks>
    public static Steps PlayTutorial()
    {
        var tutorial = TutorialEventManager.Instance;
        yield return AskOrRestart(done => StartRoutine(tutorial.ReadStatus_Async(done)));
        if (GameFlowController.ForceRestart || !IsFirstPlayDue())
            yield break;

        if (Lesson.FirstPlay.Target is not { } missionUID)
        {
            Log.Error($"The tutorial step \"{Lesson.FirstPlay.ID}\" names no mission.");
            yield break;
        }

        var files = Profile.GetServerFileGroup("PostBoot");
        yield return AskOrRestart(done => StartRoutine(files.RequestFiles_Async(null, done)));
        if (GameFlowController.ForceRestart)
            yield break;

        foreach (var group in (string[])["FrontEnd", "InGameCommon", "InGameSpecific"])
            HUDManager.Instance.Alive?.CreateHUDGroup(group);

        do
            yield return Wait.For(PlayFirstMission(missionUID));
        while (!GameFlowController.ForceRestart && IsFirstPlayDue());
    }

    static Steps PlayFirstMission(string missionUID)
    {
        yield return AskOrRestart(done => MissionManager.Instance.RequestStartMission(missionUID, done));
        if (!GameFlowController.ForceRestart)
            yield return AskOrRestart(done => MissionManager.Instance.RequestProceedMission(missionUID, done));
        if (!GameFlowController.ForceRestart)
            yield return Flow.StartFlowStage(RunLevel(canShowAds: false), "MainGame");
    }

    static bool IsFirstPlayDue()
    {
        TutorialEventManager.Instance.CheckConsumeMissionTutorials();
        return Lesson.FirstPlay.IsDue;
    }

    /// <summary>A success leaves the flag alone: somebody else may have asked for the restart.</summary>
    static ServerWait AskOrRestart(Action<ServerResponseDel> request) => Ask(done => request(error =>
    {
        GameFlowController.ForceRestart |= error;
        done(error);
    }));
}
