namespace Dravon.Server;

/// <summary>Settles the mission that was started: counts it, pays for a win and moves on to the next stage.</summary>
sealed class EndMission3 : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Record<MetaEndMissionData>(0) is not { } end)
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
        var (won, bossHurt) = stage.ThereAreBosses ? FightBoss(end, stage, stat, profile) : (end.W, false);

        // No single raid fells a boss, so whoever has reached him takes the way's loot home.
        if (won || bossHurt)
            spoils.Stage(end, stage);
        if (won)
        {
            spoils.Prizes(running.IsReplay ? stage.ReplayReward : stage.WinReward, mission.Hash);
            if (!running.IsReplay && profile.Data.Lessons.Contains(mission.Hash))
                profile.Give(Commodities.Lessons, 1);

            StageProgress.Win(stat, running, profile);
        }
        else
        {
            stat.Lost++;
            stat.TotalLost++;
        }

        spoils.Report(reply);
    }

    /// <summary>A boss keeps its wounds from one attempt to the next.</summary>
    static (bool Fallen, bool Hurt) FightBoss(
        MetaEndMissionData end, MetaStageData stage, MetaMissionStat stat, PlayerProfile profile)
    {
        var healthLeft = Math.Max(stage.BossHealth - stat.BossDamage, 0);
        var damage = end.W ? healthLeft : Math.Clamp(end.D, 0, healthLeft);
        stat.BossDamage += damage;
        stat.TotalBossDamage += damage;
        profile.Give(Commodities.BossAttacks, 1);
        if (damage < healthLeft)
            return (false, damage > 0);

        stat.KilledBoss++;
        stat.TotalKilledBoss++;
        if (stage.BossesLeft(stat) != 0)
            stat.BossDamage = 0;
        return (true, true);
    }
}
