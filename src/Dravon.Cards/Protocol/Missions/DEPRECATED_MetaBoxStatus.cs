namespace Dravon.Cards;

/// <summary>The state of one deposit box of an older mission.</summary>
public sealed class DEPRECATED_MetaBoxStatus
{
    public int ID;
    public bool Requested, Taken;
}
