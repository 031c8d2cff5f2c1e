/*
 * Turns gift days later than the player's current retention day into reminders, each counted from
 * the first login date and limited in number by a tunable.
 */
namespace Dravon;

/// <summary>Tells of the days on which the temple has a new gift.</summary>
public sealed class RetentionPullNotificationTask() : QORNotificationTask(PushNotifType.RewardAlerts)
{
    /// <summary>
    /// Added to each time, so that the reminder comes two minutes after the day has begun.
    /// </summary>
    const double GraceSeconds = 120;

    public override bool CanBeScheduled() => base.CanBeScheduled() && RewardManager.PullRewards.Count > 0;

    public override void Schedule(QORNotificationManager manager)
    {
        var today = RewardManager.GetRetentionDayAndQuantisedDates(out _, out var firstLogin);
        var ahead =
            from gift in RewardManager.PullRewards
            where gift.DayToPull > today
            let seconds = (firstLogin.AddDays(gift.DayToPull) - Profile.GetServerTime()).TotalSeconds + GraceSeconds
            where seconds > 0
            select (gift.DayToPull, seconds);
        // Nothing is sorted here: Take keeps the first matches in the order of PullRewards.
        foreach (var (day, seconds) in ahead.Take(Tunables.RetentionPullRewardNumNotifications))
            Remind(manager, $"PullReward-{day}", seconds, "REWARD_TempleReward", "NOTIF_RetentionPullReward_Body");
    }
}
