namespace Dravon;

/// <summary>Who may attack, above all a cartel's boss, and how often.</summary>
public static class RaidBossRules
{
    /// <summary>The player as the cartel lists them; null while the members are not known.</summary>
    public static MetaCartelMember? OwnMembership =>
        Members.Find(member => member.ProfileID == ProfileManager.Instance.GetAnalID());

    static List<MetaCartelMember> Members => CartelDataManager.Instance.GetCachedPlayerCartelMembers() ?? [];

    extension(MetaMissionData mission)
    {
        /// <summary>Those who joined during a cycle must wait for the next.</summary>
        public bool JoinedInTime(MetaCartelMember? member) => member?.Joined?.Time <= mission.CycleTimeStamp().Time;

        /// <summary>What such a member reads in place of the way into the fight.</summary>
        public string TellJoinedTooLate() => TextManager.Msg(
            "MODALMISSIONDIALOG_RaidBoss_Blocked",
            ("<AGO>", MenuMode_Helpers.FormatTimeAgo(mission.CycleTimeStamp().AbsSpanFromServer())),
            ("<REMAINING>", MenuMode_Helpers.FormatTimeShort(mission.CycleTimeLeft())));

        /// <summary>The last stage's boss has fallen as often as it can. False for a mission without one.</summary>
        public bool IsBossDefeated(MetaMissionStat stat) => mission.IsRaidMissionBossHealth
            && stat.Stage == mission.Stages.Count - 1 && stat.KilledBoss == mission.Stages[^1].BossLimit;

        /// <summary>As far as the player's cards and cartel decide it.</summary>
        public bool MayAttack(MetaStageData stage, MetaMissionStat stat) => mission.IsRaidMissionBossHealth
            ? mission.MayAttackBoss(stage, stat)
            : new MissionRequirementSet(stage.SquadReq).GetAreMet_Profile();

        public bool MayAttackBoss(MetaStageData stage, MetaMissionStat stat) =>
            OwnMembership is { } own
            && (mission.JoinedInTime(own) || ProfileManager.Instance.GetProfile().IsAdministrator)
            && (stage.PlayLimit < 0 || AttacksMade(own, stat) < stage.PlayLimit)
            && !mission.IsBossDefeated(stat);

        /// <returns>Null where attacks are not counted.</returns>
        public (int Own, int Cartel)? AttacksLeft(MetaMissionStat stat)
        {
            var members = Members;
            if (mission.IsBossDefeated(stat) || mission.GetStage(stat.Stage) is not { PlayLimit: >= 0 and var limit }
                || members.Count == 0)
                return null;

            int Left(MetaCartelMember? member) =>
                mission.JoinedInTime(member) ? limit - AttacksMade(member!, stat) : limit;
            return (Math.Max(0, Left(OwnMembership)), Math.Max(0, members.Sum(Left)));
        }
    }

    static int AttacksMade(MetaCartelMember member, MetaMissionStat stat) =>
        (stat.ContributedIDs ?? []).Zip(stat.ContributedCounts ?? [])
        .Where(entry => entry.First == member.ProfileID)
        .Sum(entry => entry.Second);
}
