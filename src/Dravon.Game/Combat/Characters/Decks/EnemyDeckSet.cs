namespace Dravon;

/// <summary>The decks that one kind of building fields.</summary>
public sealed class EnemyDeckSet
{
    public string DeckSetID = "";

    /// <summary>"deck:" and a name starts a deck; the lines after it are its cards.</summary>
    public string[] Decks = [];
}
