using System.Diagnostics.CodeAnalysis;

namespace Dravon.Cards;

/// <summary>The route from each pier in each layout of an island, and the stream of integers that keeps them.</summary>
/// <remarks>
/// The stream is made of pairs: (-1, version), (layouts, -1), then for each layout (piers, -1) and for each of its
/// piers (pier, cells) and every cell as (row, column). Version 3 lacks the pier counts, 1 and 2 hold one layout.
/// </remarks>
public sealed class PierPaths(RuleContext player)
{
    /// <summary>The routes of one layout.</summary>
    public sealed class PierPath
    {
        /// <summary>By pier, in the order in which the piers were first given a route; null before that.</summary>
        public Dictionary<int, List<GridLocation>>? Paths { get; private set; }

        public List<GridLocation>? GetPath(int id) => Paths?.GetValueOrDefault(id);

        public void SetPath(int id, List<GridLocation> route) => (Paths ??= [])[id] = route;

        public void CopyFrom(PierPath? other)
        {
            if (other != null)
                Paths = other.Paths?.ToDictionary(pier => pier.Key, pier => pier.Value.ToList());
        }
    }

    public const string CardID = "miscIslandPath";

    const int Marker = -1;
    const int NewestVersion = 4;
    const int LargestCount = 9999;

    /// <summary>Version 3 copies all routes into every layout: a short stream could ask for gigabytes.</summary>
    const int MostCopiedInts = 1_000_000;

    List<PierPath>? layoutPaths;

    /// <summary>The version of the stream that was read.</summary>
    public int EncodedVersion { get; private set; } = 1;

    /// <summary>The version that was current when it was read.</summary>
    public int DecodedVersion { get; private set; } = 1;

    public static void WriteIntPair(List<int>? list, int first, int second) => list?.AddRange(first, second);

    public static bool ReadIntPair(int[] ints, int maxInts, ref int index, out int first, out int second)
    {
        if (index + 2 > maxInts)
        {
            (first, second) = (0, 0);
            return false;
        }

        (first, second) = (ints[index], ints[index + 1]);
        index += 2;
        return true;
    }

    public static void EncodePathForLayout(List<int> list, PierPath? layout)
    {
        foreach (var (pier, route) in layout?.Paths ?? [])
        {
            WriteIntPair(list, pier, route.Count);
            foreach (var cell in route)
                WriteIntPair(list, cell.Row, cell.Column);
        }
    }

    /// <param name="numPaths">Negative to read to the end of the stream.</param>
    public static bool DecodePathForLayout(int[] ints, int maxInts, ref int index, int numPaths, out PierPath layout)
    {
        layout = new PierPath();
        for (var read = 0; numPaths < 0 ? index < maxInts : read < numPaths; read++)
        {
            if (!ReadIntPair(ints, maxInts, ref index, out var pier, out var cells) || !IsCount(pier)
                || !IsCount(cells))
                return false;

            List<GridLocation> route = [];
            while (route.Count < cells)
            {
                if (!ReadIntPair(ints, maxInts, ref index, out var row, out var column))
                    return false;

                route.Add(new GridLocation(row, column));
            }

            layout.SetPath(pier, route);
        }

        return true;
    }

    /// <summary>The version to write. One that nobody could read again counts as the newest.</summary>
    public int GetLatestVersion() =>
        player.Tunables.RouteGenerationVersion is >= 1 and <= NewestVersion and var version ? version : NewestVersion;

    public void Initialise()
    {
        EncodedVersion = DecodedVersion = GetLatestVersion();
        InitialiseLayouts();
    }

    [MemberNotNull(nameof(layoutPaths))]
    public void InitialiseLayouts() => layoutPaths = [new PierPath()];

    /// <summary>New layouts begin as copies of the last one there is.</summary>
    public void ResizeLayouts(int newSize)
    {
        var last = layoutPaths?.LastOrDefault();
        layoutPaths = [.. (layoutPaths ?? []).Take(newSize)];
        while (layoutPaths.Count < newSize)
        {
            layoutPaths.Add(new PierPath());
            layoutPaths[^1].CopyFrom(last);
        }
    }

