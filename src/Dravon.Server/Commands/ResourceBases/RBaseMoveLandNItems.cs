namespace Dravon.Server;

/// <summary>
/// Moves buildings and changes the height of cells in the entered resource base, all together or not at all.
/// </summary>
sealed class RBaseMoveLandNItems : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Record<MetaMultiMove?[]>(0) is not { } moves)
        {
            reply.Fail();
            return;
        }

        if (profile.State<ResourceBases>().EnteredIsland(profile) is not [var island, ..] cards
            || profile.Context.Definition<IslandCardDefinition>(island) is not { } map)
        {
            reply.Refuse("no base entered");
            return;
        }

        List<MetaCard> moved = [];
        foreach (var move in moves)
        {
            if (move is not { XYAs: { Length: 3 } place }
                || cards.Find(card => card.IID == move.InternalID) is not { } building
                || profile.Context.Building(building) == null)
                continue;

            Layouts.Place(building, Layouts.Live, [.. place, 0]);
            moved.Add(building);
        }

        var land = new HomeLand(map, [.. Enumerable.Range(0, Hex.Directions)]);
        Layouts.Reshape(island, Layouts.Live, request.Ints, land, cards.Except(moved), profile.Context);
        if (!moved.TrueForAll(building => land.Fits(building, cards)))
            reply.Refuse(Refusals.NoRoom);
    }
}
