namespace Dravon.Server;

/// <summary>Describes the player as a member; outside a cartel the rank is unknown.</summary>
class CartelMemberQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) => reply.Answer(profile.AsMember());
}
