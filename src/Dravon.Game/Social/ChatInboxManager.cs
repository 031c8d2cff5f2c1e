using static Dravon.Cards.MetaMessageType;
using InBoxGroup = Dravon.Cards.MetaMessage.InBoxGroup;

namespace Dravon;

/// <summary>Polls the post box, deals with the letters that need no player, and counts the unseen ones.</summary>
public sealed class ChatInboxManager : MonoSingletonAuto<ChatInboxManager>
{
    public enum Mode { Disabled, Monitoring }

    enum AutomaticAction { None, Act, Dismiss }

    /// <summary>Names the cartel whose answer the player waits for.</summary>
    public const string PreferenceKeyLastJoinRequest = "UI_Cartel_LastJoinRequestID";

    const string PreferenceKeyLastSeen = "UI_Inbox_LastSeenMessageCount";
    const string PreferenceKeyMostRecent = "UI_Inbox_MostRecentMessageDate_";

    static readonly InBoxGroup[] Groups = [InBoxGroup.Default, InBoxGroup.Rewards, InBoxGroup.News];

    readonly Dictionary<InBoxGroup, DateTime> mostRecentMessageDate = [];
    readonly int[] unseenMessageCounts = new int[Groups.Length];
    PollSchedule schedule = new();
    Mode mode = Mode.Monitoring;
    bool inUpdate, forceUpdate, hadServerError;

    /// <summary>The post box is fetched when it holds more than so many; negative before the first check.</summary>
    int lastNotifiedCount = -1;

    /// <summary>The number of finished checks.</summary>
    public int UpdateCounter { get; private set; }

    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public static int UnreadMessageCount(InBoxGroup group) => Profile.SafeToRequest()
        ? Profile.GetMessages((int)group).Count(message => message is { MsgType: MsgTypeNewText, IsOpened: false })
        : 0;

    public static bool FailsFilterCriteria(MetaMessage msg) =>
        Tunables.InboxClientCheckMsgCriteria && msg is { Criteria.Text: { Length: > 0 } criteria, IsOpened: false }
        && !Profile.EvaluateExpressionBool(criteria);

    /// <summary>A lost resource base is no news any more once the player has it back.</summary>
    public static bool IsShown(MetaMessage message) => message.MsgType switch
    {
        MsgTypeLostRBase => Profile.FindCard(message.TextOrEmpty(0))?.OwnRBase() != true,
        MsgTypeCartelInvite or MsgTypeCartelJoinAccept or MsgTypeCartelJoinDeny or MsgTypeNewCard or MsgTypeNewText => true,
        _ => false,
    };

    public void DoUpdate()
    {
        if (!inUpdate && (forceUpdate || (mode == Mode.Monitoring && schedule.IsDue)) && PollSchedule.ServerIsFree)
            PollSchedule.Start(CheckMessages());
    }

    public void RequestUpdate() => forceUpdate = true;

    public void SetMode(Mode newMode) => mode = newMode;

    public int GetUnseenCount()
    {
        var sum = 0;
        foreach (var group in Groups)
            sum += GetUnseenCount(group);
        return sum;
    }

    public int GetUnseenCount(InBoxGroup group) => mode == Mode.Monitoring ? unseenMessageCounts[(int)group] : 0;

    public void MarkAsSeen(InBoxGroup group)
    {
        unseenMessageCounts[(int)group] = 0;
        if (mostRecentMessageDate.TryGetValue(group, out var date))
            PlayerPrefsHelper.WriteDate(PreferenceKeyMostRecent + group, date);
    }

    /// <summary>Accounts for all letters that are held: only more than those are news.</summary>
    public void Sync()
    {
        if (lastNotifiedCount < 0)
            return;

        lastNotifiedCount = Groups.Sum(group => Profile.GetMessages((int)group).Count);
        PlayerPrefsHelper.WriteInt(PreferenceKeyLastSeen, lastNotifiedCount);
    }

    protected override void OnCreate() => EventManager.AddListener("OnBeginBootFlow", (_, _) =>
    {
        // Another profile may come.
        (schedule, mode, lastNotifiedCount) = (new(), Mode.Monitoring, -1);
        mostRecentMessageDate.Clear();
        Array.Clear(unseenMessageCounts);
    });

