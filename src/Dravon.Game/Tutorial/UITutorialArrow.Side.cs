namespace Dravon;

// Where the hand stands, so that the player can read what it is about; and whether it may show at all.
public sealed partial class UITutorialArrow
{
    /// <summary>How often it looks whether something lies over its target.</summary>
    const float SecondsBetweenLooks = 0.1f;

    /// <summary>How often it looks whether it stands well. Words may come, go and grow beside it.</summary>
    const float SecondsBetweenDoubts = 0.5f;

    /// <summary>How bad it is to cover each of these, where covering a part of its target that says nothing is 0.</summary>
    const float BadnessOfWords = 12, BadnessOfOwnWords = 30, BadnessOfButton = 0.7f, BadnessOfHangingOff = 30;

    /// <summary>How much better another place must be than the one that was wished for, or where it stands already.</summary>
    const float ReluctanceToMove = 0.6f;

    /// <summary>And how much better than one that is tried before it.</summary>
    const float Preference = 0.1f;

    /// <summary>How far from words it stays, in sizes of the box about its fingertip.</summary>
    const float GapToWords = 0.08f;

    /// <summary>From its fingertip to its wrist, with its leap, in the same sizes.</summary>
    const float Length = 3;

    /// <summary>How far its fingertip reaches over its target's border, and over a corner, in the same sizes.</summary>
    const float Reach = 0.2f, ReachAtCorner = 0.4f;

    /// <summary>The hand and its leap as squares of this size, by their middles: the finger's first, then the palm's.</summary>
    const float PartSize = 0.65f;

    static readonly Vector2[] Parts =
    [
        new(0, 0.2f), new(0, -0.3f),
        .. from y in (float[])[-0.55f, -1.15f, -1.75f, -2.1f] from x in (float[])[-0.75f, -0.1f, 0.5f] select new Vector2(x, y),
    ];

    /// <summary>Upright or level at the middle of the target's border, then towards its ends, then aslant at its corners.</summary>
    static readonly Stance[] Stances =
    [
        .. from stance in (Stance[])
           [
               .. from share in (float[])[0.5f, 0.2f, 0.8f]
                  from stance in (Stance[])[new(new(share, 0), 0), new(new(share, 1), 180), new(new(1, share), 90), new(new(0, share), 270)]
                  select stance,
               new(new(1, 0), 45), new(new(1, 1), 135), new(new(0, 1), 225), new(new(0, 0), 315),
           ]
           from mirrored in (bool[])[stance.Angle > 180, stance.Angle <= 180]
           select stance with { Mirrored = mirrored },
    ];

    /// <summary>For a drag, which begins and ends on the middles of two cards.</summary>
    static readonly Stance[] StancesOnMiddle =
        [.. from stance in Stances where stance.Point.X == 0.5f || stance.Point.Y == 0.5f select stance with { Point = Middle }];

    static readonly List<UITextBlock> Texts = [];
    static readonly List<UISystemText> Fields = [];
    static readonly List<UIButton> Buttons = [];
    static readonly List<(Rect Area, float Badness)> InTheWay = [];

    static Rect Picture => new(Vector2.Zero, UIManager.AspectCorrecUIReferenceSize.ToVector());

    Rect placeBefore;
    Position wished;
    Stance? chosen;
    float untilLook, untilDoubt;
    bool covered;

    /// <summary>It floats over a place in the world, and takes no touches.</summary>
    static bool IsMark(UIElement target) => target is not UIControl && target.Children.Length == 0;

    /// <summary>Not if it has slid out of the window, or its place in the world has left it.</summary>
    static bool IsInPicture(UIElement target) => Picture.Contains(RectOf(target).Center);

    static float Common(Rect one, Rect other) =>
        MathF.Max(0, MathF.Min(one.XMax, other.XMax) - MathF.Max(one.X, other.X))
        * MathF.Max(0, MathF.Min(one.YMax, other.YMax) - MathF.Max(one.Y, other.Y));

    /// <summary>
    /// Something that takes touches lies over the target, such as a dialog that has opened since; or the player is placing
    /// a building, and is not to be called away.
    /// </summary>
    bool IsCovered(UIElement target)
    {
        if ((untilLook -= Clock.Delta) > 0)
            return covered;

        untilLook = SecondsBetweenLooks;
        return covered = (UIGame.IsPlacingBuilding && target != UIBuildConfirmation.GetOKButton())
            || (IsMark(target) ? UIRoot.IsModalActive() : UILocator.IsCovered(target));
    }

    /// <summary>As was wished, unless it would cover words there that it leaves readable elsewhere.</summary>
    (Vector2 Corner, float Angle, bool Mirrored) Stand(UIElement target, Rect place, Vector2 size)
    {
        if (position == Position.BottomEdge || is3DArrow)
            return Placement(position, place, size);

        var (appears, moves) = (scaleIn <= GrowthPerSecond * Clock.Delta, place != placeBefore);
        placeBefore = place;
        if (appears || position != wished)
            (wished, chosen, untilDoubt) = (position, null, 0);
        if (!moves || appears)
            untilDoubt -= Clock.Delta;
        if (untilDoubt < 0)
            Doubt(target, place, size);
        return chosen?.By(place, size) ?? Placement(position, place, size);
    }

