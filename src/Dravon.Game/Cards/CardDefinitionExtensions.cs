/*
 * Answers questions about heroes, barracks and collections by passing the local player's current
 * rules to the method of the same name in the definition class. The rules themselves stay there,
 * and callers need not fetch a context. The colour of a commodity is the exception: it is worked
 * out here and needs no rules.
 */
namespace Dravon;

/// <summary>What the smaller kinds of definition answer for the player of this device.</summary>
public static class CardDefinitionExtensions
{
    static RuleContext Rules => ProfileManager.Instance.Rules;

    extension(HeroCardDefinition)
    {
        public static MetaCard? GetHeroCard() => HeroCardDefinition.GetHeroCard(Rules);

        public static HeroCardDefinition? GetHeroCardDefinition() => HeroCardDefinition.GetHeroCardDefinition(Rules);
    }

    extension(BarrackCardDefinition)
    {
        public static List<(MetaCard? Card, BarrackCardDefinition Definition)> BuildBarrackList() =>
            BarrackCardDefinition.BuildBarrackList(Rules);

        public static bool GetIsMaxRankExceeded(MetaCard? card, BarrackCardDefinition? definition) =>
            BarrackCardDefinition.GetIsMaxRankExceeded(card, definition, Rules);

        public static bool GetIsEmpty(MetaCard? card, BarrackCardDefinition? definition) =>
            BarrackCardDefinition.GetIsEmpty(card, definition, Rules);

        public static int RaidingBank(MetaCard barrack) => BarrackCardDefinition.RaidingBank(barrack, Rules);
    }

    extension(CollectionCardDefinition collection)
    {
        public CollectionCardDefinition.Progress GetUIInfo() => collection.GetUIInfo(Rules);
    }

    extension(CommodityCardDefinition commodity)
    {
        // The list must hold exactly three numbers, in the order red, green, blue and each from 0
        // to 255. Null or any other length gives black.
        public Colour ExtractColour() =>
            commodity.Colour is [var red, var green, var blue]
                ? Colour.FromBytes((byte)red, (byte)green, (byte)blue)
                : new Colour(0, 0, 0);
    }
}
