namespace Dravon.Cards;

/// <summary>A pack that draws a card from a deck.</summary>
public sealed class GachaCardDefinition : CardDefinition
{
    public string? GachaDeck;
    public string? Type;
}
