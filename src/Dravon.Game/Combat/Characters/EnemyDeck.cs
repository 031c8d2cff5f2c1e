namespace Dravon;

/// <summary>The enemies that one spawner draws from.</summary>
public sealed class EnemyDeck : ItemDeck
{
    readonly List<EnemyBuffCard> appliedBuffs = [];

    public EnemyDeck(string name, IEnumerable<string> cards, bool doShuffle, bool canUseLoMemAssets)
        : this(name, cards.Select(text => new EnemyCard(text)), doShuffle, canUseLoMemAssets)
    {
    }

    /// <param name="cards">The deck takes copies.</param>
    /// <param name="doShuffle">A shuffled deck is also drawn by weight.</param>
    public EnemyDeck(string name, IEnumerable<EnemyCard> cards, bool doShuffle, bool canUseLoMemAssets)
        : base(cards.Select(card => new EnemyCard(card) { CanUseAltAssets = canUseLoMemAssets }))
    {
        (DeckName, PullsRandomCard) = (name, doShuffle);
        if (doShuffle)
            ShuffleDeck();
    }

    public IEnumerable<EnemyCard> EnemyCards => AllCards().Cast<EnemyCard>();

    /// <summary>Applied again it adds up, but a boss takes each buff only if the deck has not had it yet.</summary>
    public void TryApplyBuffCard(EnemyBuffCard buff)
    {
        foreach (var card in EnemyCards)
        {
            if (card.Name.Contains("MECH_Boss") && appliedBuffs.Contains(buff))
                continue;
            if (card.TryApplyBuffCard(buff))
                appliedBuffs.AddUnique(buff);
        }
    }

    /// <summary>How many of the next cards it takes to exceed the health. The deck moves on by them.</summary>
    public int CardCountFromHealth(float health) => PullUntilExceeded(health).Count();

    /// <summary>What those cards are worth.</summary>
    public int MedalCountFromHealth(float health)
    {
        var medals = 0f;
        foreach (var card in PullUntilExceeded(health))
        {
            if (EnemyManager.Instance.HitPointsPerMedal(card) is > 0 and var perMedal)
                medals += card.HPMax / perMedal;
        }

        return (int)medals;
    }

    /// <summary>By how often each of its cards is drawn; without frequencies each counts the same.</summary>
    public float AverageDPS()
    {
        var weights = EnemyCards.Sum(card => card.Frequency);
        return weights > 0 ? EnemyCards.Sum(card => card.DPSMax * card.Frequency) / weights
            : EnemyCards.Any() ? EnemyCards.Average(card => card.DPSMax)
            : 0;
    }

    IEnumerable<EnemyCard> PullUntilExceeded(float health)
    {
        // A round through the deck must bring the end nearer, also in single precision.
        if (!(health - EnemyCards.Sum(card => card.HPMax) < health))
            yield break;

        for (var rest = (double)health; rest >= 0 && PullNextCard() is EnemyCard card; rest -= card.HPMax)
            yield return card;
    }
}
