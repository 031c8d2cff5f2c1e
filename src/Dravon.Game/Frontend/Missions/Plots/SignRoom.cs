namespace Dravon;

/// <summary>The order in which the signs of the sea map look for room. In each rank the nearest come first.</summary>
public enum SignRank { Carrier, Words, Prize, Price, Won }

/// <summary>What is left of something that shrinks away while it is covered, and grows again when it has room.</summary>
public struct SignFade
{
    const float Seconds = 0.15f;

    float gone;

    public readonly float Share => 1 - gone;

    public void Follow(SignRoom room, bool covered) => gone = room.Move(gone, covered ? 1 : 0, 1 / Seconds);
}

/// <summary>
/// Where the sea map has no room for more signs. Areas are in authored units, from the upper left corner of the window.
/// </summary>
public sealed class SignRoom
{
    /// <summary>Seen from farther away, names would be wider than two islands.</summary>
    const float FarthestWithNames = 27;

    /// <summary>Between the counters and the signs.</summary>
    const float Air = 8;

    /// <summary>From so far above and below the chat's button on, signs begin to step aside.</summary>
    const float ChatMargin = 60;

    readonly List<(UIPlotBase? Owner, Rect Area)> taken = [];
    Rect picture, counters, chat;
    SignFade names;

    /// <summary>Some sign is new or on its way, so all are to be placed again.</summary>
    public bool IsMoving { get; set; } = true;

    /// <summary>Whether islands have names, and not only their strengths.</summary>
    public bool HasNames { get; private set; }

    /// <summary>How much of its width an island's sign keeps for the name.</summary>
    public float NameShare => names.Share;

    /// <summary>So many may still say what they are for. On a dozen, the words would be louder than the islands.</summary>
    public int PricesInWords { get; set; }

    public static Rect AreaOf(UIElement element) => Authored(ScreenRoom.AreaOf(element));

    /// <param name="signs">The element that all signs stand on.</param>
    /// <param name="distance">From the player's eye to the sea.</param>
    public void Clear(UIElement signs, float distance)
    {
        (IsMoving, HasNames, PricesInWords) = (false, distance < FarthestWithNames, 2);
        names.Follow(this, covered: !HasNames);
        picture = AreaOf(signs);
        var rows = ResourceManager.Instance.CounterRows.Alive is { } element ? AreaOf(element) : default;
        counters = Rect.FromEdges(0, 0, rows.XMax + Air, rows.YMax + Air);

        taken.Clear();
        taken.Add((null, counters));

        // An open chat takes its button along, but the signs stay.
        if (!ModalLeftStripDialog.IsChatWindowActive()
            && ModalLeftStripDialog.ChatButton.Alive is { Host.ActiveInHierarchy: true } button)
            chat = AreaOf(button);
    }

    /// <summary>How far a sign at the left edge moves right, so that the chat's button does not lie on it.</summary>
    public float AsideFor(Rect sign)
    {
        var gap = MathF.Max(sign.Y - chat.YMax, chat.Y - sign.YMax);
        return MathF.Max(chat.XMax - sign.X, 0) * Math.Clamp(1 - gap / ChatMargin, 0, 1);
    }

    /// <summary>From now on signs make way for all buttons.</summary>
    public void TakeButtons(UIElement signs)
    {
        foreach (var button in ScreenRoom.ButtonsOver(signs.Root))
            taken.Add((null, Authored(button)));
    }

    public void Take(UIPlotBase plot, Rect area) => taken.Add((plot, area));

    /// <returns>Whether it was free.</returns>
    public bool TryTake(UIPlotBase plot, Rect area)
    {
        var isFree = IsFree(plot, area);
        if (isFree)
            Take(plot, area);
        return isFree;
    }

    /// <summary>Whether nothing lies there but what belongs to the plot itself.</summary>
    public bool IsFree(UIPlotBase plot, Rect area)
    {
        foreach (var (owner, other) in taken)
        {
            if (owner != plot && area.IsUnder(other))
                return false;
        }

        return true;
    }

    public bool IsUnderCounters(Rect area) => area.IsUnder(counters);

    /// <summary>Whether all of it is.</summary>
    public bool IsInPicture(Rect area) => picture.Contains(area.Min) && picture.Contains(area.Max);

    /// <summary>Brings a size or place of a sign nearer to what it is to be.</summary>
    public float Move(float from, float to, float speed)
    {
        IsMoving |= from != to;
        return Maths.MoveTowards(from, to, speed * Clock.UnscaledDelta);
    }

    static Rect Authored(Rect area) => new(area.Min / UIManager.DefinitionScalar, area.Size / UIManager.DefinitionScalar);
}
