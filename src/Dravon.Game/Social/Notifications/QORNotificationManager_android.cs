/*
 * Collects what the tasks ask for, keeps it sorted by due time and cuts it to two entries, until
 * OnScheduledNotificationTasksDone passes the rest to the client and empties the list.
 * ScheduleLocalNotificationNow goes round that list. Both build their request in RequestFor, which
 * packs the ids and a serial number into JSON; OnLocalNotificationReceived reads that JSON when a
 * notification comes back. Ids come from the nested NID, whose stored last id lets
 * CancelAllScheduledLocalNotifications reach what an earlier run scheduled.
 */
using System.Text.Json;

namespace Dravon;

/// <summary>
/// Hands the two soonest notifications of each pause to the platform, and takes those that come back.
/// </summary>
sealed class QORNotificationManager_android(QORNotificationManager mgr) : QORNotificationManager.INotificationHandler
{
    /// <summary>
    /// The list is cut to MostPending after each insertion. NoColour tells the request that there
    /// is no accent.
    /// </summary>
    const int MostPending = 2, NoColour = -1;

    readonly NID nidFactory = new();

    /// <summary>Soonest first.</summary>
    readonly List<PendingNotifData> pendingNotifications = [];

    /// <summary>Every notification carries a serial number, by which one that comes back twice is known.</summary>
    int scheduleRef = 1, lastReceivedScheduleRef = -1;

    /// <summary>
    /// White stands for no accent. Other colours are packed as 0xRRGGBB: red 1, green 0.5 and blue
    /// 0 give 255, 128 and 0, hence 0xFF8000.
    /// </summary>
    int AccentColour => mgr.ColourAccent == Colour.White
        ? NoColour
        : (ToByte(mgr.ColourAccent.R) << 16) | (ToByte(mgr.ColourAccent.G) << 8) | ToByte(mgr.ColourAccent.B);

    public void RegisterPluginListeners() => mgr.Client.Received += OnLocalNotificationReceived;

    public void OnStart() => mgr.Client.CheckForNotifications();

    public void OnApplicationResumed() => mgr.Client.CheckForNotifications();

    public bool HasUserPermission() => true;

    public int ScheduleLocalNotification(
        string userId, double secondsFromNow, string? titleText, string bodyText, Dictionary<string, string>? userInfo,
        bool textAlreadyLocalised)
    {
        // The id is used up even if the entry is dropped below, so the ids that reach the client
        // can have gaps.
        var nid = nidFactory.GetNextID();
        // Counting the entries due no later gives the place to insert, behind those due at the
        // same moment. With 60 and 300 waiting, another 60 goes to index 1, and the 300 is then
        // pushed out.
        pendingNotifications.Insert(
            pendingNotifications.Count(pending => pending.SecondsFromNow <= secondsFromNow),
            new(userId, secondsFromNow, titleText, bodyText, userInfo, textAlreadyLocalised, nid));
        // One entry is added at a time, so removing the one behind the limit is enough.
        if (pendingNotifications.Count > MostPending)
            pendingNotifications.RemoveAt(MostPending);
        return nid;
    }

    public void OnScheduledNotificationTasksDone()
    {
        foreach (var (index, pending) in pendingNotifications.Index())
        {
            // The second of two is marked as the group's summary; a lone notification has index 0
            // and gets none.
            var request = RequestFor(pending) with { GroupKey = "GAME", IsGroupSummary = index == 1 };
            Trace($"ScheduleNotification {{title={request.Title}; secondsFromNow={pending.SecondsFromNow}; " +
                $"extraData={request.ExtraData}nid={pending.Nid}}}");
            mgr.Client.Schedule(request);
        }

        // The next pause must start from an empty list, or these entries would be handed over
        // again.
        pendingNotifications.Clear();
    }

    /// <summary>
    /// Scheduled with a delay of zero and without a group. It takes neither of the two places in
    /// the pending list.
    /// </summary>
    public void ScheduleLocalNotificationNow(
        string userId, string? titleText, string bodyText, Dictionary<string, string>? userInfo,
        bool textAlreadyLocalised)
    {
        var nid = nidFactory.GetNextID();
        var request = RequestFor(new(userId, 0, titleText, bodyText, userInfo, textAlreadyLocalised, nid));
        Trace($"ScheduleNotificationNow {{title={request.Title}; extraData={request.ExtraData}nid={nid}}}");
        mgr.Client.Schedule(request);
    }

    public void CancelScheduledLocalNotification(int id)
    {
        Trace($"CancelNotification ({id})");
        mgr.Client.Cancel(id);
    }

