namespace Dravon;

public sealed partial class MissionManager
{
    /// <returns>The reason that counts.</returns>
    public static LevelController.LevelExitReason EndMission(LevelController.LevelExitReason reason) => reason;

    public void RequestStartMission(string missionUID, ServerResponseDel del) => del(true);

    public void RequestProceedMission(string missionUID, ServerResponseDel del) => del(true);

    public void RequestEndMission(ServerResponseDel del)
    {
        ReleaseMissionInstance();
        del(false);
    }

    /// <summary>Whether the last mission counts as won. Against a captain only the headquarters' fall does.</summary>
    public static bool MissionWin()
    {
        if (PreviousMissionInstance is not { ExitRequestGracefulFail: false } mission)
            return false;
        if (!mission.IsPVPMission && !mission.IsLocalBaseTestMission)
            return Instance.ExitReason == LevelController.LevelExitReason.MissionComplete;

        var headquarters = mission.IslandCards?.Buildings
            .FirstOrDefault(card => BuildingCardDefinition.Definition(card) is { IsHeadquarters: true });
        return headquarters != null && mission.BuildingHitPercent.GetValueOrDefault(headquarters.IID) == 100;
    }
}
