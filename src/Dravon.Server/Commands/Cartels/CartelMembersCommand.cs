namespace Dravon.Server;

/// <summary>Lists the members of any cartel.</summary>
sealed class CartelMembersCommand : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Send(new CardMessageResponseCartelMembers
        {
            CID = MetaMessageResponseID.ResponseCartelMembers,
            Members = [.. profile.CartelMembers(request.UIDs.FirstOrDefault())],
        });
}
