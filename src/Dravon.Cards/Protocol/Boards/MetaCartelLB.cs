namespace Dravon.Cards;

/// <summary>A leaderboard of cartels: its top, and the rows around this player's cartel.</summary>
public sealed class MetaCartelLB
{
    public int OurPosition;
    public List<MetaCartelLBSlot>? TopN, AroundUs;
    public ServerTime? LastUpdated;
}
