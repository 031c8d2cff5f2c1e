namespace Dravon.Server;

/// <summary>Uncovers a cell of the sea map that lies next to an open one and within the search plane's reach.</summary>
sealed class UncoverArch : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Ints is not [var column, var row])
            reply.Fail();
        else if (Uncover(new GridLocation(row, column), profile) is { } refusal)
            reply.Refuse(refusal);
    }

    static string? Uncover(GridLocation cell, PlayerProfile profile)
    {
        if (SeaFinds.IsOpen(cell, profile))
            return null;

        var map = profile.Data.SeaMap;
        var neededLevel = map.PlaneLevelFor(cell);
        if (neededLevel < 0 || profile.Context.LevelOf("buildingSearchPlane") < neededLevel
            || !Enumerable.Range(0, Hex.Directions).Any(direction =>
                SeaFinds.IsOpen(cell.GetNeighbour(direction), profile)))
            return Refusals.Locked;

        if (!profile.Pay(new CommodityAmount(Commodities.Gold, profile.Context.RevealPrice(map.GoldFor(cell)))))
            return Refusals.CannotPay;

        var card = profile.Card(MiscCards.Uncovered);
        (card.X, card.Y) = ([.. card.X ?? [], cell.Column], [.. card.Y ?? [], cell.Row]);
        SeaFinds.OnUncovered(cell, card, profile);
        return null;
    }
}
