namespace Dravon.Cards;

/// <summary>Tells the client how fast, in seconds, a probe must be to set its clock again.</summary>
public sealed class MetaTimeSync
{
    public int TimeDiff;
}
