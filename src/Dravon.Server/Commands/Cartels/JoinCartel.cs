namespace Dravon.Server;

/// <summary>Takes the player into an open cartel.</summary>
sealed class JoinCartel : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        CartelMembership.Join(profile, request.UIDs.FirstOrDefault(MetaID.None), invited: false, reply);
}