    /// <summary>While it grows, panels may still be opening around it. Later it disappears to grow elsewhere.</summary>
    void Doubt(UIElement target, Rect place, Vector2 size)
    {
        var grows = scaleIn < 1;
        untilDoubt = grows ? SecondsBetweenLooks : SecondsBetweenDoubts;
        var goal = position == Position.AboveMoving && uiElementToTrack2.Alive is { } other ? RectOf(other) : place;
        LookAround(target, place, goal, size);
        var unit = size.X * size.Y;
        var (best, least) = (chosen, Badness(chosen) - ReluctanceToMove * unit);
        foreach (var stance in goal == place ? Stances : StancesOnMiddle)
        {
            if (least > 0 && Badness(stance) is var badness && badness < least)
                (best, least) = (stance, badness - Preference * unit);
        }

        if (best != chosen && !grows)
            scaleIn = 0;
        chosen = best;

        float Badness(Stance? stance) => BadnessAt(place, stance, size) + (goal == place ? 0 : BadnessAt(goal, stance, size));
    }

    float BadnessAt(Rect place, Stance? stance, Vector2 size)
    {
        var (corner, angle, mirrored) = stance?.By(place, size) ?? Placement(position, place, size);
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        var (picture, sum) = (Picture, 0f);
        foreach (var part in Parts)
        {
            var (x, y) = (mirrored ? -part.X : part.X, part.Y);
            var turned = new Vector2(x * cos - y * sin, x * sin + y * cos);
            var area = new Rect(corner + size * (turned + Middle - new Vector2(PartSize / 2)), PartSize * size);
            sum += BadnessOfHangingOff * (area.Width * area.Height - Common(area, picture));
            foreach (var (thing, badness) in InTheWay)
                sum += badness * Common(area, thing);
        }

        return sum;
    }

    /// <summary>Lists the words and buttons that the player sees within its reach.</summary>
    static void LookAround(UIElement target, Rect place, Rect goal, Vector2 size)
    {
        var gap = GapToWords * size.X;
        var (lowest, highest) = (Vector2.Min(place.Min, goal.Min) - Length * size, Vector2.Max(place.Max, goal.Max) + Length * size);
        var reach = new Rect(lowest, highest - lowest);
        InTheWay.Clear();
        SceneObject.All(Texts, inactive: false);
        SceneObject.All(Fields, inactive: false);
        SceneObject.All(Buttons, inactive: false);
        var inDialog = target.Root!.Modal; // what lies behind that does not count
        foreach (var text in Texts)
            AddWords(text);
        foreach (var field in Fields)
            AddWords(field);
        foreach (var button in Buttons)
        {
            if (IsSeen(button) && RectOf(button) is var area && !area.Contains(place.Center)) // itself, and what lies behind all
                Add(button, area, BadnessOfButton);
        }

        bool IsSeen(UIElement element) => (!inDialog || element.Root == target.Root) && element.GetIsVisibleInHierarchy();

        void AddWords(UIElement text)
        {
            if (!IsSeen(text) || text.Get<Renderer>().Alive is not { Enabled: true } drawn)
                return;

            // Its box may be much larger than the words in it.
            var ink = drawn.Bounds;
            var area = new Rect(ink.Min.X - gap, -ink.Max.Y - gap, ink.Size.X + 2 * gap, ink.Size.Y + 2 * gap);
            Add(text, area, target is UIButton && place.Contains(area.Center) ? BadnessOfOwnWords : BadnessOfWords);
        }

        void Add(UIElement element, Rect area, float badness)
        {
            if (area.Overlaps(reach) && !UILocator.IsBehindAnotherRoot(element))
                InTheWay.Add((Clipped(element, area), badness));
        }
    }

    /// <summary>What lists and panels leave of it.</summary>
    static Rect Clipped(UIElement element, Rect area)
    {
        for (var frame = element.Parent; frame != null; frame = frame.Parent)
        {
            if (!frame.ClipContents)
                continue;

            var inner = RectOf(frame);
            var (x, y) = (MathF.Max(area.X, inner.X), MathF.Max(area.Y, inner.Y));
            area = new(x, y, MathF.Max(0, MathF.Min(area.XMax, inner.XMax) - x), MathF.Max(0, MathF.Min(area.YMax, inner.YMax) - y));
        }

        return area;
    }

    /// <summary>A place at the target's border, given in shares of its size, and where the hand comes from.</summary>
    readonly record struct Stance(Vector2 Point, int Angle, bool Mirrored = false)
    {
        /// <summary>As <see cref="Placement"/> gives it.</summary>
        public (Vector2 Corner, float Angle, bool Mirrored) By(Rect place, Vector2 size)
        {
            var (sin, cos) = MathF.SinCos(Angle * Maths.DegToRad);
            var forward = new Vector2(-sin, cos);
            var reach = Angle % 90 == 0 ? Reach : ReachAtCorner;
            var tip = place.Min + Point * place.Size + reach * size * forward;
            return (tip - size * (forward / 2 + Middle), Angle, Mirrored);
        }
    }
}
