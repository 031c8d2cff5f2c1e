namespace Dravon;

/// <summary>
/// Where buttons and words lie, by one look for all that make way for them: the signs over islands, and the tutorial's hand.
/// What a finger could reach is told by <see cref="UILocator"/>.
/// </summary>
public static class ScreenRoom
{
    const float UsualAge = 0.5f;

    /// <summary>So much of a sign may be hidden on each side: its edge, and no letter.</summary>
    const float Margin = 0.06f;

    static readonly List<(UIElement Element, Rect Area)> Seen = [];
    static readonly List<Rect> Buttons = [];

    static double lookedAt, buttonsFrom;
    static bool sawWords;
    static MenuModes screen;

    static ScreenRoom() => GameLoop.OnReset(() => lookedAt = double.NegativeInfinity);

    /// <summary>The buttons and counters over an island's signs, which do not give way to dialogs: those come and go.</summary>
    /// <param name="signs">The root of the signs, which have buttons themselves.</param>
    public static List<Rect> ButtonsOver(UIRoot? signs)
    {
        Look(UsualAge);
        if (buttonsFrom == lookedAt)
            return Buttons;

        buttonsFrom = lookedAt;
        Buttons.Clear();
        foreach (var (element, area) in Seen)
        {
            if (element is UIControl && element.Root.Alive is { Modal: false }
                && !(signs != null && element.Transform.IsBelow(signs.Transform)))
                Buttons.Add(area);
        }

        // They are drawn over the labels, although they share their root.
        foreach (var border in UIContextPanel.Borders)
        {
            if (border.GetIsVisibleInHierarchy())
                Buttons.Add(AreaOf(border));
        }

        return Buttons;
    }

    /// <summary>The words, prices, finds on the map and buttons around something, but for the button that it lies on.</summary>
    /// <param name="age">How old the look may be.</param>
    public static void ListAround(UIElement target, Vector2 reach, float age, List<(Rect Area, bool IsButton)> into)
    {
        Look(age);
        LookForWords();
        into.Clear();
        var place = AreaOf(target);
        var area = new Rect(place.Min - reach, place.Size + 2 * reach);
        var front = target.Root!;
        foreach (var (element, box) in Seen)
        {
            var isButton = element is UIButton;
            if (element == null || (element is UIControl && (!isButton || box.Contains(place.Center)))
                || !box.Overlaps(area) || (front.Modal && element.Root != front))
                continue;

            var seen = element is UITextBlock or UISystemText ? InkOf(element) : box;
            var hasFaded = element.Host.Above<UIFader>().Alive?.IsFadingOut() == true; // as signs do that are cut
            if (seen.Overlaps(area) && !hasFaded && !UILocator.IsBehindAnotherRoot(element))
                into.Add((seen, isButton));
        }

        using var finds = new Scratch<UIPlotFind>();
        SceneObject.All(finds.List, inactive: false);
        foreach (var find in finds.List)
            into.Add((front.Modal ? default : find.Area, false));
    }

    public static Rect AreaOf(UIElement element) => UIUtility.CalculateRenderRect2(element, uiSpace: false);

    /// <summary>Whether others cover more than the edge of a sign.</summary>
    public static bool IsUnder(this Rect sign, List<Rect> others)
    {
        foreach (var other in others)
        {
            if (sign.IsUnder(other))
                return true;
        }

        return false;
    }

    /// <inheritdoc cref="IsUnder(Rect, List{Rect})"/>
    public static bool IsUnder(this Rect sign, Rect other) => other.Overlaps(CoreOf(sign));

    /// <summary>Whether a side or the top of the window cuts off more than the edge of a sign.</summary>
    public static bool IsCutByEdge(this Rect sign) =>
        CoreOf(sign) is var core
        && (core.X < 0 || core.Y < 0 || core.XMax > UIManager.AspectCorrecUIReferenceSize.Width);

    static Rect CoreOf(Rect sign) => new(sign.Min + sign.Size * Margin, sign.Size * (1 - 2 * Margin));

    static void Look(float age)
    {
        if (Clock.UnscaledNow < lookedAt + age && MenuController.GetMode() == screen)
            return;

        (lookedAt, sawWords, screen) = (Clock.UnscaledNow, false, MenuController.GetMode());
        Seen.Clear();
        Note<UIControl>();
    }

    /// <summary>There are many, and only the hand makes way for them.</summary>
    static void LookForWords()
    {
        if (sawWords)
            return;

        sawWords = true;
        Note<UITextBlock>();
        Note<UISystemText>();
        Note<UICommodityAmount>(); // its coin says as much as words
    }

    /// <remarks>Asking for these alone spares a look at the thousands of elements that only hold or adorn them.</remarks>
    static void Note<T>() where T : Component
    {
        using var found = new Scratch<T>();
        SceneObject.All(found.List, inactive: false);
        foreach (var component in found.List)
        {
            if (component.Get<UIElement>().Alive is { } element && element.Root != null
                && element.ActiveClipStatus != UIClipper.ClipStatus.Total && element.GetIsVisibleInHierarchy())
                Seen.Add((element, AreaOf(element)));
        }
    }

    /// <summary>A text's box may be much larger than the words in it.</summary>
    static Rect InkOf(UIElement text) =>
        text.Get<Renderer>().Alive is { Enabled: true, Bounds: var ink } && ink.Size.X > 0
            ? new(ink.Min.X, -ink.Max.Y, ink.Size.X, ink.Size.Y)
            : default;
}
