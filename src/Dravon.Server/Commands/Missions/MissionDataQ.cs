namespace Dravon.Server;

/// <summary>Sends the player's records of the named missions as they stand in the present cycle.</summary>
sealed class MissionDataQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        foreach (var hash in request.Strs)
        {
            if (profile.Data.Missions.Find(hash) is not { } mission)
                continue;

            var stat = profile.FindMissionStat(hash) ?? new MetaMissionStat { Hash = hash };
            mission.BringIntoCycle(stat, profile.Now);
            reply.Send(MetaMessageResponseID.ResponseMetaMissionStats, stat);
        }
    }
}
