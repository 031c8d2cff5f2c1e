namespace Dravon.Server;

/// <summary>Delivers the gifts that are due, and sends the whole inbox.</summary>
class PostBox : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Send(MetaMessageResponseID.ResponseMessages, Inbox.Of(profile).Letters.ConvertAll(letter => letter.Message));
}
