using static Dravon.ScreenRoom;
using static Dravon.UIElement;

namespace Dravon;

/// <summary>The hand that shows the player what to touch. There is one, on a canvas over all screens.</summary>
/// <remarks>
/// Screens only say what they show, and for which lesson. The hand keeps that from screen to screen. It hides while that is
/// hidden or lies behind something else, and goes when the lesson is over.
/// </remarks>
[StepOrder(990)] // after the layout, which moves its target
public sealed partial class UITutorialArrow : Script
{
    const float ReturnSeconds = 0.5f, LongestWaitOnNewScreen = 0.1f;
    const float GrowthPerSecond = 4, GlidesPerSecond = 0.5f;
    const int UsualDepth = 20, DepthOfSwap = 50;

    static readonly Vector2 Middle = new(0.5f), ScaleInverseX = new(-1, 1);
    static UITutorialArrow? instance;

    UIElement uiThis = null!;
    UIImage uiImage = null!;
    TimelineThread? bounceThread;

    UIElement? uiElementToTrack, uiElementToTrack2;
    Position position;
    Lesson? reason;
    int zOffset;
    VisibilityType visibility;
    Vector2 pivot = Middle, scaleUnit = Vector2.One;
    bool is3DArrow;
    float moveT, fadeInTimer = 1, scaleIn = 1;

    /// <summary>Where it stands, seen from its target.</summary>
    public enum Position
    {
        None, Above, AboveBorder, AboveLeft, AboveRight, AboveMoving, Below, BelowLeft, Left, LeftEdge,
        Right, RightEdge, BottomEdge,
    }

    /// <summary>What it points for is not over. Without a lesson only a screen knows when that is.</summary>
    bool Holds => reason?.IsOver != true;

    /// <summary>The player can see it now.</summary>
    public static bool IsDrawn =>
        instance.Alive is { uiImage: { Visibility: VisibilityType.Visible, Host.ActiveInHierarchy: true } };

    /// <param name="position">The hand stands elsewhere if it would cover words there.</param>
    /// <param name="reason">What it points for; it goes when that is over.</param>
    /// <param name="zOffset">How far it lies in front of the element.</param>
    public static void Track(UIElement? element, Position position, Lesson? reason, int zOffset = UsualDepth)
    {
        if (instance.Alive is not { } arrow)
            return;

        if (element != arrow.uiElementToTrack)
            arrow.scaleIn = 0;
        arrow.Aim(element, position, reason, zOffset, bounce: true);
    }

    /// <summary>For an element that stands in the map's world.</summary>
    public static void Track3D(
        UIElement? element, Position position, Lesson? reason, int zOffset, float scale, Vector2 pivot)
    {
        if (instance.Alive is not { } arrow)
            return;

        arrow.Aim(element, position, reason, zOffset, bounce: true);
        (arrow.scaleUnit, arrow.pivot, arrow.is3DArrow) = (new(scale), pivot, true);
    }

    /// <summary>Shows a drag from the one to the other.</summary>
    public static void TrackBetween(UIElement element1, UIElement element2, Lesson? reason)
    {
        if (instance.Alive is not { } arrow)
            return;

        if (element1 != arrow.uiElementToTrack || element2 != arrow.uiElementToTrack2)
            arrow.moveT = 0;
        arrow.uiElementToTrack2 = element2;
        arrow.Aim(element1, Position.AboveMoving, reason, DepthOfSwap, bounce: false);
    }

    /// <summary>Points at a mark that floats over a place in the world.</summary>
    /// <returns>What carries the mark; the arrow goes when that is destroyed.</returns>
    public static SceneObject TrackInWorld(
        string name, Transform? parent, Vector3 localPosition, Vector3 offset, Lesson? reason)
    {
        var tracker = new SceneObject(name);
        tracker.Transform.SetParent(parent);
        tracker.Transform.LocalPosition = localPosition;

        // An object of its own: a copy of the tracker would bring a drawer along, which would copy itself in turn.
        var mark = new SceneObject(name).Add<UIGrid>();
        mark.Transform.SetParent(tracker.Transform);
        mark.FixedSize = new(10, 10);
        var drawer = UICanvasDrawerHelper.AttachCanvasDrawer(tracker, mark, offset);
        Track(drawer.DrawableElement, Position.Above, reason);
        return tracker;
    }

    public static void Remove()
    {
        if (instance.Alive is not { } arrow)
            return;

        (arrow.uiElementToTrack, arrow.position) = (null, Position.None);
        Bounce(false);
    }

