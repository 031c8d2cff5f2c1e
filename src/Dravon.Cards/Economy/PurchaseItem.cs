namespace Dravon.Cards;

/// <summary>Something that is bought with the game's own currencies.</summary>
public sealed record PurchaseItem
{
    public string Id = "";

    /// <summary>Cards and "commodity:amount"; a card pack has one entry for each pull.</summary>
    public string[] Items = [];

    public CommodityAmount[] Costs = [];

    /// <summary>
    /// Of a pack of experience: what it brings, in per cent of the captain's present level. That decides its price too.
    /// </summary>
    public int LevelPercent;

    public string[] VisibilityCriteria = [];

    /// <summary>Where it is offered.</summary>
    public string Context = "";

    public bool DiscountWeapon;
    public string CardIcon = "";

    /// <summary>What it brings this player, and for how much. A captain at the last level is sold no experience.</summary>
    public PurchaseItem For(RuleContext player)
    {
        if (LevelPercent == 0)
            return this;

        var level = HeroCardDefinition.GetHeroCardDefinition(player)?.LevelUpCost ?? [];
        var experience = level.FirstOrDefault(cost => cost.Commodity == Commodities.XP).Amount * LevelPercent / 100;
        return experience == 0 ? this with { Items = [] } : this with
        {
            Items = [$"{Commodities.XP}:{experience}"],
            Costs = [CommodityAmount.Gems(GemPrices.Price(experience, player.Tunables.ExperienceToHard))],
        };
    }

    /// <summary>The price on its button.</summary>
    public CommodityAmount Price => Costs.FirstOrDefault(CommodityAmount.Free);
}
