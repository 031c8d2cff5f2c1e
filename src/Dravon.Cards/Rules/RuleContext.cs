namespace Dravon.Cards;

/// <summary>
/// All that a rule may know of one player, and the questions that rules ask about the cards they own.
/// </summary>
/// <remarks>Every search gives the first match in the order of <see cref="Owned"/>.</remarks>
public abstract partial class RuleContext
{
    public abstract CardCatalog Definitions { get; }

    public abstract BuffCatalog BuffDefinitions { get; }

    public abstract MetaConsts Tunables { get; }

    public abstract IReadOnlyList<MetaCard> Owned { get; }

    public abstract Profile Profile { get; }

    public abstract IReadOnlyList<MetaMissionStat> MissionStats { get; }

    /// <summary>The server's time, UTC.</summary>
    public abstract DateTime Now { get; }

    /// <summary>Changes whenever a card does; null if cards change unannounced, so that nothing may be kept.</summary>
    public virtual int? CardsVersion => null;

    public Criteria Criteria => field ??= new Criteria(this);

    public bool InCartel => Profile.CartelUID is { Valid: true };

    /// <summary>
    /// The buffs of the player's skills, and the stars of all their members, whoever is in the boat. Prices know no
    /// others, so client and server cannot differ.
    /// </summary>
    public virtual List<EquippedBuff> PriceBuffs =>
    [
        .. BuffDefinitions.OfAttributes(Cards(CardTypes.Attribute), Definitions),
        .. BuffDefinitions.OfStars(Cards(CardTypes.Squad), Definitions),
    ];

    /// <summary>Adds what conditions may ask about the offers that the player has been shown.</summary>
    public virtual void AddOfferValues(Dictionary<string, int> values)
    {
    }

    public virtual MetaCard? FindCard(string friendlyID) => Owned.FirstOrDefault(card => card.FID == friendlyID);

    public virtual MetaCard? FindCard(MetaID? id) => Owned.FirstOrDefault(card => card.IID == id);

    /// <summary>The cards of a type. Callers must not change the array.</summary>
    public virtual MetaCard[] Cards(string type) => [.. Owned.Where(card => card.TypeIn(Definitions) == type)];

    /// <summary>The cards with these ids, in their order; ids that name none are left out.</summary>
    public List<MetaCard> Cards(IEnumerable<MetaID?> ids) => [.. ids.Select(FindCard).OfType<MetaCard>()];

    public MetaCard? CardByFriendlyID(string type, string friendlyID) =>
        FindCard(friendlyID) is { } card && card.TypeIn(Definitions) == type ? card : null;

    public MetaCard? CardWithPrefix(string type, string prefix)
    {
        foreach (var card in Cards(type))
        {
            if (card.FID.HasPrefix(prefix))
                return card;
        }

        return null;
    }

    /// <summary>The first card of the type whose level-up is running.</summary>
    public MetaCard? GetUpgradeCard(string type)
    {
        foreach (var card in Cards(type))
        {
            if (card.UnderConstruction(this))
                return card;
        }

        return null;
    }

    public T? Definition<T>(MetaCard? card) where T : CardDefinition => Definitions.CardDefinition<T>(card?.FID);

    public int Commodity(string friendlyID) => FindCard(friendlyID)?.Value ?? 0;

    public bool CanAfford(IEnumerable<CommodityAmount> costs) =>
        costs.All(cost => Commodity(cost.Commodity) >= cost.Amount);

    public int GetHeroXPLevel() => HeroCardDefinition.GetHeroCardDefinition(this)?.Level ?? 0;

    public int VIP() => VIPInfo.PointsIn(Owned);

    /// <summary>What was won against other captains on a day, in half stars.</summary>
    public int StarsOn(DateTime day) =>
        FindCard(Commodities.Stars) is { } stars && stars.EventTS?.Time == day ? (int)stars.ValueEvent : 0;

    /// <summary>The gold for uncovering a cell of the sea map that costs so much unboosted.</summary>
    public int RevealPrice(int gold) => ModifyDown(gold, Stats.ScoutCost);

    public float ModifyStat(float value, int stat)
    {
        foreach (var buff in PriceBuffs)
            value = buff.Modify(value, stat);
        return value;
    }

    /// <summary>Halves go to the even neighbour.</summary>
    public int ModifyAmount(int amount, int stat) => (int)MathF.Round(ModifyStat(amount, stat));

    public int ModifyDown(int amount, int stat) => (int)MathF.Floor(ModifyStat(amount, stat));

    public TimeSpan ModifyTime(int seconds, int stat) =>
        TimeSpan.FromMilliseconds(Math.Round(ModifyStat(seconds, stat) * 1000.0));
}
