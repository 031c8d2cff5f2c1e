/*
 * Plans reminders for the nearest event starts and, separately, for the end of the active event.
 * Both measure times as seconds from the server's present, so a date in the past counts as
 * negative.
 */
namespace Dravon;

/// <summary>Tells of the next events' starts, and of the end of one in which the player has taken part.</summary>
public sealed class QuestEventNotificationTask() : QORNotificationTask(PushNotifType.EventAlerts)
{
    public override bool CanBeScheduled() =>
        base.CanBeScheduled() && QuestEventManager.ValidInstance
        && Profile.GetHQLevel() >= Tunables.MinLevelForSquadMode;

    public override void Schedule(QORNotificationManager manager)
    {
        var events = QuestEventManager.Instance;
        var starts = events.Events
            .Where(coming => coming.GetIsValid() && coming.AdmitsPlayer)
            .Select(coming => coming.StartDate.SpanToServer().TotalSeconds)
            .Where(seconds => seconds > 0);
        // Sorting comes before Take, so the soonest starts win; the index keeps their ids apart.
        foreach (var (index, seconds) in starts.Order().Take(Tunables.PendingEventNotifCount).Index())
            Remind(manager, $"nextEventQuest-{index}", seconds, "EVENT_Started", "NOTIF_PendingEvent_Body");

        if (Tunables.EnableEventEndedNotif == 1 && events.GetActiveEvent() is { } active && active.GetIsValid()
            && active.HasTakenPart)
        {
            // The start of a running event is negative here: begun one day ago and lasting three,
            // it gives -86400 + 259200 = 172800 seconds to go.
            var seconds = active.StartDate.SpanToServer().TotalSeconds + DaysToSeconds(active.ActiveDuration);
            Remind(manager, "eventEnd", seconds, "EVENT_Ended", "NOTIF_EventEnded_Body");
        }
    }
}
