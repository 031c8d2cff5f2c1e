namespace Dravon;

/// <summary>
/// Stands in for a phone's reminders: it holds what is scheduled, and tells the log when one falls due.
/// </summary>
public sealed class LocalNotificationClient : MonoSingletonAuto<LocalNotificationClient>
{
    readonly List<Notification> scheduled = [];

    /// <summary>Makes scheduling fail, as when the player has refused it.</summary>
    public bool Fails { get; set; }

    public IReadOnlyList<Notification> Scheduled => scheduled;

    /// <summary>One with the same id is replaced.</summary>
    public bool Schedule(Notification notification)
    {
        if (Fails)
            return false;

        Cancel(notification.Id);
        scheduled.Add(notification);
        return true;
    }

    public void Cancel(int id) => scheduled.RemoveAll(notification => notification.Id == id);

    public void CancelAll() => scheduled.Clear();

    protected override void OnStep()
    {
        for (var i = scheduled.Count - 1; i >= 0; i--)
        {
            if (scheduled[i].DueUtc > Clock.UtcNow)
                continue;

            Log.Info($"[NOTIFICATION] {scheduled[i].Title}: {scheduled[i].Message}");
            scheduled.RemoveAt(i);
        }
    }

    public sealed record Notification(int Id, DateTime DueUtc, string Title, string Message);
}
