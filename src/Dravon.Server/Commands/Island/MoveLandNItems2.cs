namespace Dravon.Server;

/// <summary>Moves buildings and changes the height of cells in one layout, all together or not at all.</summary>
sealed class MoveLandNItems2 : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Ints is not [var layout] || !Layouts.Exists(layout)
            || request.Record<MetaMultiMove2?[]>(0) is not { } moves || request.Record<int[]>(1) is not { } triples
            || profile.Context.Cards(CardTypes.Island) is not [var island, ..]
            || HomeLand.Of(profile.Context) is not { } home)
        {
            reply.Fail();
            return;
        }

        List<MetaCard> moved = [];
        foreach (var move in moves)
        {
            // The client may name cards that only it knows, such as a building that is still being placed.
            if (move is not { XYAFs: { Length: 4 } place } || profile.Find(move.InternalID) is not { } card
                || profile.Context.Building(card) == null)
                continue;

            Layouts.Place(card, layout, place);
            moved.Add(card);
        }

        Layouts.Reshape(island, layout, triples, home, profile.Cards.Except(moved), profile.Context);

        // A saved layout may be unfinished; it is tested when it goes live.
        if (layout != Layouts.Live || moved.TrueForAll(card => home.Fits(card, profile.Cards)))
            return;

        reply.Refuse(Refusals.NoRoom);
        reply.Resend([island.IID, .. moved.Select(card => card.IID)]);
    }
}
