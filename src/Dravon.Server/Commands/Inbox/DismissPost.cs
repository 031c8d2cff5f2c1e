namespace Dravon.Server;

/// <summary>Throws messages away, with whatever they hold.</summary>
sealed class DismissPost : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        Inbox.Of(profile).Take(request.UIDs);
}
