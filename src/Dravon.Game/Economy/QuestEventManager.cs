namespace Dravon;

/// <summary>The calendar of timed events, with their quests and prizes.</summary>
public sealed partial class QuestEventManager : MonoSingletonAuto<QuestEventManager>
{
    readonly List<EventInfo> eventInfoList = [];

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<EventInfo> Events => eventInfoList;

    /// <summary>The id under which a picture of the event is registered.</summary>
    public static string CreateContentID(string friendlyID, string key) => $"{friendlyID}:{key}";

    public int EnumerateData() => 1;

    public void LoadData()
    {
        eventInfoList.Clear();
        ServerDataManager.Instance.RequestRecords<ListRawEventInfo>("Events.JSON", file => Load(file.Data));
    }

    /// <summary>A row with an id begins an event. Those without a quest or a prize are dropped.</summary>
    public void Load(params RawEventInfo[] rows)
    {
        List<EventInfo?> events = [null];
        foreach (var row in rows)
        {
            if (row.FriendlyID.Length > 0)
                events.Add(EventInfo.Create(row));
            events[^1]?.AddQuest(row);
            events[^1]?.AddReward(row);
        }

        eventInfoList.Clear();
        eventInfoList.AddRange(events.OfType<EventInfo>().Where(info => info.GetIsValid()));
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
    public EventInfo? GetActiveEvent() => eventInfoList.Find(static info => info.GetTimerState() != TimerState.None);

    /// <summary>The cartel event that began last, also if it is long over.</summary>
    public EventInfo? GetActiveOrLastActiveCartelEvent() => eventInfoList
        .Where(info => info.GetIsCartelEvent() && info.StartDate.IsInThePast())
        .MaxBy(info => info.StartDate.Time);

    sealed class ListRawEventInfo : DataList<RawEventInfo>;
}
