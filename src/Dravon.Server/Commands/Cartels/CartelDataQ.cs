namespace Dravon.Server;

/// <summary>Describes any cartel.</summary>
sealed class CartelDataQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Send(new CardMessageResponseCartel
        {
            CID = MetaMessageResponseID.ResponseCartel,
            CartelData = profile.FindCartel(request.UIDs.FirstOrDefault()),
        });
}
