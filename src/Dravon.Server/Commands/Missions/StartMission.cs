namespace Dravon.Server;

/// <summary>Lets the player into the stage that they have reached, and takes its price.</summary>
sealed class StartMission : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (Start(profile.Data.Missions.Find(request.Strs.FirstOrDefault()), profile) is { } refusal)
            reply.Refuse(refusal);
        else
            reply.Answer(new MetaProceedPlayMission { GoodToGo = true });
    }

    static string? Start(MetaMissionData? mission, PlayerProfile profile)
    {
        if (mission == null || !mission.IsPlayable(profile.Now)
            || (mission.IsRaidMission && !CartelBoss.MayAttack(profile, mission)))
            return "mission not open";

        var stat = profile.MissionStat(mission.Hash);
        mission.BringIntoCycle(stat, profile.Now);
        stat.Cycle ??= mission.CycleTimeStamp(profile.Now);
        if (mission.GetStage(stat.Stage) is not { } stage || !profile.Context.Criteria.Hold(stage.VisRequirement))
            return Refusals.Locked;
        if (stage.PlayCost(stat) is not { } price)
            return "no plays left";
        if (!profile.Pay(price))
            return Refusals.CannotPay;

        var running = profile.State<RunningMission>();
        (running.Hash, running.Stage, running.IsReplay) = (mission.Hash, stat.Stage, !stage.Playable(stat));
        stat.Played++;
        stat.TotalPlayed++;
        return null;
    }
}
