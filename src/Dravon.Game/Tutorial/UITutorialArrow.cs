using static Dravon.ScreenRoom;
using static Dravon.UIElement;

namespace Dravon;

/// <summary>The hand that shows the player what to touch. There is one, on a canvas over all screens.</summary>
/// <remarks>
/// Nobody steers it. It asks again and again what the screen in front has to show for the current lesson, hides while that is
/// hidden or lies behind something else, and goes when the lesson is over.
/// </remarks>
[StepOrder(990)] // after the layout, which moves its target
public sealed partial class UITutorialArrow : Script
{
    const float SecondsBetweenQuestions = 0.1f;
    const float ReturnSeconds = 0.5f, LongestWaitOnNewScreen = 0.1f;
    const float GrowthPerSecond = 4, GlidesPerSecond = 0.5f;

    /// <summary>How far it lies in front of its target.</summary>
    const int Depth = 50;

    static readonly Vector2 Middle = new(0.5f), Mirrored = new(-1, 1);
    static UITutorialArrow? instance;

    readonly HandMark mark = new();
    UIElement uiThis = null!;
    UIImage uiImage = null!;
    TimelineController leap = null!;

    Lesson? lesson;
    UIElement? uiElementToTrack, uiElementToTrack2;
    Position position;
    VisibilityType visibility;
    float moveT, untilAsked, fadeInTimer = 1, scaleIn = 1;
    double notBefore;

    /// <summary>Where it stands, seen from its target.</summary>
    public enum Position
    {
        None, Above, AboveTab, AboveBorder, AboveLeft, AboveRight, AboveMoving, Below, BelowLeft, Left, LeftEdge,
        Right, RightEdge, BottomEdge,
    }

    /// <summary>The player can see it now.</summary>
    public static bool IsDrawn =>
        instance.Alive is { uiImage: { Visibility: VisibilityType.Visible, Host.ActiveInHierarchy: true } };

    /// <summary>For the guides, who hide it while they speak. It keeps its target either way.</summary>
    public static void SetVisibility(VisibilityType visibility) => instance.Alive?.visibility = visibility;

    /// <summary>Hides it for so long, whatever it points at.</summary>
    public static void SetFadeInTimer(float seconds)
    {
        instance.Alive?.notBefore = Clock.Now + seconds;
        instance.Alive?.uiImage.Visibility = VisibilityType.Hidden;
    }

    public static void OnMenuModeChanged() =>
        instance.Alive?.fadeInTimer = MathF.Min(instance!.fadeInTimer, LongestWaitOnNewScreen);

    /// <summary>Has the screen bring the target into view once more.</summary>
    public static void ShowAgain() => instance.Alive?.uiElementToTrack = null;

    /// <summary>True from the moment it is given a target, even before it shows.</summary>
    public static bool IsActive() => TrackElement() != null;

    public static UIElement? TrackElement() =>
        instance.Alive is { visibility: VisibilityType.Visible, lesson.IsOver: false } arrow
            ? arrow.uiElementToTrack.Alive
            : null;

    /// <summary>Where the drag ends that it shows; null if it asks for a touch.</summary>
    public static UIElement? DropElement() => TrackElement() == null ? null : instance!.uiElementToTrack2.Alive;

    public static string TrackElementName() => TrackElement().Alive?.Host.Name ?? "";

    /// <summary>The top left corner of an arrow of that size, its angle, and whether it is mirrored.</summary>
    /// <param name="target">With y downwards.</param>
    public static (Vector2 Corner, float Angle, bool Mirrored) Placement(Position position, Rect target, Vector2 size)
    {
        var ((x, y), (width, height)) = ((target.Center.X, target.Center.Y), (size.X, size.Y));
        return position switch
        {
            Position.None or Position.Above or Position.AboveTab or Position.AboveMoving =>
                (new(x - width / 2, y - height), 0, false),
            Position.AboveBorder => (new(x - width / 2, target.Y - height), 0, false),
            Position.AboveLeft => (new(x - width, y - height), 135, false),
            Position.AboveRight => (new(x, y - height), 225, true),
            Position.Below => (new(x, y + 0.75f * height), 180, false),
            Position.BelowLeft => (new(x - width, y), 225, true),
            Position.Left => (new(x - width, y - height / 2), 270, true),
            Position.LeftEdge => (new(target.X - width, y - height / 2), 270, true),
            Position.Right => (new(x + width / 2, y - height / 2), 90, false),
            Position.RightEdge => (new(target.XMax + width / 2, y - height / 2), 90, false),
            Position.BottomEdge => (new(x - width / 2, target.YMax - height), 0, false),
        };
    }

