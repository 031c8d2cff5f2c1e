/*
 * Ties one chat cache to the other player's id and hands each list of lines on to it, while the
 * name comes from the owning cache.
 */
namespace Dravon;

/// <summary>The conversation with one other player.</summary>
public sealed class MetaPrivateChatRoom(MetaID receiverUid, bool ignoreHistoric, MetaPrivateChatCache owner)
{
    readonly MetaChatCache cache = new(ignoreHistoric);

    public MetaID ReceiverID => receiverUid;

    /// <summary>
    /// Looked up at each read, so a room shows "?? (id)" only until the owner's AddFriends has
    /// brought the player's name.
    /// </summary>
    public string Name => owner.GetFriend(ReceiverID) is { } friend ? $"{friend.Name}" : $"?? ({ReceiverID})";

    public List<MetaChatMessage> Messages => cache.Messages;

    public List<MetaChatMessage> NewMessages => cache.NewMessages;

    public List<MetaChatMessage> OldMessages => cache.OldMessages;

    public List<MetaChatMessage> ModMessages => cache.ModMessages;

    public List<MetaChatMessage> DelMessages => cache.DelMessages;

    public void DeltaChatMessages(MetaChatMessageAll msgs) => cache.DeltaChatMessages(msgs);

    public override string ToString() => $"{Name} ({Messages.Count})\n{(NewMessages.Count > 0 ? "[!]" : "")}";
}
