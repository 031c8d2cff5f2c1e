namespace Dravon;

/// <summary>The decks that a mission draws its enemies from.</summary>
public sealed partial class MissionDecks
{
    public EnemyDeck? GetEnemyDeck(string deckName) => null;

    public EnemyCard? PullEnemyCard(string deckName) => null;

    public float AverageDPS(string deckName) => 0;

    public void AddEnemyDeck(string deckName, EnemyDeck deck)
    {
    }
}
