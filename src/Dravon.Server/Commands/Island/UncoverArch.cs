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
        var map = profile.Data.SeaMap;
        var card = profile.FindByFID(SeaFinds.Uncovered);
        var (columns, rows) = (card?.X ?? [], card?.Y ?? []);
        if (IsOpen(cell))
            return null;

        var neededLevel = map.PlaneLevelFor(cell);
        if (neededLevel < 0 || profile.Context.LevelOf("buildingSearchPlane") < neededLevel
            || !Enumerable.Range(0, Hex.Directions).Any(direction => IsOpen(cell.GetNeighbour(direction))))
            return Refusals.Locked;

        var gold = (int)MathF.Floor(profile.Context.ModifyStat(map.GoldFor(cell), Stats.ScoutCost));
        if (!profile.Pay(new CommodityAmount(Commodities.Gold, gold)))
            return Refusals.CannotPay;

        card ??= profile.Add(SeaFinds.Uncovered);
        (card.X, card.Y) = ([.. columns, cell.Column], [.. rows, cell.Row]);
        SeaFinds.OnUncovered(cell, card, profile);
        return null;

        bool IsOpen(GridLocation place) =>
            map.PlaneLevelFor(place) == 0 || columns.Zip(rows).Contains((place.Column, place.Row));
    }
}
