/*
 * Pairs each configured text with a number of days and schedules a reminder for noon on that day.
 */
namespace Dravon;

/// <summary>Calls a player back who has been away for days, at noon.</summary>
public sealed class NotPlayedRecentlyNotificationTask() : QORNotificationTask(PushNotifType.ComebackAlerts)
{
    const int Noon = 12;

    public override void Schedule(QORNotificationManager manager)
    {
        // A mismatch is only logged: Zip stops at the shorter list.
        if (Tunables.ComebackNotifText.Length != Tunables.ComebackNotifDays.Length)
            Log.Error("[QORNotificationTask] Size of comebackNotifText[] != comebackNotifDays[]");

        var now = Clock.LocalNow;
        foreach (var (index, (text, days)) in Tunables.ComebackNotifText.Zip(Tunables.ComebackNotifDays).Index())
        {
            // On Monday at 18:00, three days lead to Thursday 12:00, which is 66 hours or 237600
            // seconds.
            var seconds = (now.AddDays(days).Date.AddHours(Noon) - now).TotalSeconds;
            Remind(manager, $"Comeback-{index}", seconds, "COMEBACK_NotRecentlyPlayed", text);
        }
    }
}
