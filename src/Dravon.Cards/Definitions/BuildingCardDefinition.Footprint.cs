namespace Dravon.Cards;

public sealed partial class BuildingCardDefinition
{
    /// <summary>The cells that the building covers when it stands there, the anchor first.</summary>
    public List<GridLocation> Footprint(GridLocation anchor, int rotation)
    {
        List<GridLocation> cells = [anchor];
        foreach (var step in Layout ?? [])
        {
            if (step != -1)
                cells.Add(cells[^1].GetNeighbour(step + rotation));
        }

        return cells;
    }

    public bool Covers(MetaCard card, GridLocation location) => HasCellBetween(card, location, 0, 0);

    /// <summary>Whether a cell lies in the band that the building attacks from its anchor.</summary>
    public bool Reaches(GridLocation anchor, GridLocation target) =>
        Range > 0 && anchor.DistanceTo(target) is var distance && distance >= InnerRange && distance <= Range;

    /// <summary>Whether the card, a building of this kind, lies where raiders on this way stop at it.</summary>
    public bool LiesAlong(IEnumerable<GridLocation> way, MetaCard card)
    {
        var furthest = FurthestFromRoute();
        return way.Any(step => HasCellBetween(card, step, 0, furthest));
    }

    /// <summary>Whether the card, a building of this kind, has a cell at such a distance from the origin.</summary>
    public bool HasCellBetween(MetaCard card, GridLocation origin, int nearest, int furthest)
    {
        var cell = card.Location;
        foreach (var step in Layout is { Length: > 0 } ? Layout : (ReadOnlySpan<int>)[-1])
        {
            if (step != -1)
                cell = cell.GetNeighbour(step + card.GridA);

            var distance = origin.DistanceTo(cell);
            if (distance >= nearest && distance <= furthest)
                return true;
        }

        return false;
    }
}