    protected override void OnStarted()
    {
        instance = this;
        uiThis = Get<UIElement>()!;
        uiImage = Host.Need<UIImage>("Image");
        leap = Host.Need<TimelineController>("Timeline Controller");
        uiImage.Host.Active = false;

        if (Host.Below("HAND_A").Alive is { } hand)
        {
            hand.Active = DebugGlobal.Instance.Alive is { New3DHand: true };
            uiImage.Get<Renderer>().Alive?.Enabled = !hand.Active;
        }
    }

    protected override void OnStep()
    {
        if ((untilAsked -= Clock.Delta) <= 0)
            Ask();

        var target = lesson?.IsOver == false ? uiElementToTrack.Alive : null;
        FadeIn(hasTarget: target != null);
        if (target == null)
            uiImage.Visibility = VisibilityType.Hidden;

        uiImage.Host.Active = target.Alive is { Host.ActiveInHierarchy: true, Visibility: VisibilityType.Visible }
            && IsInPicture(target!) && !IsCovered(target!);
        leap.Enabled = uiImage.Host.Active && uiElementToTrack2 == null; // unseen, it would lay out the screen in each step
        if (!uiImage.Host.Active)
        {
            scaleIn = untilDoubt = 0;
            return;
        }

        scaleIn = MathF.Min(1, scaleIn + GrowthPerSecond * Clock.Delta);
        PlaceBy(target!);
        if (Host.Layer != target!.Host.Layer || uiImage.Host.Layer != Host.Layer)
            Host.SetLayer(target.Host.Layer, below: true);
        uiThis.Root.Alive?.UpdateAgainBeforeDrawing();
    }

    /// <summary>A dialog comes before the screen below it, and the strips lead to the screen that the lesson is for.</summary>
    static HandSpot? SpotFor(Lesson lesson, MenuMode screen) =>
        TutorialDialog.SpotFor(lesson) ?? (MenuMode_MainMenu.AwaitsGuides ? null
            : ModalShopDialog.SpotFor(lesson) ?? ModalDialogBase.InFront.Alive?.SpotFor(lesson) ?? screen.SpotFor(lesson)
                ?? ModalLeftStripDialog.SpotFor(lesson) ?? ModalBottomStripDialog.SpotFor(lesson));

    void Ask()
    {
        untilAsked = SecondsBetweenQuestions;
        if (visibility != VisibilityType.Visible)
            return; // the guides are speaking

        lesson = Lesson.Current;
        var screen = MenuController.CachedInstance.Alive?.RawLogicMode(MenuController.GetMode());
        var spot = lesson == null || screen is not { TransitionOutActive: false } ? default : SpotFor(lesson, screen) ?? default;
        var element = spot.Element;
        if (spot.Place is var (parent, place, offset))
            element = mark.Set(parent, place, offset);
        else
            mark.Remove();

        if (element != uiElementToTrack || spot.DragTo != uiElementToTrack2)
        {
            (untilLook, untilDoubt, scaleIn, moveT, fadeInTimer) = (0, 0, 0, 0, spot.Wait);
            uiImage.Visibility = VisibilityType.Hidden;
            screen?.OnHandMoved(spot);
        }

        (uiElementToTrack, uiElementToTrack2, position) = (element, spot.DragTo, spot.Side);
    }

    void FadeIn(bool hasTarget)
    {
        if (hasTarget && visibility == VisibilityType.Visible && uiImage.Visibility == VisibilityType.Hidden)
        {
            if (fadeInTimer > 0 || Clock.Now < notBefore)
                (fadeInTimer, scaleIn) = (fadeInTimer - Clock.Delta, 0);
            else
                uiImage.Visibility = VisibilityType.Visible;
            return;
        }

        fadeInTimer = ReturnSeconds;
        if (hasTarget)
            uiImage.Visibility = visibility;
    }

    void PlaceBy(UIElement target)
    {
        var (rect, size) = (AreaOf(target), uiThis.RenderSize.ToVector());
        var (corner, angle, mirrored) = Stand(target, rect, size);
        if (position == Position.AboveMoving && uiElementToTrack2 != null)
            corner += Glide() * (AreaOf(uiElementToTrack2).Center - rect.Center);
        corner -= (1 - scaleIn) * size / 2;

        uiThis.OffsetXY = corner;
        uiThis.Angle = angle;
        uiThis.Pivot = Middle;
        uiThis.Scale = (mirrored ? Mirrored : Vector2.One) * scaleIn;
        uiThis.ZIndex = Depth - (int)MathF.Round(target.Transform.Position.Z);
    }

    /// <summary>The share of the way: it rests for half a second at either end, and takes a second between them.</summary>
    float Glide()
    {
        var share = Math.Clamp(2 * moveT - 0.5f, 0, 1);
        if (uiImage.Visibility == VisibilityType.Visible)
            moveT = (moveT + GlidesPerSecond * Clock.Delta) % 1;
        return share;
    }
}
