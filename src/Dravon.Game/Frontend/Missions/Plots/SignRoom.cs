using static Dravon.ScreenRoom;

namespace Dravon;

/// <summary>Where the sea map has no room for signs: under the counters; and for lesser ones under buttons and signs.</summary>
public sealed class SignRoom
{
    /// <summary>So many prices say what they are for. On a dozen, the words would be louder than the islands.</summary>
    const int PricesInWords = 2;

    readonly List<Rect> taken = [];

    // Names lie on top of all prizes, so a prize has to know those that are placed after it: it asks for the last step's.
    List<Rect> names = [], lastNames = [];
    Vector2 middle;
    Rect counters;

    /// <summary>Where the nearest prices stand in the picture, the nearest first, and the farthest of the last step's.</summary>
    readonly float[] nearest = new float[PricesInWords];
    float farthest;

    /// <param name="signs">The element that all signs stand on.</param>
    public void Clear(UIElement signs)
    {
        taken.Clear();
        (names, lastNames) = (lastNames, names);
        names.Clear();
        farthest = nearest[^1];
        Array.Clear(nearest);
        taken.AddRange(ButtonsOver(signs.Root));
        middle = AreaOf(signs).Center;
        counters = ResourceManager.Instance.CounterRows.Alive is { } rows ? AreaOf(rows) : default;
    }

    public void Take(UIElement part)
    {
        if (part.GetIsVisibleInHierarchy())
            taken.Add(AreaOf(part));
    }

    public void TakeName(UIElement name)
    {
        Take(name);
        if (name.GetIsVisibleInHierarchy())
            names.Add(AreaOf(name));
    }

    /// <summary>Whether a name hides the middle of it.</summary>
    public bool IsUnderName(UIElement prize)
    {
        var middle = AreaOf(prize).Center;
        foreach (var name in lastNames)
        {
            if (name.Contains(middle))
                return true;
        }

        return false;
    }

    public bool IsFreeFor(UIElement part) => !AreaOf(part).IsUnder(taken);

    /// <param name="box">From the middle of the screen.</param>
    public bool IsFreeFor(Rect box) => !OnScreen(box).IsUnder(taken);

    /// <inheritdoc cref="IsFreeFor(Rect)"/>
    public bool IsUnderCounters(Rect box) => LiesUnderCounters(OnScreen(box));

    /// <summary>Whether a price is one of the few nearest to the player, which are the lowest in the picture.</summary>
    public bool IsNearest(Rect price)
    {
        var place = OnScreen(price).Center;
        if (!new Rect(Vector2.Zero, 2 * middle).Contains(place))
            return false;

        var left = place.Y;
        foreach (ref var other in nearest.AsSpan())
        {
            if (left > other)
                (left, other) = (other, left);
        }

        return place.Y >= farthest;
    }

    /// <param name="part">It counts as large as the scale makes it, however far it has shrunk.</param>
    public bool IsUnderCounters(UIElement part, float scale)
    {
        var size = part.RenderSize.ToVector() * scale;
        return LiesUnderCounters(new(AreaOf(part).Center - size / 2, size));
    }

    bool LiesUnderCounters(Rect seen) => seen.X < counters.XMax && seen.Y < counters.YMax;

    Rect OnScreen(Rect box) => box with { X = middle.X + box.X, Y = middle.Y + box.Y };
}
