namespace Dravon;

/// <summary>The sale of cards that hold only goods: no dialog opens, the amounts rise from where they floated.</summary>
public sealed class GoodsSale
{
    /// <summary>What was sold is only hidden at first, while its amounts are still in the air.</summary>
    public const float SecondsUntilGone = 10;

    /// <summary>Those that have something to give.</summary>
    readonly List<MetaCard> sold = [];

    public GoodsSale(IEnumerable<MetaCard> cards, bool firstRewardOnly)
    {
        foreach (var card in cards)
        {
            CardDefinitionManager.Instance.CardDefinition<MiscCardDefinition>(card.FID)?.ProcessAnyRewards(
                card, firstRewardOnly, (commodity, amount) =>
                {
                    Goods[commodity] = Goods.GetValueOrDefault(commodity) + amount;
                    sold.AddUnique(card);
                });
        }
    }

    public OrderedDictionary<string, int> Goods { get; } = [];

    public static void PlayOpenEffect(Vector3 place)
    {
        if (MenuController.Instance.UiPrefabs?.PrefabPierChestOpenEffect.Alive is { } effect)
            SceneManager.ObjectPools?.Instantiate(effect, warmupPool: false).Alive?.Transform.Position = place;
    }

    /// <summary>Shows the amounts at once, and ends when the server has answered.</summary>
    public Steps Sell(Vector3 place)
    {
        if (sold is not [var first, ..] || LevelBuilder.Instance.GetGrid.Alive is not { } grid)
            yield break;

        foreach (var (commodity, amount) in Goods)
            UIRewardMonitor.CreateCollectResourceItem(place, grid.Transform, first, commodity, amount);

        var reply = new ServerWait();
        ProfileManager.Instance.RequestSellCards(sold.ConvertAll(card => card.IID), reply.Done);
        yield return reply;
        if (reply.Failed)
            ServerErrorHandler.ProcessServerError();
    }
}
