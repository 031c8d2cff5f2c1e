namespace Dravon.Cards;

/// <summary>How rare a card is.</summary>
public enum CardRarity
{
    Unknown,
    Common,
    Rare,
    Epic,
    Legendary,
    SuperLegendary,
}
