/*
 * Schedules reminders when the game is paused and hands notifications that come in to the game's
 * listeners. On a pause, ScheduleNotificationTasks asks each task and then the pre-schedule
 * listeners, whose requests pass through ScheduleLocalNotification to the platform handler; on
 * resume they are withdrawn if so configured. Incoming notifications take the other way:
 * EnqueueQORNotification puts them in a queue, and OnStep delivers them once dispatch is allowed.
 * OnCreated has to run before anything that reaches the handler.
 */
namespace Dravon;

/// <summary>Reminders for a player who is away: scheduled when the game is paused, withdrawn when it goes on.</summary>
public sealed class QORNotificationManager : MonoSingleton<QORNotificationManager>
{
    public enum AndroidCancelPolicy { Individually, CancelAllCall }

    public delegate void NotificationReceivedDelegate(QORNotification notification);

    public delegate void NotificationSchedulerDelegate(QORNotificationManager manager);

    /// <summary>In place of a notification's id.</summary>
    public const int Refused = -1;

    /// <summary>Two years.</summary>
    public const double MostSecondsAhead = 63_072_000;

    public bool EnableFromStart = true, DispatchFromStart = true, CancelNotificationsOnResume = true;
    public string DefaultTitleText = "NOTIF_Default_Title";
    public string SmallIcon = "", LargeIcon = "";

    /// <summary>White is none.</summary>
    public Colour ColourAccent = Colour.White;

    public AndroidCancelPolicy CancelPolicy;
    public bool AndroidVerboseDebugLog;

    readonly List<INotificationTask> tasks = [];
    /// <summary>
    /// Lets a notification that arrives while dispatch is held back wait for its listeners.
    /// </summary>
    readonly Queue<QORNotification> notifications = [];
    INotificationHandler impl = null!;
    NotificationReceivedDelegate? notificationListeners;
    NotificationSchedulerDelegate? schedulerListeners;
    /// <summary>
    /// Dispatch starts held back, so what arrives before OnStarted is queued, not delivered too
    /// early. The kill flag goes further and keeps new arrivals out of the queue.
    /// </summary>
    bool suppressNotificationDispatch = true, killIncomingNotifications, appSuspended;

    /// <summary>What a platform does with notifications.</summary>
    public interface INotificationHandler
    {
        void RegisterPluginListeners();

        void OnStart();

        void OnApplicationResumed();

        /// <summary>
        /// Comes last in a pause, after the tasks and listeners have made their requests. With
        /// scheduling off it is not called at all.
        /// </summary>
        void OnScheduledNotificationTasksDone();

        /// <summary>
        /// The returned id is what CancelScheduledLocalNotification takes.
        /// </summary>
        int ScheduleLocalNotification(
            string userId, double secondsFromNow, string? titleText, string bodyText,
            Dictionary<string, string>? userInfo, bool textAlreadyLocalised);

        void ScheduleLocalNotificationNow(
            string userId, string? titleText, string bodyText, Dictionary<string, string>? userInfo,
            bool textAlreadyLocalised);

        void CancelScheduledLocalNotification(int id);

        void CancelAllScheduledLocalNotifications();

        bool HasUserPermission();
    }

    /// <summary>One rule for what the player should be reminded of.</summary>
    public interface INotificationTask
    {
        void OnTaskAdded(QORNotificationManager manager);

        /// <summary>
        /// Asked at each pause, directly before Schedule, so the answer can follow the state of the
        /// game at that moment.
        /// </summary>
        bool CanBeScheduled();

        void Schedule(QORNotificationManager manager);
    }

    public bool SchedulingEnabled { get; private set; }

    public LocalNotificationClient Client => Host.GetOrAdd<LocalNotificationClient>();

    /// <returns>Null for anything but a map with texts as keys.</returns>
    public static Dictionary<string, string>? ConvertToQORUserInfo(object? data) =>
        (data as IEnumerable<KeyValuePair<string, object?>>)
            ?.ToDictionary(entry => entry.Key, entry => $"{entry.Value}");

    public void EnableScheduling(bool enable) => SchedulingEnabled = enable;

    public bool HasUserPermission() => impl.HasUserPermission();

    /// <summary>
    /// Null is ignored. The list is not searched for duplicates, so a task added twice is also
    /// asked twice at each pause.
    /// </summary>
    public void AddTask(INotificationTask? task)
    {
        if (task == null)
            return;

        tasks.Add(task);
        task.OnTaskAdded(this);
    }

