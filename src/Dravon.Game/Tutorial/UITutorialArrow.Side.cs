namespace Dravon;

// Where the hand stands, so that the player can read what it is about; and whether it may show at all.
public sealed partial class UITutorialArrow
{
    /// <summary>From its target to its wrist, in sizes of the box about its fingertip.</summary>
    const float HandLength = 3;

    /// <summary>From its target to the edge of its palm, in the same sizes.</summary>
    const float HalfHandWidth = 0.9f;

    /// <summary>How often it looks whether something lies over its target.</summary>
    const float SecondsBetweenLooks = 0.1f;

    /// <summary>How bad it is to cover another button, where covering words is 1.</summary>
    const float BadnessOfButton = 0.5f;

    /// <summary>How bad it is to cover what the button itself says.</summary>
    const float BadnessOfOwnWords = 3;

    /// <summary>Another side must be so many times better than the one that was wished for.</summary>
    const float ReluctanceToMove = 1.5f;

    static readonly Position[] OtherSides = [Position.AboveBorder, Position.Below, Position.RightEdge, Position.LeftEdge];
    static readonly List<UIElement> Elements = [];

    Rect placeBefore, chosenFor;
    Position wished, chosen;
    float untilLook;
    bool covered;

    /// <summary>The part of the screen that the hand takes, its leap included. Empty for a hand that stands aslant.</summary>
    static Rect Extent(Position position, Rect target, Vector2 size)
    {
        var (corner, angle, _) = Placement(position, target, size);
        var (length, half, middle) = (HandLength * size, HalfHandWidth * size, corner + size / 2);
        return angle switch
        {
            0 => new(middle.X - half.X, corner.Y + size.Y - length.Y, 2 * half.X, length.Y),
            180 => new(middle.X - half.X, corner.Y, 2 * half.X, length.Y),
            90 => new(corner.X, middle.Y - half.Y, length.X, 2 * half.Y),
            270 => new(corner.X + size.X - length.X, middle.Y - half.Y, length.X, 2 * half.Y),
            _ => default,
        };
    }

    /// <summary>It floats over a place in the world, and takes no touches.</summary>
    static bool IsMark(UIElement target) => target is not UIControl && target.Children.Length == 0;

    static float Common(Rect one, Rect other) =>
        MathF.Max(0, MathF.Min(one.XMax, other.XMax) - MathF.Max(one.X, other.X))
        * MathF.Max(0, MathF.Min(one.YMax, other.YMax) - MathF.Max(one.Y, other.Y));

    /// <summary>Something that takes touches lies over the target, such as a dialog that has opened since.</summary>
    bool IsCovered(UIElement target)
    {
        if ((untilLook -= Clock.Delta) > 0)
            return covered;

        untilLook = SecondsBetweenLooks;
        return covered = IsMark(target) ? UIRoot.IsModalActive() : UILocator.IsCovered(target);
    }

    /// <summary>The side that was wished for, unless the hand covers far fewer words and buttons on another.</summary>
    /// <remarks>Looked for when it appears, and when its target has come to rest elsewhere.</remarks>
    Position FreeSide(UIElement target, Rect place, Vector2 size)
    {
        var (appears, moves) = (scaleIn <= GrowthPerSecond * Clock.Delta, place != placeBefore);
        placeBefore = place;
        if (IsMark(target) || position is Position.AboveMoving or Position.BottomEdge)
            return position;
        if (!appears && position == wished && (moves || place == chosenFor))
            return chosen;

        (wished, chosenFor) = (position, place);
        Elements.Clear();
        SceneObject.All(Elements, inactive: false);
        var inDialog = target.Root!.Modal; // what lies behind that does not count
        Elements.RemoveAll(element => element is not (UITextBlock or UISystemText or UIButton)
            || (inDialog && element.Root != target.Root) || !element.GetIsVisibleInHierarchy()
            || (element is UIButton && RectOf(element).Contains(place.Center))); // itself, and what lies behind all

        var best = OtherSides.MinBy(Covers);
        return chosen = ReluctanceToMove * Covers(best) < Covers(position) ? best : position;

        float Covers(Position side)
        {
            var (hand, window) = (Extent(side, place, size), UIManager.AspectCorrecUIReferenceSize);
            var sum = hand.Width * hand.Height - Common(hand, new(0, 0, window.Width, window.Height));
            foreach (var element in Elements)
            {
                var area = element is UIButton ? RectOf(element) : InkOf(element);
                var badness = element is UIButton ? BadnessOfButton
                    : target is UIButton && place.Contains(area.Center) ? BadnessOfOwnWords
                    : 1;
                sum += badness * Common(hand, area);
            }

            return sum;
        }
    }

    /// <summary>Its box may be much larger than the words in it.</summary>
    static Rect InkOf(UIElement text)
    {
        if (text.Get<Renderer>().Alive is not { Enabled: true } drawn)
            return default;

        var ink = drawn.Bounds;
        return new(ink.Min.X, -ink.Max.Y, ink.Size.X, ink.Size.Y);
    }
}