    public void CancelAllScheduledLocalNotifications()
    {
        Trace("CancelAllNotifications");
        // Without the single call, the ids from 0 to the last one used are cancelled in turn: a
        // last id of 3 means four calls, and -1, when none is known, means none.
        if (mgr.CancelPolicy == QORNotificationManager.AndroidCancelPolicy.CancelAllCall)
            mgr.Client.CancelAll();
        else
            CancelNotifications(0, nidFactory.GetLastUsedID());
        // Must follow the cancelling, which still needs the last id that this wipes out.
        nidFactory.ResetID();
    }

    static int ToByte(float channel) => (int)MathF.Round(Maths.Clamp01(channel) * byte.MaxValue);

    static string? NullIfEmpty(string text) => text.Length == 0 ? null : text;

    /// <summary>
    /// Both ends are included; nothing happens if toId is below fromId.
    /// </summary>
    void CancelNotifications(int fromId, int toId)
    {
        for (var id = fromId; id <= toId; id++)
            CancelScheduledLocalNotification(id);
    }

    LocalNotificationClient.Request RequestFor(PendingNotifData pending)
    {
        // Unless the text is already localised it is looked up as a key. An empty or missing title
        // is replaced by the manager's default.
        var body = pending.TextAlreadyLocalised ? pending.BodyText : TextManager.MsgOrText(pending.BodyText);
        var title = string.IsNullOrEmpty(pending.TitleText) ? TextManager.Msg(mgr.DefaultTitleText) : pending.TitleText;
        // Works on a copy, so the caller's dictionary stays as it was. The three entries here
        // replace any of the same name, and the serial number grows with each request built.
        Dictionary<string, string> userInfo = new(pending.UserInfo ?? [])
        {
            ["ID"] = pending.UserId,
            ["NID"] = $"{pending.Nid}",
            ["SCHEDREF"] = $"{scheduleRef++}",
        };
        // The cast drops fractions of a second: 90.9 becomes 90.
        return new(pending.Nid, (long)pending.SecondsFromNow, title, body, Json.Write(userInfo))
        {
            SmallIcon = NullIfEmpty(mgr.SmallIcon),
            LargeIcon = NullIfEmpty(mgr.LargeIcon),
            Colour = AccentColour,
        };
    }

    void OnLocalNotificationReceived(string? json)
    {
        var userInfo = ConvertJsonToUserInfo(json);
        // A null result, a missing serial and one that is no number all fail to parse and are
        // ignored. So is a repeat of the last serial, since start and resume both make the client
        // check.
        if (!int.TryParse(userInfo?.GetValueOrDefault("SCHEDREF"), out var serial) || serial == lastReceivedScheduleRef)
            return;

        lastReceivedScheduleRef = serial;
        Trace($"Received Notification: resumedApp=False; userInfo={json}");
        mgr.EnqueueQORNotification(QORNotification.Type.Local, didResumeApp: false, userInfo);
    }

    /// <summary>
    /// Broken JSON is traced and treated like none at all, so the caller has only null to handle.
    /// </summary>
    Dictionary<string, string>? ConvertJsonToUserInfo(string? json)
    {
        try
        {
            return string.IsNullOrEmpty(json) ? null : Json.Read<Dictionary<string, string>>(json);
        }
        catch (JsonException e)
        {
            Trace($"!! Exception !! ConvertJsonToUserInfo : {e.Message}");
            return null;
        }
    }

    void Trace(string text)
    {
        if (mgr.AndroidVerboseDebugLog)
            Log.Info($"[AND] {text}");
    }

    sealed record PendingNotifData(
        string UserId, double SecondsFromNow, string? TitleText, string BodyText, Dictionary<string, string>? UserInfo,
        bool TextAlreadyLocalised, int Nid);

    /// <summary>Counts the ids. The last one is stored, so that the next run knows what to cancel.</summary>
    sealed class NID
    {
        const string Key = "LastUsedNID";
        const int None = -1;

        /// <summary>
        /// The next id to give out. It starts at 1, so a value above 1 shows that this run has
        /// already used some.
        /// </summary>
        int nextID = 1;

        /// <summary>
        /// Stores the id before handing it out, so it is known even if the game is killed right
        /// after. This overwrites the earlier run's value, so old notifications have to be
        /// cancelled before the first new id is taken.
        /// </summary>
        public int GetNextID()
        {
            Save(nextID);
            return nextID++;
        }

        /// <summary>
        /// With nextID at 4 the answer is 3. In a fresh run it is the stored value, or -1 if there
        /// is none.
        /// </summary>
        public int GetLastUsedID() => nextID > 1 ? nextID - 1 : Prefs.GetInt(Key, None);

        /// <summary>
        /// Storing None as well keeps the next run from cancelling ids that are already dealt with.
        /// </summary>
        public void ResetID()
        {
            nextID = 1;
            Save(None);
        }

        static void Save(int lastUsedID)
        {
            if (lastUsedID == Prefs.GetInt(Key, None))
                return; // spares every start a write

            Prefs.Set(Key, lastUsedID);
            Prefs.Save();
        }
    }
}
