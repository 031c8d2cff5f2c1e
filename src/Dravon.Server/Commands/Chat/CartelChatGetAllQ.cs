namespace Dravon.Server;

/// <summary>Sends the recent lines of the cartel's chat, unless the client has them.</summary>
sealed class CartelChatGetAllQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request is not { Strs: [var hash], Ints: [var count] })
        {
            reply.Fail();
            return;
        }

        SmallTalk.InCartel(profile);
        var chat = CartelChat.Of(profile);
        reply.Answer(chat.Read(chat.CartelID, hash, count));
    }
}
