namespace Dravon.Server;

/// <summary>Replaces the texts that the client has stored.</summary>
sealed class SetClientData2Q : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        profile.State<ClientData>().Texts = request.Strs;
}
