using static Dravon.ScreenRoom;

namespace Dravon;

/// <summary>Where the sea map has no room for signs: under the counters; and for lesser ones under buttons and signs.</summary>
public sealed class SignRoom
{
    /// <summary>So many prices say what they are for. On a dozen, the words would be louder than the islands.</summary>
    const int PricesInWords = 2;

    /// <summary>Two that are equally near don't take the words from each other while the map moves.</summary>
    const float WordsLead = 4;

    /// <summary>
    /// Of two that lie side by side the right one is the nearer, by so much of their distance. Chance would choose another at
    /// each visit.
    /// </summary>
    const float RightLead = 0.05f;

    /// <summary>From so far above and below the chat's button on, signs begin to step aside.</summary>
    const float ChatMargin = 60;

    /// <summary>Seen from farther away, names would be wider than two islands.</summary>
    const float FarthestWithNames = 27;

    readonly List<Rect> taken = [];

    // A sign has to know the names that are placed after it: it asks for the last step's.
    List<(UIPlotBase Plot, Rect Area)> names = [], lastNames = [];
    Vector2 middle;
    Rect counters, chat;

    /// <summary>The prices nearest to the player, the nearest first. Those of the last step have words.</summary>
    (UIPlotCovered? Price, float Place)[] nearest = new (UIPlotCovered?, float)[PricesInWords],
        inWords = new (UIPlotCovered?, float)[PricesInWords];

    /// <summary>Whether islands have names, and not only their strengths.</summary>
    public bool HasNames { get; private set; } = true;

    /// <param name="signs">The element that all signs stand on.</param>
    /// <param name="distance">From the player's eye to the sea.</param>
    public void Clear(UIElement signs, float distance)
    {
        HasNames = distance < FarthestWithNames;
        taken.Clear();
        (names, lastNames) = (lastNames, names);
        names.Clear();
        (nearest, inWords) = (inWords, nearest);
        Array.Clear(nearest);
        taken.AddRange(ButtonsOver(signs.Root));
        middle = AreaOf(signs).Center;
        counters = ResourceManager.Instance.CounterRows.Alive is { } rows ? AreaOf(rows) : default;
        // An open chat takes its button along, but nothing else moves. Before the button is there, it has no place.
        if (!ModalLeftStripDialog.IsChatWindowActive()
            && ModalLeftStripDialog.ChatButton.Alive is { } button && button.Host.ActiveInHierarchy)
            chat = AreaOf(button);
    }

    /// <summary>How far a sign at the left edge moves right, so that the chat's button does not lie on it.</summary>
    /// <param name="box">From the middle of the screen.</param>
    public float AsideFor(Rect box)
    {
        var seen = OnScreen(box);
        var gap = MathF.Max(seen.Y - chat.YMax, chat.Y - seen.YMax);
        return MathF.Max(chat.XMax - seen.X, 0) * Math.Clamp(1 - gap / ChatMargin, 0, 1);
    }

    public void Take(UIElement part)
    {
        if (part.GetIsVisibleInHierarchy())
            taken.Add(AreaOf(part));
    }

    /// <summary>Signs of the last rank make way for all others. If others made way for them too, they would take turns.</summary>
    public void TakeName(UIPlotBase plot, UIElement name)
    {
        Take(name);
        if (plot.SignRank < UIPlotBase.LastSignRank && name.GetIsVisibleInHierarchy())
            names.Add((plot, AreaOf(name)));
    }

    /// <summary>
    /// Whether another island's name hides the middle of it, or stands right below it and would seem to be its own.
    /// Names lie on top of all prizes.
    /// </summary>
    public bool IsUnderName(UIPlotBase plot, UIElement prize, float scale)
    {
        var (inner, full) = (FullArea(prize, scale / 2), FullArea(prize, scale));
        var middle = Rect.FromEdges(inner.X, inner.Y, inner.XMax, full.YMax + inner.Height / 2);
        foreach (var (other, name) in lastNames)
        {
            if (other != plot && name.Overlaps(middle))
                return true;
        }

        return false;
    }

    /// <summary>Whether an island that lies nearer to the player has its name over this one's words.</summary>
    /// <param name="before">How far a number reaches out on the left of the words, at full size.</param>
    /// <inheritdoc cref="FullArea"/>
    public bool IsUnderNearerName(UIPlotBase plot, UIElement words, float scale, float before = 0)
    {
        var full = FullArea(words, scale);
        var area = Rect.FromEdges(full.X - before * scale, full.Y, full.XMax, full.YMax);
        foreach (var (other, nearer) in lastNames)
        {
            if (IsNearer(other, plot) && area.IsUnder(nearer))
                return true;
        }

        return false;
    }

    public bool IsFreeFor(UIElement part) => !AreaOf(part).IsUnder(taken);

    /// <param name="box">From the middle of the screen.</param>
    public bool IsFreeFor(Rect box) => !OnScreen(box).IsUnder(taken);

    /// <inheritdoc cref="IsFreeFor(Rect)"/>
    public bool IsUnderCounters(Rect box) => LiesUnderCounters(OnScreen(box));

    /// <summary>
    /// Whether a price is one of the few nearest to the player: of those with room for words in the picture, the lowest.
    /// </summary>
    /// <param name="box">Where it stands, from the middle of the screen.</param>
    public bool IsNearest(UIPlotCovered price, Rect box)
    {
        var (seen, picture) = (OnScreen(box), new Rect(Vector2.Zero, 2 * middle));
        if (!picture.Contains(seen.Min) || !picture.Contains(seen.Max))
            return false;

        var place = seen.Center;
        var hasWords = false;
        foreach (var (other, _) in inWords)
            hasWords |= other == price;

        var left = (Price: (UIPlotCovered?)price, Place: place.Y + RightLead * place.X + (hasWords ? WordsLead : 0));
        foreach (ref var other in nearest.AsSpan())
        {
            if (left.Place > other.Place)
                (left, other) = (other, left);
        }

        return hasWords;
    }

    /// <inheritdoc cref="FullArea"/>
    public bool IsUnderCounters(UIElement part, float scale) => LiesUnderCounters(FullArea(part, scale));

    /// <param name="scale">The part counts as large as this makes it, however far it has shrunk.</param>
    static Rect FullArea(UIElement part, float scale)
    {
        var size = part.RenderSize.ToVector() * scale;
        return new(AreaOf(part).Center - size / 2, size);
    }

    /// <summary>By where they lie and not by the picture, in which two are equally near, and all move.</summary>
    static bool IsNearer(UIPlotBase plot, UIPlotBase other)
    {
        var (here, there) = (plot.Transform.Position, other.Transform.Position);
        return here.Z > there.Z || (here.Z == there.Z && here.X > there.X);
    }

    bool LiesUnderCounters(Rect seen) => seen.X < counters.XMax && seen.Y < counters.YMax;

    Rect OnScreen(Rect box) => box with { X = middle.X + box.X, Y = middle.Y + box.Y };
}
