namespace Dravon;

/// <summary>The calendar of timed events, with their quests and prizes.</summary>
public sealed partial class QuestEventManager : MonoSingletonAuto<QuestEventManager>
{
    /// <summary>As the file has them: a round that is repeated for ever.</summary>
    EventInfo[] firstTurns = [];

    /// <summary>Each event's next turn, or the one that is not over yet.</summary>
    EventInfo[] eventInfoList = [];

    /// <summary>For so long <see cref="eventInfoList"/> holds. The clock can also be set back.</summary>
    (DateTime From, DateTime Until) turnsHold;

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<EventInfo> Events => Current();

    /// <summary>The id under which a picture of the event is registered.</summary>
    public static string CreateContentID(string friendlyID, string key) => $"{friendlyID}:{key}";

    public int EnumerateData() => 1;

    public void LoadData()
    {
        Load();
        ServerDataManager.Instance.RequestRecords<ListRawEventInfo>(TimedEvent.FileName, file => Load(file.Data));
    }

    public void Load(params RawEventInfo[] rows)
    {
        (firstTurns, turnsHold) = ([.. TimedEvent.Read(rows).Select(read => new EventInfo(read))], default);
        foreach (var info in firstTurns)
        {
            foreach (var (key, file) in Pairs.ToMap(info.RemoteContent))
            {
                RemotePictures.Register(
                    CreateContentID(info.FriendlyID, key), MetaConstsManager.MetaConsts.QuestEventContentURL, file);
            }
        }
    }

    /// <summary>The first that is announced, running or showing its results.</summary>
    public EventInfo? GetActiveEvent() => Array.Find(Current(), static info => info.GetTimerState() != TimerState.None);

    /// <summary>The cartel event that began last, also if it is long over.</summary>
    public EventInfo? GetActiveOrLastActiveCartelEvent()
    {
        var (now, daysOfRound) = (ProfileManager.Instance.GetServerTime(), TimedEvent.DaysOfRound(firstTurns));
        return firstTurns
            .Where(first => first.GetIsCartelEvent() && first.StartDate.Time <= now)
            .Select(first => first with { StartDate = first.LastStart(now, daysOfRound) })
            .MaxBy(turn => turn.StartDate.Time);
    }

    EventInfo[] Current()
    {
        var now = ProfileManager.Instance.GetServerTime();
        if (now < turnsHold.From || now >= turnsHold.Until)
            BeginTurns(now);
        return eventInfoList;
    }

    /// <summary>Apart, because a badge asks in each step: what a lambda captures is made as its method begins.</summary>
    void BeginTurns(DateTime now)
    {
        var daysOfRound = TimedEvent.DaysOfRound(firstTurns);
        eventInfoList =
            Array.ConvertAll(firstTurns, first => first with { StartDate = first.NextStart(now, daysOfRound) });
        turnsHold = (now, eventInfoList.Length == 0 ? DateTime.MaxValue : eventInfoList.Min(turn => turn.Over));
    }

    sealed class ListRawEventInfo : DataList<RawEventInfo>;
}
