namespace Dravon.Server;

/// <summary>
/// The invented members' blows at the cartel's boss. They wear it down, and leave the last to the player.
/// </summary>
static class CartelBoss
{
    /// <summary>The chat tells only of blows so recent.</summary>
    static readonly TimeSpan News = TimeSpan.FromHours(12);

    public static void Wound(PlayerProfile profile, DateTime since)
    {
        foreach (var mission in WithinReach(profile))
        {
            var began = mission.CycleTimeStamp(profile.Now).Time;
            var (period, most) = (Period(profile), BlowsInCycle(profile, mission));
            foreach (var at in CartelLife.Occasions(profile, mission.Hash, period, since < began ? began : since, most))
                Strike(profile, mission, at);
        }
    }

    /// <summary>A member answers the player's call for help with a blow, unless another week's boss has come.</summary>
    public static void Help(PlayerProfile profile, DateTime at)
    {
        foreach (var mission in WithinReach(profile).Where(boss => boss.CycleTimeStamp(profile.Now).Time <= at))
            Strike(profile, mission, at);
    }

    /// <summary>The wounds belong to the cartel that dealt them.</summary>
    public static void Forget(PlayerProfile profile)
    {
        foreach (var mission in Bosses(profile))
            profile.FindMissionStat(mission.Hash)?.BeginStage(0);
    }

    /// <summary>
    /// Whoever joins during a cycle waits for the next, so that nobody wins a prize in one cartel after another.
    /// </summary>
    public static bool MayAttack(PlayerProfile profile, MetaMissionData mission) => profile.Context.InCartel
        && profile.Ledger.OwnJoined <= mission.CycleTimeStamp(profile.Now).Time;

    static IEnumerable<MetaMissionData> Bosses(PlayerProfile profile) =>
        profile.Data.Missions.Missions.Where(mission => mission.IsRaidMissionBossHealth);

    /// <summary>A blow at the next week's boss would bring him into the player's fight with this one.</summary>
    static IEnumerable<MetaMissionData> WithinReach(PlayerProfile profile)
    {
        var fought = profile.State<RunningMission>().Hash;
        return Bosses(profile)
            .Where(boss => boss.HasResetPeriod && boss.IsPlayable(profile.Now) && boss.Hash != fought);
    }

    static TimeSpan Period(PlayerProfile profile) => TimeSpan.FromHours(profile.Data.Rules.Cartels.BossBlowHours);

    static int BlowsInCycle(PlayerProfile profile, MetaMissionData mission) =>
        (int)(TimeSpan.FromSeconds(mission.CycleTime) / Period(profile)) + 1;

    static void Strike(PlayerProfile profile, MetaMissionData mission, DateTime at)
    {
        if (CartelLife.AnyShipmate(profile, at) is not { } member)
            return;

        var stat = profile.MissionStat(mission.Hash);
        mission.BringIntoCycle(stat, profile.Now);
        if (mission.GetStage(stat.Stage) is not { ThereAreBosses: true } stage || stage.BossesLeft(stat) == 0)
            return;

        // A full cartel takes its whole share in a cycle, a smaller one less.
        var share = stage.BossHealth * profile.Data.Rules.Cartels.BossPercent / 100f;
        var crew = MathF.Sqrt((float)profile.Cartel()!.NumMembers / profile.Data.Tunables.CartelMaxMembers);
        var damage = (int)(share * crew / BlowsInCycle(profile, mission) * profile.NewChance().RandomFloat(0.5f, 1.5f));
        if (stat.BossDamage + damage >= stage.BossHealth)
            return;

        stat.BossDamage += damage;
        var key = $"CARTELMESSAGE_MissionProgress_{mission.RaidType}";
        if (at > profile.Now - News)
            CartelMembership.Announce(profile, member, at, key, $"{mission.Hash}:{stat.Stage}");
    }
}
