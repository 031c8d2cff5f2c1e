namespace Dravon;

/// <summary>The card packs that are on sale, and when.</summary>
public sealed class CardEventManager : MonoSingletonAuto<CardEventManager>
{
    Dictionary<string, CardEventItem> cardEventIDToItemMap = [];
    CardEventSchedule schedule = new();

    /// <summary>In the order of the file.</summary>
    public IReadOnlyList<CardEventItem> CardEventItems { get; private set; } = [];

    /// <summary>The id under which a picture of the sale is registered.</summary>
    public static string CreateContentID(string friendlyID, string key) => $"{friendlyID}:{key}";

    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestRecords<ListCardEventItem>("CardEventDefinitions.JSON", LoadDefinitions);
        ServerDataManager.Instance.RequestRecords<ListCardEventScheduleItem>(
            "CardEventSchedule.JSON",
            file => schedule = new CardEventSchedule(file.Data));
    }

    public CardEventItem? GetEventItem(string friendlyID) => cardEventIDToItemMap.GetValueOrDefault(friendlyID);

    /// <remarks>A timed event may sell the same cards for longer, but on its own page, and not to everybody.</remarks>
    /// <returns>Null while the slot has no sale.</returns>
    public EventDetails? ScheduledEventItem(string groupName) =>
        schedule.Current(groupName, ProfileManager.Instance.GetServerTime()) is var (row, end)
        && GetEventItem(row.FriendlyID) is { } sale
            ? new EventDetails(groupName, sale, row.TotalMinutes(), end)
            : null;

    public List<EventDetails> ScheduledEventItems() =>
        [.. schedule.Groups.Select(ScheduledEventItem).OfType<EventDetails>()];

    /// <summary>The slot's sale never ends, so it needs no countdown.</summary>
    public bool GetIsInfiniteEvent(string groupName) => schedule.IsInfinite(groupName);

    void LoadDefinitions(ListCardEventItem file)
    {
        (CardEventItems, cardEventIDToItemMap) = (file.Data, file.LastBy(sale => sale.FriendlyID));
        var folder = MetaConstsManager.MetaConsts.GachaContentURL;
        foreach (var sale in file.Data)
        {
            foreach (var (key, picture) in Pairs.Texts(sale.RemoteContent, ignoreRest: true))
                RemotePictures.Register(CreateContentID(sale.FriendlyID, key), folder, picture);
        }
    }

    /// <summary>The sale that is running in one slot.</summary>
    /// <param name="DurationMinutes">Of its whole turn.</param>
    public sealed record EventDetails(string GroupName, CardEventItem EventItem, int DurationMinutes, DateTime EndTime);

    sealed class ListCardEventItem : DataList<CardEventItem>;

    sealed class ListCardEventScheduleItem : DataList<CardEventScheduleItem>;
}
