namespace Dravon;

/// <summary>The leagues, and what the leaderboard screens remember.</summary>
public sealed partial class LeaderboardUIManager : MonoSingletonAuto<LeaderboardUIManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("Leagues.JSON", _ => { });
}
