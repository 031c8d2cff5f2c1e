namespace Dravon;

/// <summary>Polls the chat of the player's cartel, and holds its lines until the page takes them.</summary>
public sealed class ChatCartelManager : MonoSingletonAuto<ChatCartelManager>
{
    public enum Mode { Disabled, Monitoring, Viewing }

    const string PreferenceKey = "UI_Chat_LastSeenServerTime";

    readonly List<MetaChatMessage> allMessages = [], delMessages = [], modMessages = [], newMessages = [];
    readonly List<MetaChatMessage> allLocalMessages = [], newLocalMessages = [];
    PollSchedule schedule = new();
    Mode mode = Mode.Monitoring;
    bool inUpdate, forceUpdate, haveNewMessages;

    /// <summary>Null until the first check has asked the profile's settings.</summary>
    DateTime? lastNotifiedMessageTime;

    /// <summary>The number of finished checks.</summary>
    public int UpdateCounter { get; private set; }

    /// <summary>The answer of every poll, the newest first: a line stands in it many times.</summary>
    public IReadOnlyList<MetaChatMessage> AllMessages => allMessages;

    /// <summary>Like the two that follow, it gathers until <see cref="ClearMessageDeltas"/>.</summary>
    public IReadOnlyList<MetaChatMessage> DelMessages => delMessages;

    public IReadOnlyList<MetaChatMessage> ModMessages => modMessages;

    public IReadOnlyList<MetaChatMessage> NewMessages => newMessages;

    public IReadOnlyList<MetaChatMessage> AllLocalMessages => allLocalMessages;

    public IReadOnlyList<MetaChatMessage> NewLocalMessages => newLocalMessages;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    static int HeldMessagesLimit => 3 * Tunables.ChatCartelMaxMessageCount;

    public void DoUpdate()
    {
        if (!inUpdate && (forceUpdate || (mode != Mode.Disabled && schedule.IsDue)) && PollSchedule.ServerIsFree)
            PollSchedule.Start(CheckMessages());
    }

    public void SetMode(Mode newMode) => mode = newMode;

    public void RequestUpdate() => forceUpdate = true;

    public bool GetHasPending() => mode == Mode.Monitoring && haveNewMessages;

    /// <summary>The player has seen the chat up to this moment.</summary>
    public void Sync(ServerTime serverTime)
    {
        haveNewMessages = false;
        if (serverTime.Time <= lastNotifiedMessageTime)
            return;

        lastNotifiedMessageTime = serverTime.Time;
        PlayerPrefsHelper.WriteDate(PreferenceKey, serverTime.Time);
    }

    public void ClearMessageDeltas()
    {
        delMessages.Clear();
        modMessages.Clear();
        newMessages.Clear();
        newLocalMessages.Clear();
    }

    public void ClearAllMessages()
    {
        ClearMessageDeltas();
        allMessages.Clear();
        allLocalMessages.Clear();
    }

    /// <summary>Shows a line that the server does not know of.</summary>
    public void InjectLocalMessage(MetaChatMessage chatMessage)
    {
        newLocalMessages.Add(chatMessage);
        allLocalMessages.Add(chatMessage);
        newLocalMessages.CutTo(HeldMessagesLimit);
        allLocalMessages.CutTo(HeldMessagesLimit);
    }

    public bool GetHasPlayerKickedOrLeftCartelMessage(MetaID profileID)
    {
        var last = allMessages.Find(line =>
            line is { MsgType: MetaChatType.NewCartel, ProfileID.Valid: true } && line.ProfileID == profileID);
        return last?.TextOrEmpty(0) is ChatKeys.Left or ChatKeys.Kicked or ChatKeys.KickedByPlayer;
    }

    protected override void OnCreate() => EventManager.AddListener("OnBeginBootFlow", (_, _) =>
    {
        // Another profile may come.
        ClearAllMessages();
        (schedule, mode, haveNewMessages, lastNotifiedMessageTime) = (new(), Mode.Monitoring, false, null);
    });

    static void Prepend(List<MetaChatMessage> held, List<MetaChatMessage> lines)
    {
        held.InsertRange(0, lines);
        held.CutTo(HeldMessagesLimit);
    }

    static void Drop(List<MetaChatMessage> held, List<MetaChatMessage> lines) =>
        held.RemoveAll(line => MetaChatCache.FindChatMessage(lines, line.InternalID) is not null);

    Steps CheckMessages()
    {
        var answer = new ServerWait();
        (inUpdate, forceUpdate) = (true, false);
        lastNotifiedMessageTime ??= PlayerPrefsHelper.ReadDate(PreferenceKey);
        if (lastNotifiedMessageTime == null)
            Sync(new(ProfileManager.Instance.GetServerTime())); // what comes from now on is new, also after a restart
        try
        {
            var hasNewContent = false;
            if (CartelHelpers.GetIsPlayerCartelValid())
            {
                ProfileManager.Instance.RequestCartelChatGetAll(Tunables.ChatCartelMaxMessageCount, answer.Done);
                yield return Wait.For(PollSchedule.WaitRequest(answer));
                hasNewContent = !answer.Failed && TakeOver(ProfileManager.Instance.CartelChat);
            }
            else
            {
                haveNewMessages = false; // the lines of a cartel that was left can never be read
            }

            Reschedule(hasNewContent);
            UpdateCounter++;
        }
        finally
        {
            inUpdate = false; // also when the front end goes half-way
        }

        if (answer.Failed)
            PollSchedule.ReportError();
    }

    /// <returns>Whether a line has come that the player has not seen.</returns>
    bool TakeOver(MetaChatCache cache)
    {
        Drop(allMessages, cache.DelMessages);
        Prepend(allMessages, cache.Messages);

        // The page may be away for many polls. What it then takes must be each line's last state only.
        Drop(newMessages, cache.DelMessages);
        Drop(modMessages, cache.ModMessages);
        for (var i = 0; i < newMessages.Count; i++)
        {
            if (MetaChatCache.FindChatMessage(cache.ModMessages, newMessages[i].InternalID) is { } changed)
                newMessages[i] = changed;
        }

        Prepend(delMessages, cache.DelMessages);
        Prepend(modMessages, cache.ModMessages);
        Prepend(newMessages, cache.NewMessages);

        var unseen = cache.NewMessages.FindAll(line =>
            ChatHelpers.GetIsValidMessage(line) && line.TimeStamp?.Time > lastNotifiedMessageTime);
        haveNewMessages |= newLocalMessages.Count > 0 || unseen.Exists(line => !ChatHelpers.IsPlayer(line.ProfileID));
        return unseen.Count > 0;
    }

    void Reschedule(bool hasNewContent)
    {
        var (min, max, delta) = mode == Mode.Viewing
            ? (Tunables.ChatCartelMessagesRefresh_IntervalMin, Tunables.ChatCartelMessagesRefresh_IntervalMax,
                Tunables.ChatCartelMessagesRefresh_IntervalDelta)
            : (Tunables.ChatNewPostCheck_IntervalMin, Tunables.ChatNewPostCheck_IntervalMax,
                Tunables.ChatNewPostCheck_IntervalDelta);
        schedule.UpdateCheckSpan(min, max, delta, hasNewContent);
    }
}
