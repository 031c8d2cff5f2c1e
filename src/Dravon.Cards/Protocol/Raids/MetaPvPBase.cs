namespace Dravon.Cards;

/// <summary>Another player's base on offer for a raid.</summary>
public sealed class MetaPvPBase
{
    public ServerTime? TimeStamp;
    public MetaPvPBaseState State;
    public int InternalID, SafeHouseLevel;
    public MetaUTF8String? Name;
    public int XP, Trophies, HeadExternalID;
    public MetaID? ProfileID;
    public string[]? Rewards, Penalties;
}
