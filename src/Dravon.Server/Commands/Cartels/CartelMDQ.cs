namespace Dravon.Server;

/// <summary>Tells how far other captains have climbed a ladder: one record for each who is named.</summary>
sealed class CartelMDQ : Command
{
    const int MostCaptains = 50, MostTries = 6;

    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var mission = profile.Data.Missions.Find(request.Strs.FirstOrDefault());
        reply.Answer(request.UIDs.Take(MostCaptains).Select(id => Climb(profile.World.Find(id), mission)).ToArray());
    }

    /// <summary>They stand about where the stages grow stronger than their own base.</summary>
    static MetaMissionStat Climb(Captain? captain, MetaMissionData? mission)
    {
        if (captain == null || mission == null)
            return new MetaMissionStat { Hash = mission?.Hash };

        var chance = captain.ChanceFor(mission.Hash);
        var beaten = mission.Stages.Count(stage => stage.SkillLevel <= captain.Strength) + chance.RandomInt(-1, 2);
        return new MetaMissionStat
        {
            Hash = mission.Hash,
            Stage = Math.Clamp(beaten, 0, mission.Stages.Count - 1),
            Played = chance.RandomInt(1, MostTries),
        };
    }
}
