namespace Dravon.Server;

/// <summary>Tells how many messages wait. The client fetches them when that number has grown.</summary>
sealed class PostBoxNumQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply) =>
        reply.Answer(strs: null, [Inbox.Of(profile).Letters.Count]);
}
