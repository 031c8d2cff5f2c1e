namespace Dravon.Server;

/// <summary>Sends the recent lines of the global chat, unless the client has them.</summary>
sealed class ChatGetAllQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request is not { Strs: [var hash], Ints: [var count], UIDs: [var room] })
        {
            reply.Fail();
            return;
        }

        if (room is not { ID: GlobalChat.RoomID })
        {
            reply.Fail(ServerErrors.RoomDeleted);
            return;
        }

        SmallTalk.InHarbour(profile);
        reply.Answer(GlobalChat.Of(profile).Read(GlobalChat.RoomID, hash, count));
    }
}
