namespace Dravon;

/// <summary>The card packs that are on sale, and when.</summary>
public sealed partial class CardEventManager : MonoSingletonAuto<CardEventManager>
{
    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("CardEventDefinitions.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("CardEventSchedule.JSON", _ => { });
    }

    /// <returns>Null while the group has no event.</returns>
    public ScheduledEvent? ScheduledEventItem(string group) => null;

    /// <summary>A sale of card packs.</summary>
    public sealed record Item(string FriendlyID);

    /// <summary>The sale that is running.</summary>
    public sealed record ScheduledEvent(Item EventItem);
}
