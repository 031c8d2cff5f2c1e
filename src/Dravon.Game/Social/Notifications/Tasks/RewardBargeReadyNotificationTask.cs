/*
 * Walks the barge cards once, setting a reminder for each and noting whether any is waiting or
 * being unloaded. Those two flags then decide on one further reminder, for a player who has left
 * barges waiting with none in progress.
 */
namespace Dravon;

/// <summary>Tells of a barge that is unloaded, or of barges that wait while none is being unloaded.</summary>
public sealed class RewardBargeReadyNotificationTask() : QORNotificationTask(PushNotifType.RewardAlerts)
{
    /// <summary>A reminder that is further away is put off until lunch.</summary>
    const float MostHoursAtAnyTime = 4;

    const int LunchFrom = 12, LunchUntil = 14;

    public override bool CanBeScheduled() => base.CanBeScheduled() && Tunables.BargeMax != 0;

    public override void Schedule(QORNotificationManager manager)
    {
        var (waiting, unlocking) = (false, false);
        foreach (var card in Profile.Cards(CardTypes.Misc))
        {
            // Only ids of exactly three parts ending in 0 pass: "miscBarge_2_0" gives the number
            // "2", while "miscBarge_2_1" is skipped.
            if (!card.FID.StartsWith("miscBarge", StringComparison.Ordinal)
                || card.FID.Split('_') is not [_, var number, "0"])
                continue;

            waiting |= !card.ValidTimeTillUpgrade;
            unlocking |= card.ValidTimeTillUpgrade;
            Remind(
                manager, $"Barge-Ready{number}", card.TimeTillUpgrade().TotalSeconds, "REWARD_BargeRewardReady",
                $"NOTIF_Barge{number}Unlocked_Body");
        }

        // A single barge in progress is enough to drop the general reminder.
        if (!waiting || unlocking)
            return;

        var seconds = HoursToSeconds(Tunables.RewardBargeNotifHours);
        // Exactly 4 hours stays as it is; 6 hours is moved with the window from 12 to 14 o'clock.
        if (Tunables.RewardBargeNotifHours > MostHoursAtAnyTime)
            seconds = GetIdealSecondsFromNow(seconds, LunchFrom, LunchUntil, QORNotificationManager.MostSecondsAhead);
        Remind(manager, "Barge-Waiting", seconds, "REWARD_ForgotToUnloadBarge", "NOTIF_BargesToUnlock_Body");
    }
}
