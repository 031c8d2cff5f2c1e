namespace Dravon;

/// <summary>The cards of one kind of scenery, shuffled once and then drawn in turn.</summary>
public sealed class DestructionDeck : ItemDeck
{
    public DestructionDeck(IEnumerable<string> cards)
        : base(cards.Select(text => new DestructionCard(text))) => ShuffleDeck();
}
