namespace Dravon.Server;

/// <summary>Delivers the gifts that are due, and sends the whole inbox.</summary>
class PostBox : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var messages = Inbox.Of(profile).Letters.ConvertAll(letter => letter.Message);
        reply.Send(MetaMessageResponseID.ResponseMessages, messages);
    }
}
