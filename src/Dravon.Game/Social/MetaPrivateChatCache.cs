namespace Dravon;

/// <summary>The player's conversations with single other players, and the names of those.</summary>
public sealed class MetaPrivateChatCache(bool ignoreHistoric)
{
    readonly Dictionary<MetaID, MetaPrivateChatRoom> chatRooms = [];
    readonly Dictionary<MetaID, MetaPrivateChatFriend> friends = [];

    public string ChatHash { get; private set; } = "";

    /// <returns>Null for a line that does not name two players.</returns>
    public static MetaPrivateChatRoomKey? MakeChatRoomKey(MetaChatMessage? message) =>
        message?.Recip is [not null, not null, ..]
            ? new MetaPrivateChatRoomKey(message.Recip, ProfileManager.Instance.GetAnalID())
            : null;

    public void DeltaChatMessages(MetaChatMessageAll msgs)
    {
        // By the other player, not by the key: lines in both directions are one list, or each would delete the other's.
        foreach (var lines in (msgs.Messages ?? []).GroupBy(message => MakeChatRoomKey(message)?.ReceiverID))
        {
            if (lines.Key is { } receiver)
            {
                var room = GetChatRoom(receiver) ?? CreateNewChatRoom(receiver);
                room.DeltaChatMessages(new MetaChatMessageAll { Hash = msgs.Hash, Messages = [.. lines] });
            }
        }

        ChatHash = msgs.Hash ?? "";
    }

    public MetaPrivateChatRoom CreateNewChatRoom(MetaID receiverUid) =>
        chatRooms[receiverUid] = new MetaPrivateChatRoom(receiverUid, ignoreHistoric, this);

    /// <summary>Makes a room for every known player who has none.</summary>
    public void EnumerateChatRooms()
    {
        foreach (var friend in friends.Keys.Where(friend => !chatRooms.ContainsKey(friend)))
            CreateNewChatRoom(friend);
    }

    public List<MetaPrivateChatRoom> GetChatRooms() => [.. chatRooms.Values];

    public MetaPrivateChatRoom? GetChatRoom(MetaID uid) => chatRooms.GetValueOrDefault(uid);

    public List<MetaPrivateChatFriend> GetFriends() => [.. friends.Values];

    public MetaPrivateChatFriend? GetFriend(MetaID uid) => friends.GetValueOrDefault(uid);

    /// <summary>The players who have a room but whose names are not known yet.</summary>
    public List<MetaID> GetMissingFriends() => [.. chatRooms.Keys.Where(receiver => !friends.ContainsKey(receiver))];

    public void AddFriends(List<MetaPrivateChatFriend>? players)
    {
        foreach (var player in players ?? [])
        {
            if (player.ProfileID is { } id && id != ProfileManager.Instance.GetAnalID())
                friends[id] = player;
        }
    }
}
