namespace Dravon;

/// <summary>
/// The player of this device as the shared rules see them, with look-ups that are cheap enough for every step.
/// </summary>
public sealed class ProfileRules(ProfileManager owner) : RuleContext
{
    readonly Dictionary<string, MetaCard[]> cardCacheMap = [];
    readonly Dictionary<string, MetaCard> cardCache = [];
    readonly Dictionary<MetaID, MetaCard> cardsByID = [];
    List<EquippedBuff>? priceBuffs;

    /// <summary>
    /// What the caches were made from. A boot replaces list and definitions without a new card version.
    /// </summary>
    (int Version, List<MetaCard>? List, int Count, CardCatalog? Definitions, BuffCatalog? Buffs) source;

    int cardCacheVersion = -1;

    public override CardCatalog Definitions => CardDefinitionManager.Instance.Catalog;

    public override BuffCatalog BuffDefinitions => BuffManager.Instance.Definitions;

    public override MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public override IReadOnlyList<MetaCard> Owned => owner.GetCards();

    public override Profile Profile => owner.GetProfile();

    public override IReadOnlyList<MetaMissionStat> MissionStats =>
        owner.MissionStats ?? (IReadOnlyList<MetaMissionStat>)[];

    public override DateTime Now => owner.GetServerTime();

    public override int? CardsVersion
    {
        get
        {
            Renew();
            return cardCacheVersion;
        }
    }

    public override List<EquippedBuff> PriceBuffs
    {
        get
        {
            Renew();
            return priceBuffs ??= base.PriceBuffs;
        }
    }

    public override void AddOfferValues(Dictionary<string, int> values)
    {
        foreach (var (name, value) in OfferManager.Instance.BuildExpressionParameterMap())
            values[name] = value;
    }

    public override MetaCard? FindCard(string friendlyID)
    {
        Renew();
        return cardCache.TryGetValue(friendlyID, out var card) ? card : null;
    }

    public override MetaCard? FindCard(MetaID? id)
    {
        Renew();
        return id != null && cardsByID.TryGetValue(id, out var card) ? card : null;
    }

    public override MetaCard[] Cards(string type)
    {
        Renew();
        if (!cardCacheMap.TryGetValue(type, out var cards))
            cardCacheMap[type] = cards = base.Cards(type);
        return cards;
    }

    void Renew()
    {
        var cards = owner.GetCards();
        var present = (ProfileManager.CardsVersion, cards, cards.Count, Definitions, BuffDefinitions);
        if (source == present)
            return;

        source = present;
        cardCacheVersion++;
        priceBuffs = null;
        cardCacheMap.Clear();
        cardCache.Clear();
        cardsByID.Clear();
        foreach (var card in cards)
        {
            cardCache.TryAdd(card.FID, card);
            cardsByID.TryAdd(card.IID, card);
        }
    }
}
