namespace Dravon.Cards;

/// <summary>A leaderboard of players: its top, and the rows around this player.</summary>
public sealed class MetaPersonalLB
{
    public int OurPosition;
    public List<MetaPersonalLBSlot>? TopN, AroundUs;
    public ServerTime? LastUpdated;
}
