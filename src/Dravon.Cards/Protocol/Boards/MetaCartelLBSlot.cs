namespace Dravon.Cards;

/// <summary>One cartel's row on a leaderboard.</summary>
public sealed class MetaCartelLBSlot
{
    public MetaUTF8String? CartelName;
    public MetaID? CartelID;
    public int CartelIcon, NumMembers;

    /// <summary>Rows are ranked by the first value, then by the second.</summary>
    public long Value, Value2;

    public override string ToString() => $"{CartelName}\nValue {Value}\n";
}
