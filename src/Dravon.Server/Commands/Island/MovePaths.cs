namespace Dravon.Server;

/// <summary>Keeps the routes from the piers of the home island, for all layouts.</summary>
sealed class MovePaths : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var card = profile.FindByFID(PierPaths.CardID);
        var paths = new PierPaths(profile.Context);

        // The boot sends this too, and must not be refused. Routes that cannot be read leave the old ones in place.
        if (paths.DecodeFromIntArray(request.Ints))
            paths.SetCardIntArray(request.Ints, card ?? profile.Add(PierPaths.CardID));
        else if (card != null)
            reply.Resend(card.IID);
    }
}
