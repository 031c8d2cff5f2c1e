namespace Dravon.Server;

/// <summary>Names the room of the global chat.</summary>
sealed class ChatFindChatRoom : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) => reply.Answer([GlobalChat.RoomID]);
}
