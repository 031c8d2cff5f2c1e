namespace Dravon.Cards;

/// <summary>One level of the captain.</summary>
public sealed class HeroCardDefinition : CardDefinition
{
    public int Level;
    public string? BaseID;

    /// <summary>Red, green and blue, 0 to 255.</summary>
    public int[]? LevelColour;

    public float BaseHP;

    public static MetaCard? GetHeroCard(RuleContext player) =>
        player.Cards(CardTypes.Hero) is [var hero, ..] ? hero : null;

    public static HeroCardDefinition? GetHeroCardDefinition(RuleContext player) =>
        player.Definition<HeroCardDefinition>(GetHeroCard(player));

    /// <summary>What all the levels below this one have cost.</summary>
    public static int XPToReach(int level, CardCatalog catalog) => catalog
        .Chain(catalog.CardDefinition<HeroCardDefinition>("heroHero_1_1"))
        .TakeWhile(hero => hero.Level < level)
        .SelectMany(hero => hero.LevelUpCost)
        .Where(cost => cost.Commodity == Commodities.XP)
        .Sum(cost => cost.Amount);

    public override void AfterRead()
    {
        PoolBaseStrings();
        Pool(ref BaseID);
    }
}
