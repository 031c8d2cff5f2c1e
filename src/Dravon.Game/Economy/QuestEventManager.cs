namespace Dravon;

/// <summary>The calendar of timed events, with their quests and prizes.</summary>
public sealed partial class QuestEventManager : MonoSingletonAuto<QuestEventManager>
{
    readonly List<EventInfo> eventInfoList = [];
    int daysOfRound;

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<EventInfo> Events => eventInfoList;

    /// <summary>The id under which a picture of the event is registered.</summary>
    public static string CreateContentID(string friendlyID, string key) => $"{friendlyID}:{key}";

    public int EnumerateData() => 1;

    public void LoadData()
    {
        eventInfoList.Clear();
        ServerDataManager.Instance.RequestRecords<ListRawEventInfo>(TimedEvent.FileName, file => Load(file.Data));
    }

    public void Load(params RawEventInfo[] rows)
    {
        eventInfoList.Clear();
        eventInfoList.AddRange(TimedEvent.Read(rows).Select(read => new EventInfo(read)));
        daysOfRound = TimedEvent.DaysOfRound(eventInfoList);
        foreach (var info in eventInfoList)
        {
            foreach (var (key, file) in Pairs.ToMap(info.RemoteContent))
            {
                RemotePictures.Register(
                    CreateContentID(info.FriendlyID, key), MetaConstsManager.MetaConsts.QuestEventContentURL, file);
            }
        }
    }

    /// <summary>The first that is announced, running or showing its results.</summary>
    public EventInfo? GetActiveEvent() => FindActive() ?? (ComeRound() ? FindActive() : null);

    /// <summary>The cartel event that began last, also if it is long over.</summary>
    public EventInfo? GetActiveOrLastActiveCartelEvent() => eventInfoList
        .Where(info => info.GetIsCartelEvent() && info.StartDate.IsInThePast())
        .MaxBy(info => info.StartDate.Time);

    EventInfo? FindActive() => eventInfoList.Find(static info => info.GetTimerState() != TimerState.None);

    /// <summary>A game that stays open for weeks sees the last event end, and must not wait for a restart.</summary>
    /// <returns>Whether an event has got its next turn.</returns>
    bool ComeRound()
    {
        var (now, moved) = (ProfileManager.Instance.GetServerTime(), false);
        for (var i = 0; i < eventInfoList.Count; i++)
        {
            if (eventInfoList[i] is not { } info || info.Over > now)
                continue;

            eventInfoList[i] = info with { StartDate = info.NextStart(now, daysOfRound) };
            moved = true;
        }

        return moved;
    }

    sealed class ListRawEventInfo : DataList<RawEventInfo>;
}
