namespace Dravon.Server;

/// <summary>Where cards keep the live layout of an island and the three saved ones.</summary>
/// <remarks>
/// A building has a slot for each in its four arrays. The island card has the live heights in X, Y and A, and those
/// of each saved layout as a JSON list of column, row and height in its collection.
/// </remarks>
static class Layouts
{
    public const int Live = 0;
    public const int Count = 4;

    /// <summary>
    /// Gives cells new heights. Land that is not open, the ground under the headquarters and heights that land cannot
    /// have are passed over.
    /// </summary>
    /// <param name="unmoved">The cards that stay where they are: headquarters that move have their new ground levelled.</param>
    public static void Reshape(
        MetaCard island, int layout, int[] triples, HomeLand land, IEnumerable<MetaCard> unmoved, RuleContext player)
    {
        if (triples.Length == 0)
            return;

        var heights = LandOf(island, layout);
        var bedrock = unmoved.SelectMany(card =>
            player.Building(card) is { IsHeadquarters: true } hq && PlaceOf(card, layout) is [var x, var y, var angle, _]
                ? hq.Footprint(new GridLocation(y, x), angle)
                : []).ToHashSet();
        foreach (var (cell, height) in Heights(triples))
        {
            if (land.IsOpen(cell) && !bedrock.Contains(cell) && height is >= 0 and <= HomeLand.HighestGround)
                heights[cell] = height;
        }

        SetLand(island, layout, heights);
    }

    public static bool Exists(int layout) => layout is >= Live and < Count;

    /// <returns>Column, row, angle and flags; all 0 where it has never been placed.</returns>
    public static int[] PlaceOf(MetaCard card, int layout) =>
        [.. new[] { card.X, card.Y, card.A, card.G }.Select(slots => slots?.ElementAtOrDefault(layout) ?? 0)];

    /// <param name="place">Column, row, angle and flags.</param>
    public static void Place(MetaCard card, int layout, int[] place)
    {
        card.X = With(card.X, layout, place[0]);
        card.Y = With(card.Y, layout, place[1]);
        card.A = With(card.A, layout, (place[2] % Hex.Directions + Hex.Directions) % Hex.Directions);
        card.G = With(card.G, layout, place[3]);
    }

    /// <summary>The cells whose height the player has changed.</summary>
    public static Dictionary<GridLocation, int> LandOf(MetaCard island, int layout)
    {
        if (layout != Live)
            return Heights(Json.Read<int[]>(island.Collection?.ElementAtOrDefault(layout) ?? "[]"));

        var cells = (island.X ?? []).Zip(island.Y ?? [], island.A ?? []);
        return cells.ToDictionary(cell => new GridLocation(cell.Second, cell.First), cell => cell.Third);
    }

    public static void SetLand(MetaCard island, int layout, Dictionary<GridLocation, int> land)
    {
        if (layout == Live)
        {
            island.X = [.. land.Keys.Select(cell => cell.Column)];
            island.Y = [.. land.Keys.Select(cell => cell.Row)];
            island.A = [.. land.Values];
            return;
        }

        // The client takes exactly one empty entry as the sign that the saved layouts exist.
        island.Collection ??= ["", "[]", "[]", "[]"];
        island.Collection[layout] =
            Json.Write(land.SelectMany(cell => (int[])[cell.Key.Column, cell.Key.Row, cell.Value]).ToArray());
    }

    /// <param name="triples">Column, row and height of each cell.</param>
    public static Dictionary<GridLocation, int> Heights(int[] triples)
    {
        Dictionary<GridLocation, int> heights = [];
        for (var i = 0; i + 2 < triples.Length; i += 3)
            heights[new GridLocation(triples[i + 1], triples[i])] = triples[i + 2];
        return heights;
    }

    static int[] With(int[]? slots, int layout, int value)
    {
        var changed = new int[Math.Max(Count, slots?.Length ?? 0)];
        slots?.CopyTo(changed, 0);
        changed[layout] = value;
        return changed;
    }
}
