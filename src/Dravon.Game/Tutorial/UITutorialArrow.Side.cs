namespace Dravon;

// Where the hand stands, so that the player can read what it is about; and whether it may show at all.
public sealed partial class UITutorialArrow
{
    /// <summary>How often it looks whether something lies over its target.</summary>
    const float SecondsBetweenLooks = 0.1f;

    /// <summary>How often it looks whether it stands well. Words may come, go and grow beside it.</summary>
    const float SecondsBetweenDoubts = 0.5f;

    /// <summary>The harm of a part of the hand that lies over words or hangs off the picture; over a button it is 1.</summary>
    const int HarmToWords = 10;

    // In sizes of the box about its fingertip: how far that reaches over the target's border; the whole hand with its leap;
    // and the squares that stand for its finger and its palm.
    const float Reach = 0.15f, Length = 3, PartSize = 0.75f;

    /// <summary>The middles of those squares.</summary>
    static readonly Vector2[] Parts =
        [new(0.1f, 0.15f), new(-0.55f, -0.65f), new(0.35f, -0.8f), new(-0.55f, -1.7f), new(0.15f, -1.7f)];

    /// <summary>Upright or level at the middle of the target's border, then near its ends, then aslant in its corners.</summary>
    static readonly Stance[] Stances =
    [
        .. from stance in (Stance[])
           [
               new(0.5f, 0, 0), new(0.5f, 1, 180), new(1, 0.5f, 90), new(0, 0.5f, 270),
               new(0.15f, 0, 0), new(0.15f, 1, 180), new(1, 0.15f, 90), new(0, 0.15f, 270),
               new(0.85f, 0, 0), new(0.85f, 1, 180), new(1, 0.85f, 90), new(0, 0.85f, 270),
               new(0.95f, 0.05f, 45), new(0.95f, 0.95f, 135), new(0.05f, 0.95f, 225), new(0.05f, 0.05f, 315),
           ]
           from mirrored in (bool[])[stance.Angle > 180, stance.Angle <= 180]
           select stance with { Mirrored = mirrored },
    ];

    static readonly List<(Rect Area, bool IsButton)> InTheWay = [];

    static Rect Picture => new(Vector2.Zero, UIManager.AspectCorrecUIReferenceSize.ToVector());

    Rect placeBefore;
    Stance? chosen;
    float untilLook, untilDoubt;
    bool covered;

    /// <summary>It floats over a place in the world, and takes no touches.</summary>
    static bool IsMark(UIElement target) => target is not UIControl && target.Children.Length == 0;

    /// <summary>Not if it has slid out of its list or of the window, or its place in the world has left that.</summary>
    static bool IsInPicture(UIElement target)
    {
        var middle = ScreenRoom.AreaOf(target).Center;
        for (var above = target.Parent; above != null; above = above.Parent)
        {
            if (above.ClipContents && !ScreenRoom.AreaOf(above).Contains(middle))
                return false;
        }

        return Picture.Contains(middle);
    }

    /// <summary>
    /// Something that takes touches lies over the target, such as a dialog that has opened since or a question of the
    /// window; or the player is placing a building or being shown new land, and is not to be called away.
    /// </summary>
    bool IsCovered(UIElement target)
    {
        if ((untilLook -= Clock.Delta) > 0)
            return covered;

        untilLook = SecondsBetweenLooks;
        return covered = Window.Asking
            || (UIGame.IsPlacingBuilding && target != UIBuildConfirmation.GetOKButton())
            || MapEditorManager.Instance.IsRevealingSegment
            || (IsMark(target) ? UIRoot.IsModalActive() : UILocator.WhatCovers(target) != null);
    }

    /// <summary>As was wished, unless it would cover words there that it leaves readable elsewhere.</summary>
    (Vector2 Corner, float Angle, bool Mirrored) Stand(UIElement target, Rect place, Vector2 size)
    {
        if (position is Position.BottomEdge or Position.AboveTab) // from the side it would seem to mean the next tab
            return Placement(position, place, size);
        if (position == Position.AboveMoving)
            place = new(place.Center, Vector2.Zero); // a drag begins on the middle of a card

        // While its target slides along, it comes along.
        if (place == placeBefore)
            untilDoubt -= Clock.Delta;
        placeBefore = place;
        if (untilDoubt <= 0)
            Doubt(target, place, size);
        return chosen?.By(place, size) ?? Placement(position, place, size);
    }

    /// <summary>While it grows, panels may still be opening around it. Later it disappears to grow elsewhere.</summary>
    void Doubt(UIElement target, Rect place, Vector2 size)
    {
        var grows = scaleIn < 1;
        untilDoubt = grows ? SecondsBetweenLooks : SecondsBetweenDoubts;
        if (grows && scaleIn <= GrowthPerSecond * Clock.Delta) // a long step would let a grown hand grow once more
            chosen = null;

        ScreenRoom.ListAround(target, Length * size, untilDoubt, InTheWay);
        var (best, least) = (chosen, HarmOf(chosen));
        foreach (var stance in Stances)
        {
            if (HarmOf(stance) is var harm && harm + 1 < least) // one button more or less is no reason to move
                (best, least) = (stance, harm);
        }

        if (best != chosen && !grows)
            scaleIn = 0;
        chosen = best;

        int HarmOf(Stance? stance)
        {
            var (corner, angle, mirrored) = stance?.By(place, size) ?? Placement(position, place, size);
            var turn = Matrix3x2.CreateScale(mirrored ? -1 : 1, 1) * Matrix3x2.CreateRotation(angle * Maths.DegToRad);
            var sum = 0;
            foreach (var part in Parts)
            {
                var middle = corner + size * (Middle + Vector2.Transform(part, turn));
                var area = new Rect(middle - PartSize / 2 * size, PartSize * size);
                sum += Picture.Contains(area.Min) && Picture.Contains(area.Max) ? 0 : HarmToWords;
                foreach (var (thing, isButton) in InTheWay)
                    sum += !thing.Overlaps(area) ? 0 : isButton ? 1 : HarmToWords;
            }

            return sum;
        }
    }

    /// <summary>A place at the target's border, given in shares of its size, and where the hand comes from.</summary>
    readonly record struct Stance(float X, float Y, int Angle, bool Mirrored = false)
    {
        /// <summary>As <see cref="Placement"/> gives it.</summary>
        public (Vector2 Corner, float Angle, bool Mirrored) By(Rect place, Vector2 size)
        {
            var (sin, cos) = MathF.SinCos(Angle * Maths.DegToRad);
            var toTip = new Vector2(-sin, cos) * (0.5f - Reach);
            return (place.Min + new Vector2(X, Y) * place.Size - size * (Middle + toTip), Angle, Mirrored);
        }
    }
}