    /// <summary>Makes the layout if it is not there yet; null only for a negative index.</summary>
    public PierPath? GetLayout(int layoutIndex)
    {
        if (layoutIndex < 0)
            return null;

        if (layoutPaths == null)
            InitialiseLayouts();
        if (layoutIndex >= layoutPaths.Count)
            ResizeLayouts(layoutIndex + 1);
        return layoutPaths[layoutIndex];
    }

    public List<GridLocation>? GetGridLocations(int layoutIndex, int pierIndex) =>
        GetLayout(layoutIndex)?.GetPath(pierIndex);

    /// <summary>Keeps the list itself, not a copy.</summary>
    public bool SetGridLocations(int layoutIndex, int pierIndex, List<GridLocation> route)
    {
        var layout = GetLayout(layoutIndex);
        layout?.SetPath(pierIndex, route);
        return layout != null;
    }

    /// <summary>A card keeps the first of each pair in X and the second in Y.</summary>
    public bool GetCardIntArray(MetaCard? card, [NotNullWhen(true)] out int[]? ints)
    {
        ints = card is { X: { } x, Y: { } y } && x.Length == y.Length && IsMisc(card)
            ? [.. x.SelectMany((first, i) => (int[])[first, y[i]])]
            : null;
        return ints != null;
    }

    public bool SetCardIntArray(int[] ints, MetaCard card)
    {
        if (!IsMisc(card))
            return false;

        var pairs = Enumerable.Range(0, ints.Length / 2);
        card.X = [.. pairs.Select(pair => ints[2 * pair])];
        card.Y = [.. pairs.Select(pair => ints[2 * pair + 1])];
        return true;
    }

    public bool DecodeFromCard(MetaCard? card) => GetCardIntArray(card, out var ints) && DecodeFromIntArray(ints);

    public bool EncodeToCard(MetaCard card) => SetCardIntArray(EncodeToIntArray(), card);

    public int[] EncodeToIntArray()
    {
        var version = GetLatestVersion();
        var layouts = layoutPaths ?? [];
        List<int> stream = [Marker, version];
        if (version >= 3)
            WriteIntPair(stream, layouts.Count, Marker);

        foreach (var layout in version >= 3 ? layouts : layouts.Take(1))
        {
            if (version == 4)
                WriteIntPair(stream, layout.Paths?.Count ?? 0, Marker);
            EncodePathForLayout(stream, layout);
        }

        return [.. stream];
    }

    /// <summary>A stream that cannot be read changes nothing.</summary>
    public bool DecodeFromIntArray(int[]? ints)
    {
        if (ints is null or [] or [Marker] or [Marker, _])
            return false;

        var (version, index) = ints[0] == Marker ? (ints[1], 2) : (1, 0);
        if (ReadLayouts(ints, index, version) is not { } layouts)
            return false;

        (layoutPaths, EncodedVersion, DecodedVersion) = (layouts, version, GetLatestVersion());
        return true;
    }

    public void DebugLogPaths()
    {
        foreach (var (index, layout) in (layoutPaths ?? []).Index())
        {
            foreach (var (pier, route) in layout.Paths ?? [])
                Log.Info($"Layout {index}, pier {pier}: {string.Join(' ', route)}");
        }
    }

    static List<PierPath>? ReadLayouts(int[] ints, int index, int version)
    {
        var count = 1;
        if (version is < 1 or > NewestVersion || (version >= 3 && !ReadCount(ints, ref index, out count)))
            return null;
        if (version == 3 && (long)count * ints.Length > MostCopiedInts)
            return null;

        List<PierPath> layouts = [];
        while (layouts.Count < count)
        {
            var piers = -1;
            if ((version == 4 && !ReadCount(ints, ref index, out piers))
                || !DecodePathForLayout(ints, ints.Length, ref index, piers, out var layout))
                return null;

            // Version 3 does not say where a layout ends: the first gets all routes, the others copies of them.
            if (version == 3 && layouts.Count > 0)
                layout.CopyFrom(layouts[0]);
            layouts.Add(layout);
        }

        return layouts;
    }

    static bool ReadCount(int[] ints, ref int index, out int count) =>
        ReadIntPair(ints, ints.Length, ref index, out count, out var marker) && IsCount(count) && marker == Marker;

    static bool IsCount(int number) => number is >= 0 and <= LargestCount;

    bool IsMisc(MetaCard card) => card.TypeIn(player.Definitions) == CardTypes.Misc;
}
