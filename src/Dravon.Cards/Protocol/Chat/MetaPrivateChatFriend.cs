namespace Dravon.Cards;

/// <summary>Somebody with whom the player can chat in private.</summary>
public sealed class MetaPrivateChatFriend
{
    public MetaID? ProfileID;
    public MetaUTF8String? Name;
    public string? FaceBookID;

    public override string ToString() => $"{Name}\n{ProfileID}";
}
