namespace Dravon;

/// <summary>Knows which buildings the player could add now.</summary>
public sealed class UIBuildNotificationManager : MonoSingletonAuto<UIBuildNotificationManager>
{
    static readonly string[] CountedTypes =
    [
        BuildingCardDefinition.BuildingTypeDefence,
        BuildingCardDefinition.BuildingTypeEconomy,
        BuildingCardDefinition.BuildingTypeSupport,
    ];

    /// <summary>By building type, the ids of level 0. No list is empty.</summary>
    readonly Dictionary<string, List<string>> notifications = [];

    CardsWatch cards;

    Dictionary<string, List<string>> Notifications
    {
        get
        {
            if (cards.Changes())
                Refresh();
            return notifications;
        }
    }

    public bool HasNotification() => Notifications.Count > 0;

    public bool HasNotificationForBuildingType(string buildingType) => Notifications.ContainsKey(buildingType);

    public int NotificationCountForBuildingType(string buildingType) =>
        Notifications.GetValueOrDefault(buildingType)?.Count ?? 0;

    public bool HasNotificationForBuilding(string building) => Notifications.Values.Any(ids => ids.Contains(building));

    public bool HasNotificationForBuildingDefinition(BuildingCardDefinition? definition) =>
        definition?.LevelZeroDefinition() is { } first && HasNotificationForBuilding(first.FriendlyID);

    public void Refresh()
    {
        notifications.Clear();
        foreach (var type in CountedTypes)
        {
            List<string> ids =
                [.. BuildingCardDefinition.OnOffer(type).Where(first => first.CanBeAdded()).Select(first => first.FriendlyID)];
            if (ids.Count > 0)
                notifications[type] = ids;
        }
    }
}
