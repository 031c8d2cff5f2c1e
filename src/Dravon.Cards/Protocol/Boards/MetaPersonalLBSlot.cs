namespace Dravon.Cards;

/// <summary>One player's row on a leaderboard.</summary>
public sealed class MetaPersonalLBSlot
{
    public MetaUTF8String? Name;
    public MetaID? ProfileID, CartelID;
    public MetaUTF8String? CartelName;
    public int CartelIcon;

    /// <summary>Rows are ranked by the first value, then by the second.</summary>
    public long Value, Value2;

    public override string ToString() => "";
}
