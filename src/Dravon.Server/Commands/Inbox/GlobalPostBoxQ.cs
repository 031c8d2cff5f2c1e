namespace Dravon.Server;

/// <summary>Delivers the gifts that are due, and sends the whole inbox. Every boot asks for it.</summary>
sealed class GlobalPostBoxQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var inbox = profile.State<Inbox>();
        inbox.Renew(profile);
        reply.Send(MetaMessageResponseID.ResponseMessages, inbox.Letters.ConvertAll(letter => letter.Message));
    }
}
