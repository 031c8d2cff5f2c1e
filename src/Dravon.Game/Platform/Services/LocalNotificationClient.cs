namespace Dravon;

/// <summary>
/// Stands in for a phone's reminders: it holds what is scheduled, and gives the desktop a notice when one falls due.
/// Nothing outlasts the program.
/// </summary>
public sealed class LocalNotificationClient : Script
{
    readonly List<(Request Request, DateTime DueUtc)> scheduled = [];
    Request? lastShown;

    /// <summary>With the extra data of the notification that the player has come back after.</summary>
    public event Action<string>? Received;

    public IEnumerable<Request> Scheduled => scheduled.Select(entry => entry.Request);

    /// <summary>One with the same code is replaced.</summary>
    public void Schedule(Request request)
    {
        Cancel(request.RequestCode);
        scheduled.Add((request, Clock.UtcNow.AddSeconds(request.DelaySeconds)));
    }

    public void Cancel(int requestCode) => scheduled.RemoveAll(entry => entry.Request.RequestCode == requestCode);

    public void CancelAll() => scheduled.Clear();

    public void CheckForNotifications()
    {
        if (lastShown is not { } shown)
            return;

        lastShown = null;
        Received?.Invoke(shown.ExtraData);
    }

    protected override void OnEnabled() => GameLoop.WhilePaused += ShowDue;

    protected override void OnDisabled() => GameLoop.WhilePaused -= ShowDue;

    protected override void OnStep() => ShowDue();

    void ShowDue()
    {
        for (var i = 0; i < scheduled.Count; i++)
        {
            if (scheduled[i].DueUtc > Clock.UtcNow)
                continue;

            lastShown = scheduled[i].Request;
            scheduled.RemoveAt(i--);
            Window.Notify(lastShown.Title, lastShown.Subtitle);
        }
    }

    /// <param name="RequestCode">By which it can be cancelled.</param>
    public sealed record Request(int RequestCode, long DelaySeconds, string Title, string Subtitle, string ExtraData)
    {
        public string? SmallIcon { get; init; }

        public string? LargeIcon { get; init; }

        /// <summary>0xRRGGBB, or -1 for none.</summary>
        public int Colour { get; init; }

        public string? GroupKey { get; init; }

        public bool IsGroupSummary { get; init; }
    }
}
