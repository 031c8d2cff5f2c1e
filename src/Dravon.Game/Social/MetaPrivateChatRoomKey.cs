namespace Dravon;

/// <summary>The two players of a private chat line, in the order in which the line names them.</summary>
public sealed class MetaPrivateChatRoomKey(MetaID[] recip, MetaID profID)
{
    public MetaID ID { get; } = new($"{recip[0]}-{recip[1]}");

    /// <summary>The player of this device.</summary>
    public MetaID ProfID { get; } = profID;

    /// <summary>The other one.</summary>
    public MetaID ReceiverID { get; } = recip[0] != profID ? recip[0] : recip[1];

    public override bool Equals(object? obj) => obj is MetaPrivateChatRoomKey other && ID == other.ID;

    public override int GetHashCode() => ID.GetHashCode();
}
