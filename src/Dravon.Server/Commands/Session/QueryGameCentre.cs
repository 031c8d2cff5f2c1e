namespace Dravon.Server;

/// <summary>Tells how the profile stands to the platform account, and links the two if both are free.</summary>
sealed class QueryGameCentre : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var account = request.Strs is [var id, var provider] ? Account.Of(id, provider) : null;
        var link = Account.LinkOf(account, profile, profile.Store);
        if (link == Account.Link.Free)
            profile.Account = account;

        reply.Answer(strs: null, [(int)link]);
    }
}
