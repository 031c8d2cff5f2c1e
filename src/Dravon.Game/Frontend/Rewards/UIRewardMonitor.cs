namespace Dravon;

/// <summary>Collects the rewards that wait on finished cards without a tap, and shows them over the island.</summary>
public sealed class UIRewardMonitor : Script
{
    const float LabelSeconds = 10;

    static readonly string[] RewardingTypes =
        [CardTypes.Building, CardTypes.Placement, CardTypes.Squad, CardTypes.Attribute];

    /// <summary>Stays set after an error, which ends in a restart.</summary>
    bool collectingRewards;

    CardsWatch cards;

    static ProfileManager Profile => ProfileManager.Instance;

    protected override void OnStep()
    {
        if (collectingRewards || !MenuController.IsFreeForInput)
            return;

        if (cards.Changes())
            CollectWhatWaits();

        var editor = MapEditorManager.Instance;
        if (editor.MapEditorEnabled && Profile.Commodity(Commodities.LandDeed) > 0)
            editor.MapEditor.Alive?.TryBuyIslandSegment();
    }

    /// <summary>Lets an amount rise from a point of the island, and its goods fly to their counter.</summary>
    public static void CreateCollectResourceItem(
        Vector3 position, Transform parent, MetaCard card, string commodity, int amount)
    {
        var holder = new SceneObject("Temporary Collect ResourceItem");
        holder.Transform.SetParent(parent);
        holder.Transform.Position = position;
        Destroy(holder, LabelSeconds);

        var label = holder.Add<ResourceItem>();
        label.LinkToCard(card);
        label.SetTemporaryCollect(true);
        label.SetCollectionCommodity(commodity);
        label.SetCollectionAmount(amount);
        label.SetMode(ResourceItem.Mode.CollectXP);
    }

    public static void SendRewardsToUI(RewardCardHelper rewards, MetaCard mainCard, Vector3 position, Transform parent)
    {
        if (UIGame.Instance.Alive is not { ActiveAndEnabled: true })
            return;

        // A deed has no counter to fly to, and the land that it opens has a show of its own.
        foreach (var gain in rewards.GatherRewards(null).Where(
            card => card is { IsCommodityCard: true, Value: > 0, FID: not Commodities.LandDeed }))
            CreateCollectResourceItem(position, parent, mainCard, gain.FID, gain.Value);
    }

    /// <summary>All that one reply brings is shown over the first of its cards.</summary>
    static void SendBuildingRewardsToUI(RewardCardHelper rewards, List<MetaID> collected)
    {
        if (Profile.FindCard(collected[0]) is { X: not null, Y: not null } card
            && LevelBuilder.Instance.GetGridCell(card).Alive is { } cell)
            SendRewardsToUI(rewards, card, (cell.BuildingObj.Alive ?? cell.Host).Transform.Position, cell.Transform);
    }

    void CollectWhatWaits()
    {
        List<MetaCard> cards = [.. RewardingTypes.SelectMany(Profile.Cards).Where(card => card.Rewards is [_, ..])];
        if (cards.Count == 0)
            return;

        var allRewards = cards.ConvertAll(card => card.IID);
        collectingRewards = true;
        Profile.SnapshotCards();
        Profile.RequestCollectRewards(allRewards, error =>
        {
            if (error)
            {
                ServerErrorHandler.ProcessServerError();
                return;
            }

            SendBuildingRewardsToUI(new RewardCardHelper(), allRewards);
            collectingRewards = false;
        });
    }
}
