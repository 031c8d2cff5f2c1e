namespace Dravon;

/// <summary>Cards that are drawn in turn or by their weights. Drawing leaves a card in the deck.</summary>
public class ItemDeck
{
    readonly uint randomStartingSeed = Rand.Random32();
    readonly Rand.RandomFastClass randomFastClass;
    List<ItemCard> itemCards;
    readonly int initialCardCount;
    int cardIndex;
    int consumedCardCount;

    public ItemDeck(IEnumerable<ItemCard> cards)
    {
        randomFastClass = new Rand.RandomFastClass(randomStartingSeed);
        itemCards = [.. cards];
        initialCardCount = itemCards.Count;
    }

    public string DeckName { get; init; } = "??";

    /// <summary>Whether <see cref="PullCard"/> draws by weight, or else in turn.</summary>
    public bool PullsRandomCard { get; init; }

    public int Random() => (int)(randomFastClass.Random32() % int.MaxValue);

    public float Random(float min, float max) => randomFastClass.RandomFloat(min, max);

    /// <summary>Without the upper end.</summary>
    public int Random(int min, int max) => randomFastClass.RandomInt(min, max);

    /// <summary>The deck's own chance starts again.</summary>
    public void RandomReset() => randomFastClass.SetSeed(randomStartingSeed);

    public int CardCount() => itemCards.Count;

    public IReadOnlyList<ItemCard> AllCards() => itemCards;

    public void ShuffleDeck()
    {
        var shuffled = new List<ItemCard>(itemCards.Count);
        while (itemCards.Count > 0)
        {
            var index = Random(0, itemCards.Count);
            shuffled.Add(itemCards[index]);
            itemCards.RemoveAt(index);
        }

        itemCards = shuffled;
    }

    public ItemCard? PullCard() => PullsRandomCard ? PullRandomCard() : PullNextCard();

    public ItemCard? PullFirstCard()
    {
        cardIndex = 0;
        return PullNextCard();
    }

    /// <summary>After the last card comes the first.</summary>
    public ItemCard? PullNextCard()
    {
        if (cardIndex >= itemCards.Count)
            cardIndex = 0;
        return itemCards.Count > 0 ? itemCards[cardIndex++] : null;
    }

    /// <summary>Weights that add up to less than 1 are chances, and what is left of 1 draws nothing.</summary>
    public ItemCard? PullRandomCard()
    {
        if (itemCards.Count == 0)
            return null;

        var rest = Random(0f, 100f);
        var total = 0f;
        foreach (var card in itemCards)
            total += card.Frequency;

        var step = 100 / MathF.Max(total, 1);
        foreach (var card in itemCards)
        {
            rest -= step * card.Frequency;
            if (rest <= 0)
                return card;
        }

        // With full weights only rounding can leave a rest.
        return total >= 1 ? itemCards.FindLast(static card => card.Frequency > 0) : null;
    }

    /// <summary>Takes the card out for good.</summary>
    public bool ConsumeCard(ItemCard? card)
    {
        if (card == null || !itemCards.Remove(card))
            return false;

        cardIndex = 0;
        consumedCardCount++;
        return true;
    }

    /// <summary>A deck that never had a card is not used up.</summary>
    public bool Consumed() => consumedCardCount > 0 && consumedCardCount == initialCardCount;
}