    static AutomaticAction ActionFor(MetaMessage message)
    {
        var age = message.TimeStamp?.SpanFromServer() ?? TimeSpan.Zero;
        var expired = message.HasExpired(Profile.GetServerTime());
        return message.MsgType switch
        {
            MsgTypeRequestedCard or MsgTypeAdvertCard or MsgTypeRBaseTakeOver => AutomaticAction.Act,
            MsgTypeCartelInvite or MsgTypeCartelJoinAccept when expired
                || (message.ExpireDate == null && age.TotalHours > Tunables.InboxCartelLegacyInviteExpireHours) =>
                AutomaticAction.Dismiss,
            MsgTypeNewCard when FailsFilterCriteria(message) => AutomaticAction.Dismiss,
            MsgTypeNewCard when expired || message.AutoAction => AutomaticAction.Act,
            MsgTypeLostRBase or MsgTypeNewText when expired || FailsFilterCriteria(message) || IsStale() =>
                AutomaticAction.Act,
            _ => AutomaticAction.None,
        };

        bool IsStale() => message is { MsgType: MsgTypeNewText, IsOpened: true }
            ? message.OpenedDate!.SpanFromServer().TotalDays >= Tunables.InboxReadMessageLifetime
            : age.TotalDays >= Tunables.InboxUnreadMessageLifetime;
    }

    Steps CheckMessages()
    {
        var wanted = forceUpdate;
        (inUpdate, forceUpdate, hadServerError) = (true, false, false);
        try
        {
            yield return Ask(Profile.RequestPostBoxNum);
            if (!hadServerError && lastNotifiedCount < 0)
            {
                lastNotifiedCount = PlayerPrefsHelper.ReadInt(PreferenceKeyLastSeen, Profile.NumPostBox);
                wanted = true;
            }

            var fetch = !hadServerError && (wanted || Profile.NumPostBox > lastNotifiedCount);
            if (fetch)
                yield return Ask(Profile.RequestPostBox);

            var haveUpdatedContent = fetch && !hadServerError;
            if (haveUpdatedContent)
                yield return Wait.For(GoThroughLetters());

            schedule.UpdateCheckSpan(
                Tunables.InboxNewPostCheck_IntervalMin, Tunables.InboxNewPostCheck_IntervalMax,
                Tunables.InboxNewPostCheck_IntervalDelta, haveUpdatedContent);
            UpdateCounter++;
        }
        finally
        {
            inUpdate = false; // also when the front end goes half-way
        }

        if (hadServerError)
            PollSchedule.ReportError();
    }

    Steps GoThroughLetters()
    {
        var newPostBoxNum = Profile.NumPostBox;
        foreach (var group in Groups)
        {
            List<DateTime> visible = [];
            foreach (var message in Profile.GetMessages((int)group).ToArray())
            {
                var action = ActionFor(message);
                if (action != AutomaticAction.None)
                {
                    yield return Wait.For(CarryOut(action, message));
                    newPostBoxNum -= Profile.FindMessage(message.InternalID) == null ? 1 : 0;
                }
                else if (IsShown(message))
                {
                    visible.Add(message.TimeStamp?.Time ?? DateTime.UnixEpoch);
                }
            }

            var lastSeen = PlayerPrefsHelper.ReadDate(PreferenceKeyMostRecent + group) ?? DateTime.UnixEpoch;
            mostRecentMessageDate[group] = visible.Append(DateTime.UnixEpoch).Max();
            unseenMessageCounts[(int)group] = visible.Count(sent => sent > lastSeen);
        }

        // What had expired was not in the server's count.
        lastNotifiedCount = Math.Max(newPostBoxNum, 0);
        if (newPostBoxNum != Profile.NumPostBox)
            PlayerPrefsHelper.WriteInt(PreferenceKeyLastSeen, lastNotifiedCount);
    }

    Steps CarryOut(AutomaticAction action, MetaMessage message)
    {
        if (message is { MsgType: MsgTypeCartelJoinAccept, Strs: [_, { } cartel, ..] }
            && cartel.Text == PlayerPrefsHelper.ReadString(PreferenceKeyLastJoinRequest, null))
            PlayerPrefsHelper.WriteString(PreferenceKeyLastJoinRequest, "");

        MetaID[] ids = [message.InternalID ?? MetaID.None];
        yield return action == AutomaticAction.Act
            ? Ask(done => Profile.RequestActionPost(ids, done))
            : Ask(done => Profile.RequestDismissPost(ids, done));

        if (message.MsgType == MsgTypeRBaseTakeOver)
        {
            ArchipelagoManager.Instance.OnArchipelagoChanged();
        }
        else if (message.MsgType is MsgTypeRequestedCard or MsgTypeAdvertCard && Profile.FindMessage(ids[0]) == null)
        {
            var reason = message.MsgType == MsgTypeAdvertCard ? "inbox_advertwatched" : "inbox_cartelgift";
            MenuMode_Helpers.RecordAnalyticsForCardReward(message.TextOrEmpty(0), reason, "");
        }
    }

    Wait Ask(Action<ServerResponseDel> request)
    {
        var answer = new ServerWait();
        request(answer.Done + (ServerResponseDel)(error => hadServerError |= error));
        return Wait.For(PollSchedule.WaitRequest(answer));
    }
}
