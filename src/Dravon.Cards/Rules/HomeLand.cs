namespace Dravon.Cards;

/// <summary>The part of the home island that a player has opened, and whether buildings fit on it.</summary>
public sealed class HomeLand
{
    /// <summary>The segment that is open from the start.</summary>
    public const int FirstSegment = 3;

    /// <summary>So far around the centre the land is open, whatever segment it lies in.</summary>
    public const int OpenRadius = 2;

    public const int HighestGround = 4;

    /// <summary>What the attributes begin with that open a segment.</summary>
    public const string DeedPrefix = "attributeLandSeg";

    /// <summary>The segments in the order in which a player opens them.</summary>
    public static readonly IReadOnlyList<int> OpeningOrder = [FirstSegment, 4, 2, 5, 1, 0];

    readonly IslandCardDefinition island;
    readonly IReadOnlyList<int> segments;

    public HomeLand(IslandCardDefinition island, IReadOnlyList<int> segments) =>
        (this.island, this.segments) = (island, segments);

    /// <returns>Null for a player without an island.</returns>
    public static HomeLand? Of(RuleContext player)
    {
        if (player.Definition<IslandCardDefinition>(player.Cards(CardTypes.Island).FirstOrDefault()) is not { } island)
            return null;

        var open = Enumerable.Range(0, Hex.Directions).Where(segment => IsOpened(segment, player));
        return new HomeLand(island, [.. open]);
    }

    public static bool IsOpened(int segment, RuleContext player) =>
        segment == FirstSegment || player.FindCard(DeedOf(segment)) != null;

    /// <summary>The attribute that opens a segment.</summary>
    public static string DeedOf(int segment) => $"{DeedPrefix}{segment}_0";

    /// <summary>The cells that a building or an obstacle takes up in the live layout.</summary>
    public static List<GridLocation> CellsOf(MetaCard card, CardCatalog catalog) =>
        catalog.CardDefinition(card.FID) switch
        {
            _ when !card.ValidPosition || card.GetRemoved() => [],
            BuildingCardDefinition building => building.Footprint(card.Location, card.GridA),
            PlacementCardDefinition { FriendlyID: not PlacementCardDefinition.Cleared } => [card.Location],
            _ => [],
        };

    public bool IsLand(GridLocation cell) => island.Heights.ContainsKey(cell);

    public bool IsOpen(GridLocation cell) =>
        IsLand(cell) && island.Center.IsLocationInSegments(cell, segments, OpenRadius);

    /// <summary>Whether the card stands wholly on open land, and on no other of the cards.</summary>
    public bool Fits(MetaCard card, IEnumerable<MetaCard> others)
    {
        var cells = CellsOf(card, island.Catalog);
        return cells.Count > 0 && cells.TrueForAll(IsOpen)
            && !others.Any(other => other != card && CellsOf(other, island.Catalog).Exists(cells.Contains));
    }
}
