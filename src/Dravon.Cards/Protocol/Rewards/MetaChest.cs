namespace Dravon.Cards;

/// <summary>A chest and what lies in it.</summary>
public sealed class MetaChest
{
    public int ID;
    public MetaID? InternalID;
    public ServerTime? ActiveTime;
    public string[]? Rewards, Requests;
}
