namespace Dravon.Server;

/// <summary>Keeps the routes from the piers of the entered resource base.</summary>
sealed class RBaseMovePaths : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var paths = new PierPaths(profile.Context);
        if (profile.State<ResourceBases>().EnteredIsland(profile) is not { } cards
            || !paths.DecodeFromIntArray(request.Ints))
        {
            reply.Refuse("no base entered, or no routes");
            return;
        }

        cards.RemoveAll(card => card.FID == PierPaths.CardID);
        cards.Add(new MetaCard { FID = PierPaths.CardID, IID = profile.NewID() });
        paths.SetCardIntArray(request.Ints, cards[^1]);
    }
}
