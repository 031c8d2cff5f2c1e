namespace Dravon;

/// <summary>The opponent of an open PvP session; empty until one is found.</summary>
public sealed class PVPSessionContext
{
    public IslandCards? IslandCards;
    public MetaProfilePeek? ProfilePeek;
    public MissionDecks? MissionDecks;

    public void Clear() => (IslandCards, ProfilePeek, MissionDecks) = (null, null, null);

    public EnemyCard? PullEnemyCard(string deckName) => MissionDecks?.PullEnemyCard(deckName);
}
