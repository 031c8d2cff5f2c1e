namespace Dravon.Server;

/// <summary>Makes it as if the player had never played a mission.</summary>
sealed class DebugResetAllMissions : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        foreach (var stat in profile.MissionStats)
        {
            stat.BeginStage(0);
            stat.TotalPlayed = stat.TotalWon = stat.TotalLost = stat.TotalKilledBoss = stat.TotalBossDamage = 0;
        }
    }
}
