namespace Dravon.Server;

/// <summary>Settles the mission that was started: counts it, pays for a win and moves on to the next stage.</summary>
sealed class EndMission3 : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (Spoils.ReadEnd(request) is not { } end)
        {
            reply.Fail();
            return;
        }

        var running = profile.State<RunningMission>();
        if (profile.Data.Missions.Find(running.Hash) is not { } mission
            || mission.GetStage(running.Stage) is not { } stage)
        {
            Spoils.Refuse(reply);
            return;
        }

        running.Hash = null;
        var stat = profile.MissionStat(mission.Hash);
        var spoils = new Spoils(profile, PlayerProfile.Source.PvE);
        if (stage.ThereAreBosses ? FightBoss(end, stage, stat, profile) : end.W)
        {
            Pay(spoils, end, stage, profile.Data.Definitions);
            spoils.Prizes(running.IsReplay ? stage.ReplayReward : stage.WinReward);
            if (!running.IsReplay && profile.Data.Lessons.Contains(mission.Hash))
                profile.Give("commodityTutorial", 1);

            stat.Won++;
            stat.TotalWon++;
            if (!stage.Playable(stat) && stat.Stage + 1 < mission.Stages.Count)
                stat.BeginStage(stat.Stage + 1);
        }
        else
        {
            stat.Lost++;
            stat.TotalLost++;
        }

        spoils.Report(reply);
    }

    /// <summary>A boss keeps its wounds from one attempt to the next.</summary>
    /// <returns>Whether it has fallen.</returns>
    static bool FightBoss(MetaEndMissionData end, MetaStageData stage, MetaMissionStat stat, PlayerProfile profile)
    {
        var healthLeft = Math.Max(stage.BossHealth - stat.BossDamage, 0);
        var damage = end.W ? healthLeft : Math.Clamp(end.D, 0, healthLeft);
        stat.BossDamage += damage;
        stat.TotalBossDamage += damage;
        profile.Give("commodityBossAttacks", 1);
        if (damage < healthLeft)
            return false;

        stat.KilledBoss++;
        stat.TotalKilledBoss++;
        if (stage.BossesLeft(stat) != 0)
            stat.BossDamage = 0;
        return true;
    }

    internal static void Pay(Spoils spoils, MetaEndMissionData end, MetaStageData stage, CardCatalog catalog)
    {
        var (hitPoints, percentDestroyed) = (0, 0);
        var hits = (end.X ?? []).Zip(end.Y ?? [], end.P ?? []).ToList();
        foreach (var placed in stage.Placements)
        {
            if (catalog.CardDefinition<BuildingCardDefinition>(placed.CardFID) is not { } building)
                continue;

            hitPoints += building.HitPoints;
            if (!building.IsHeadquarters)
                percentDestroyed += Math.Clamp(
                    hits.Find(hit => new GridLocation(hit.Second, hit.First) == placed.Location).Third,
                    0,
                    100);
        }

        var sharers = stage.NumPathBuildings(end.I);
        spoils.Loot(stage.PathRewards(end.I), sharers == 0 ? 1 : MathF.Min(percentDestroyed / (100f * sharers), 1));
        spoils.Loot(stage.HQRewards(end.I));
        spoils.Tallies(end, hitPoints);
    }
}
