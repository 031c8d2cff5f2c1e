namespace Dravon.Cards;

/// <summary>An entry of the battle log in its older form.</summary>
public sealed class MetaPvPBattleLog
{
    public MetaID? ProfileID;
    public ServerTime? TimeStamp;
    public MetaUTF8String? Name;
    public int XP, HeadExternalID;
    public bool Defeated;
    public int StageReached;
    public string[]? RewardDelta;
}
