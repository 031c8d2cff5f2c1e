namespace Dravon;

public sealed partial class MissionManager
{
    /// <returns>The reason that counts.</returns>
    public static LevelController.LevelExitReason EndMission(LevelController.LevelExitReason reason) => reason;

    public void RequestStartMission(string missionUID, ServerResponseDel del) => del(true);

    public void RequestProceedMission(string missionUID, ServerResponseDel del) => del(true);

    public void RequestEndMission(ServerResponseDel del) => del(false);
}
