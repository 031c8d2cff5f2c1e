namespace Dravon.Server;

/// <summary>The one room in which all captains of a player's world meet.</summary>
public sealed class GlobalChat : ChatRoom
{
    public const string RoomID = "harbour";

    protected override string IDPrefix => "gc";

    protected override MetaChatType LineType => MetaChatType.NewGlobal;

    public static GlobalChat Of(PlayerProfile profile)
    {
        var chat = profile.State<GlobalChat>();
        chat.Capacity = profile.Data.Tunables.ChatGlobalMaxMessageCount;
        return chat;
    }
}