    /// <summary>For a dialog that closes: a hand that stayed with it would hold back the next lesson.</summary>
    public static void RemoveFrom(UIRoot dialog)
    {
        if (instance.Alive?.uiElementToTrack.Alive?.Root == dialog)
            Remove();
    }

    /// <summary>For the guides, who hide it while they speak. It keeps its target either way.</summary>
    public static void SetVisibility(VisibilityType visibility) => instance.Alive?.visibility = visibility;

    /// <summary>Hides it for so long.</summary>
    public static void SetFadeInTimer(float seconds)
    {
        instance.Alive?.fadeInTimer = seconds;
        instance.Alive?.uiImage.Visibility = VisibilityType.Hidden;
    }

    public static void OnMenuModeChanged() =>
        instance.Alive?.fadeInTimer = MathF.Min(instance!.fadeInTimer, LongestWaitOnNewScreen);

    /// <summary>True from the moment it is given a target, even before it shows.</summary>
    public static bool IsActive() => TrackElement() != null;

    public static bool Is3DArrow() => instance.Alive is { is3DArrow: true };

    public static UIElement? TrackElement() =>
        instance.Alive is { visibility: VisibilityType.Visible, Holds: true } arrow
            ? arrow.uiElementToTrack.Alive
            : null;

    public static string TrackElementName() => TrackElement().Alive?.Host.Name ?? "";

    /// <summary>1 at rest, less on the way to its target.</summary>
    public static float GetAnimationHeight() =>
        1 - 33.333336f * (instance.Alive?.bounceThread.Alive?.Transform.LocalPosition.Y ?? 0);

    public static TimelineController? GetTimelineController() =>
        instance.Alive?.bounceThread.Alive?.Transform.Parent.Alive?.Get<TimelineController>();

    /// <summary>The top left corner of an arrow of that size, its angle, and whether it is mirrored.</summary>
    /// <param name="target">With y downwards.</param>
    public static (Vector2 Corner, float Angle, bool Mirrored) Placement(Position position, Rect target, Vector2 size)
    {
        var ((x, y), (width, height)) = ((target.Center.X, target.Center.Y), (size.X, size.Y));
        return position switch
        {
            Position.None or Position.Above or Position.AboveMoving => (new(x - width / 2, y - height), 0, false),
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
        bounceThread = Host.Need<TimelineThread>("Timeline Thread");
        uiImage.Host.Active = false;
        Bounce(false);

        if (Host.Below("HAND_A").Alive is { } hand)
        {
            hand.Active = DebugGlobal.Instance.Alive is { New3DHand: true };
            uiImage.Get<Renderer>().Alive?.Enabled = !hand.Active;
        }
    }

    protected override void OnStep()
    {
        var target = position == Position.None || !Holds ? null : uiElementToTrack.Alive;
        FadeIn(hasTarget: target != null);
        if (target == null)
            (uiElementToTrack, position, uiImage.Visibility) = (null, Position.None, VisibilityType.Hidden);

        uiImage.Host.Active = target.Alive is { Host.ActiveInHierarchy: true, Visibility: VisibilityType.Visible }
            && (is3DArrow || IsInPicture(target!)) && !IsCovered(target!);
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

    static void Bounce(bool on) => GetTimelineController().Alive?.Enabled = on;

    void Aim(UIElement? element, Position side, Lesson? why, int depth, bool bounce)
    {
        if (element != uiElementToTrack)
            untilLook = untilDoubt = fadeInTimer = 0; // asked again for the same, it goes on waiting
        (uiElementToTrack, position, reason, zOffset) = (element, side, why, depth);
        (scaleUnit, pivot, is3DArrow) = (Vector2.One, Middle, false);
        Bounce(bounce);
    }

    void FadeIn(bool hasTarget)
    {
        if (hasTarget && visibility == VisibilityType.Visible && uiImage.Visibility == VisibilityType.Hidden)
        {
            if (fadeInTimer > 0)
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

        if (is3DArrow && MenuController.GetMap3DCamera().Alive is { } camera)
        {
            var seen = camera.WorldToScreen(target.Transform.Position);
            corner = new(seen.X - size.X / 2, Window.Height - seen.Y - 1.2f * size.Y);
        }

        uiThis.OffsetXY = corner;
        uiThis.Angle = angle;
        uiThis.Pivot = pivot;
        uiThis.Scale = (mirrored ? ScaleInverseX : scaleUnit) * scaleIn;
        uiThis.ZIndex = zOffset - (int)MathF.Round(target.Transform.Position.Z);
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