    /// <param name="titleText">Empty for the game's own.</param>
    /// <param name="bodyText">A text key, unless it is already localised.</param>
    /// <returns>Its id, or <see cref="Refused"/>. Only the two soonest of one pause reach the player.</returns>
    public int ScheduleLocalNotification(
        string userId, double secondsFromNow, string? titleText, string bodyText, Dictionary<string, string>? userInfo,
        bool textAlreadyLocalised)
    {
        // A time that has already come is refused, not delivered at once;
        // ScheduleLocalNotificationNow is for that.
        if (secondsFromNow <= 0 || !SchedulingEnabled)
            return Refused;

        var call = $"[QORNotificationManager] ScheduleLocalNotification({userId})";
        // Exactly 63,072,000 seconds is still accepted.
        if (secondsFromNow > MostSecondsAhead)
        {
            Log.Error($"{call} Rejected : too far ahead; secondsFromNow={secondsFromNow}");
            return Refused;
        }

        // A failure in the platform handler becomes Refused, so a task that schedules several
        // reminders can go on with the next.
        try
        {
            Log.Info($"{call} <{bodyText}> @ {Clock.LocalNow.AddSeconds(secondsFromNow)}");
            return impl.ScheduleLocalNotification(
                userId, secondsFromNow, titleText, bodyText, userInfo, textAlreadyLocalised);
        }
        catch (Exception e)
        {
            Log.Error($"{call} secondsFromNow={secondsFromNow}; Exception Caught: {e}");
            return Refused;
        }
    }

    /// <summary>
    /// Gives back no id, so the caller has nothing with which to withdraw this one.
    /// </summary>
    public void ScheduleLocalNotificationNow(
        string userId, string? titleText, string bodyText, Dictionary<string, string>? userInfo,
        bool textAlreadyLocalised)
    {
        if (!SchedulingEnabled)
            return;

        Log.Info($"[QORNotificationManager] ScheduleLocalNotificationNow({userId}) <{bodyText}>");
        impl.ScheduleLocalNotificationNow(userId, titleText, bodyText, userInfo, textAlreadyLocalised);
    }

    public void CancelScheduledLocalNotification(int id) => impl.CancelScheduledLocalNotification(id);

    public void CancelAllScheduledLocalNotifications() => impl.CancelAllScheduledLocalNotifications();

    public void AddNotificationListener(NotificationReceivedDelegate? del) => notificationListeners += del;

    public void RemoveNotificationListener(NotificationReceivedDelegate? del) => notificationListeners -= del;

    public void AddPreScheduleNotificationListener(NotificationSchedulerDelegate? del) => schedulerListeners += del;

    public void RemovePreScheduleNotificationListener(NotificationSchedulerDelegate? del) => schedulerListeners -= del;

    /// <param name="killIncoming">What has come and what comes is dropped, not kept for later.</param>
    public void StopNotificationDispatch(bool killIncoming)
    {
        (suppressNotificationDispatch, killIncomingNotifications) = (true, killIncoming);
        // Without this, notifications queued earlier would still be delivered after the next
        // resume.
        if (killIncoming)
            notifications.Clear();
    }

    /// <summary>
    /// Clears both flags, so this also ends a stop that was dropping arrivals. Whatever was queued
    /// in the meantime goes out in the next step.
    /// </summary>
    public void ResumeNotificationDispatch() => suppressNotificationDispatch = killIncomingNotifications = false;

    public void EnqueueQORNotification(
        QORNotification.Type type, bool didResumeApp, Dictionary<string, string>? userInfo)
    {
        if (!killIncomingNotifications)
            notifications.Enqueue(new QORNotification(type, didResumeApp, userInfo));
    }

    protected override void OnCreated()
    {
        // Set here because OnStarted and the public methods use it without a null check.
        impl = new QORNotificationManager_android(this);
        impl.RegisterPluginListeners();
    }

    protected override void OnStarted()
    {
        if (EnableFromStart)
            EnableScheduling(true);

        impl.OnStart();
        if (DispatchFromStart)
            ResumeNotificationDispatch();
        // The player is back, so reminders left over from the last run have lost their purpose.
        if (CancelNotificationsOnResume)
            CancelAllScheduledLocalNotifications();
    }

    protected override void OnStep()
    {
        // The flag is read again before each one, so a listener that stops dispatch keeps the rest
        // in the queue. With three waiting and a stop during the first, two remain, or none if the
        // stop also kills. One that may not be dispatched is taken out and dropped.
        while (!suppressNotificationDispatch && notifications.TryDequeue(out var notification))
        {
            if (notification.CanBeDispatched())
                notificationListeners?.Invoke(notification);
        }
    }

    protected override void OnAppPause(bool paused)
    {
        appSuspended = paused;
        if (paused)
        {
            ScheduleNotificationTasks();
            return;
        }

        // Old reminders go before the handler learns of the resume.
        if (CancelNotificationsOnResume)
            CancelAllScheduledLocalNotifications();
        impl.OnApplicationResumed();
    }

    protected override void OnAppQuit()
    {
        // A quit without a pause before it must still schedule the reminders. After a pause that
        // has been done, and a second round would request them again.
        if (!appSuspended)
            OnAppPause(true);
    }

    void ScheduleNotificationTasks()
    {
        if (!SchedulingEnabled)
            return;

        foreach (var task in tasks)
        {
            try
            {
                if (task.CanBeScheduled())
                    task.Schedule(this);
            }
            catch (Exception e) // tasks go by the server's data, and one that trips must not silence the others
            {
                Log.Error($"[QORNotificationManager] {task.GetType().Name}", e);
            }
        }

        // Runs after the tasks, so listeners can add to what those have scheduled. It stands
        // outside the catch above, so a listener must not throw, or the handler would not hear
        // that scheduling is done.
        schedulerListeners?.Invoke(this);
        impl.OnScheduledNotificationTasksDone();
    }
}
