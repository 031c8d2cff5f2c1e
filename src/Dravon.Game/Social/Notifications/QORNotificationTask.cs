namespace Dravon;

/// <summary>
/// A rule that says, at the moment the game is paused, what the player should be reminded of and when.
/// </summary>
/// <param name="kind">The switch that it obeys.</param>
public abstract class QORNotificationTask(PushNotifType kind) : QORNotificationManager.INotificationTask
{
    /// <summary>What ends sooner ends while the player still looks.</summary>
    protected const double LeastSeconds = 10;

    /// <summary>What is due so soon is never put off: the player is evidently awake.</summary>
    const double SoonSeconds = 3660;

    protected static ProfileManager Profile => ProfileManager.Instance;

    protected static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static double MinutesToSeconds(double minutes) => minutes * 60;

    public static double HoursToSeconds(double hours) => MinutesToSeconds(hours * 60);

    public static double DaysToSeconds(double days) => HoursToSeconds(days * 24);

    /// <summary>
    /// Puts a time off until the next local hours between two, both included, if the deadline allows.
    /// </summary>
    public static double GetIdealSecondsFromNow(double seconds, int minHour, int maxHour, DateTime deadline)
    {
        var now = Clock.LocalNow;
        var due = now.AddSeconds(seconds);
        if (seconds <= SoonSeconds || (due.Hour >= minHour && due.Hour <= maxHour))
            return seconds;

        var moved = due.Date.AddHours(due.Hour < minHour ? minHour : minHour + 24);
        return moved > deadline ? seconds : (moved - now).TotalSeconds;
    }

    public static double GetIdealSecondsFromNow(
        double seconds, int minHour, int maxHour, double deadlineSecondsFromNow) =>
        GetIdealSecondsFromNow(seconds, minHour, maxHour, Clock.LocalNow.AddSeconds(deadlineSecondsFromNow));

    public virtual void OnTaskAdded(QORNotificationManager manager)
    {
    }

    public virtual bool CanBeScheduled() =>
        ProfileManager.ValidInstance && Profile.CurrentLogInStatus == ProfileManager.LogInStatus.Ended
        && MetaConstsManager.Loaded && PushNotifType.Offered != PushNotifType.None
        && QORVessaSocialHelper.Instance.Alive?.IsSigningIn != true
        && !ServerErrorHandler.DialogOpen
        && PushNotifType.OfPlayer.IsPermitted
        && (PushNotifType.Offered & ~PushNotifType.OfPlayer).HasFlag(kind);

    public virtual void Schedule(QORNotificationManager manager)
    {
    }

    /// <param name="subject">What analytics calls the reason of the player's return.</param>
    /// <param name="body">A text key, unless it is <paramref name="localised"/>.</param>
    protected static void Remind(
        QORNotificationManager manager, string id, double seconds, string subject, string body,
        bool localised = false) =>
        manager.ScheduleLocalNotification(id, seconds, titleText: "", body, new() { ["CO"] = subject }, localised);

    /// <summary>Those of the cards whose timer is worth a reminder.</summary>
    protected static IEnumerable<(MetaCard Card, double SecondsLeft)> Running(IEnumerable<MetaCard?> cards) =>
        from card in cards.OfType<MetaCard>()
        let secondsLeft = card.TimeTillUpgrade().TotalSeconds
        where secondsLeft >= LeastSeconds
        select (card, secondsLeft);
}
