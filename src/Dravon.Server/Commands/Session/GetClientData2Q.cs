namespace Dravon.Server;

/// <summary>Sends the texts that the client has stored.</summary>
sealed class GetClientData2Q : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Answer(profile.State<ClientData>().Texts);
}
