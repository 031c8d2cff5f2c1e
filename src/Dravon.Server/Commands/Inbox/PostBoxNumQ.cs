namespace Dravon.Server;

/// <summary>Tells how many messages wait. The client fetches them when that number has grown.</summary>
sealed class PostBoxNumQ : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        // Who comes straight from the raid that earned a prize must not have to wait for the world's next beat.
        EventPrizes.PostDue(profile, profile.Now);
        reply.Answer(strs: null, [Inbox.Of(profile).Letters.Count]);
    }
}
