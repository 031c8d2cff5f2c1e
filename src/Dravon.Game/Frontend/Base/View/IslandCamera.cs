namespace Dravon;

/// <summary>
/// The eye over an island or the sea. The player's hand moves it, it can fly off by itself, and it finds back.
/// </summary>
/// <remarks>
/// Hand and flights only say where it is to go from what the picture shows. So nothing that comes late throws it back.
/// </remarks>
/// <param name="first">How it is seen until the player moves it. It may change with the window.</param>
/// <param name="isOpenAt">Whether wheel and right button are meant for it while the pointer is there.</param>
/// <param name="keep">Brings back a view that has strayed too far.</param>
public sealed class IslandCamera(
    Func<IslandView> first, Func<Vector2, bool> isOpenAt, Func<IslandView, IslandView> keep)
{
    const float FlightSeconds = 0.75f, GlideSeconds = 0.75f;
    const float CloserPerNotch = 1.15f, DegreesPerWidth = 180;

    // Shares of the way that are made in one step of the usual length.
    const float HandFollow = 0.75f, WheelFollow = 0.2f, NewSpeedWeight = 0.4f;

    /// <summary>
    /// From a smaller share of the first distance one looks at something, such as the building of a lesson, and not at
    /// the whole.
    /// </summary>
    const float WholeShare = 0.8f;

    /// <summary>Fingers nearer to each other than this many pixels have no direction.</summary>
    const float LeastSpan = 4;

    Camera? camera;

    /// <summary>What the hand has asked for. The view comes there around a point that keeps its place in the picture.</summary>
    float wantedDistance = first().Distance, wantedYaw = first().Yaw;

    Vector3 pivot;

    /// <summary>Kept until the right button is let go or the view zooms, so that the hand can turn it back.</summary>
    Vector3? axis;

    Grip? grip;
    Vector3 speed;
    bool isHeld;

    /// <summary>What is left of its time: 1 as the hand lets go, 0 at rest.</summary>
    float glide;

    IslandView flightFrom, flightTo;

    /// <summary>The share of the flight that is over; 1 also while there is none.</summary>
    float flown = 1;

    /// <summary>The flight goes after something that moves, or to a new view of the player's own.</summary>
    bool follows, settles;

    /// <summary>Null until the player has moved it.</summary>
    IslandView? chosen;

    public IslandView First => first();

    /// <summary>As the player has left it. A flight may lead away from it.</summary>
    public IslandView Own
    {
        get => chosen ?? First;
        set => chosen = value == First ? null : value;
    }

    public IslandView Shown { get; private set; } = first();

    public bool IsAway => Shown != Own;

    public bool IsFlying => flown < 1;

    /// <summary>The fingers that it was given have moved as for a drag.</summary>
    public bool IsDragged { get; private set; }

    public float Nearest { get; init; } = 30;

    public float Farthest { get; set; } = 120;

    /// <summary>In an upright window, if an island needs more distance there to be seen whole.</summary>
    public float FarthestUpright { get; init; }

    /// <summary>
    /// The right button turns it about this while it is in the picture. Who has come closer, or gone elsewhere, turns it
    /// about the picture's middle.
    /// </summary>
    public Func<Vector3?>? Middle { get; init; }

    /// <summary>How high the thing lies that is seen on a pixel; null for the ground.</summary>
    public Func<Vector2, float?>? HeightAt { get; init; }

    bool ShowsWhole => Shown.Distance > First.Distance * WholeShare;

    /// <summary>Takes the camera, and shows the player's own view.</summary>
    /// <param name="rise">From so much further away the eye comes in.</param>
    public void Show(Camera eye, float rise = 0)
    {
        camera = eye;
        Input.TurnsAt = IsOpenAt;
        (isHeld, follows, settles, glide, flown) = (false, false, false, 0, 1);
        Place(Own with { Distance = Own.Distance + rise });
        if (rise != 0)
            FlyHome();
    }

    /// <summary>Leaves the camera to others.</summary>
    public void Leave()
    {
        camera = null;
        if (Input.TurnsAt == IsOpenAt)
            Input.TurnsAt = null;
    }

    /// <summary>From now on that is the player's own view, or what they see when they end the flight.</summary>
    public void FlyTo(IslandView view)
    {
        Own = keep(view);
        FlyHome();
        settles = true;
    }

    public void FlyHome() => Fly(Own);

    /// <summary>The player's own view stays what it is.</summary>
    public void LeadTo(IslandView view) => Fly(keep(view));

    /// <summary>Stays with something that moves, as long as each step asks for it.</summary>
    /// <param name="cut">Jump there instead of flying.</param>
    public void Follow(IslandView view, bool cut = false)
    {
        if (!follows)
            (flightFrom, flown, follows, settles) = (Shown, cut ? 1 : 0, true, false);
        flightTo = view;
    }

    /// <summary>Has that place in the middle at once, wherever it is, and goes on with what it does.</summary>
    public void LookAt(Vector3 place)
    {
        var way = (place - Own.Focus).Flat;
        (Own, flightFrom, flightTo) = (Own.Moved(way), flightFrom.Moved(way), flightTo.Moved(way));
        Place(Shown.Moved(way));
    }

    /// <summary>What the player touches must be what they see, so the eye rests where it is.</summary>
    public void Halt()
    {
        if (settles && IsFlying)
            Own = Shown;
        (follows, settles, flown, glide) = (false, false, 1, 0);
    }

    /// <summary>The fingers that are down are the view's.</summary>
    public void Take()
    {
        Halt();
        isHeld = true;
    }

    /// <returns>Whether the player has moved it. What it shows then becomes their own view.</returns>
    public bool Step()
    {
        if (camera == null)
            return false;

        FollowMouse();
        var slide = SlideOfFingers() ?? Glide();
        if (IsFlying || follows)
        {
            flown = MathF.Min(1, flown + Clock.Delta / FlightSeconds);
            Place(flown < 1 ? IslandView.Between(flightFrom, flightTo, Ease.OutCubic(flown)) : flightTo);
            return false;
        }

        var view = Shown.Moved(slide);
        if (view.Distance != wantedDistance)
            view = view.Zoomed(
                Nearer(view.Distance, wantedDistance, IsDragged ? HandFollow : WheelFollow), pivot);
        if (view.Yaw != wantedYaw)
            view = view.Turned(Nearer(view.Yaw, wantedYaw, HandFollow), pivot);
        if (view == Shown)
            return false;

        var asked = (wantedDistance, wantedYaw);
        Place(keep(view));
        ((wantedDistance, wantedYaw), Own) = (asked, Shown);
        return true;
    }

    static float Nearer(float from, float to, float follow) =>
        MathF.Abs(to - from) < 0.01f ? to : from + (to - from) * Share(follow);

    static float Share(float follow) => 1 - MathF.Pow(1 - follow, Clock.Delta * Clock.Rate);

    static float AngleOf(Vector2 span) => MathF.Atan2(span.Y, span.X) * Maths.RadToDeg;

    void Fly(IslandView to) => (flightFrom, flightTo, flown, follows, settles) = (Shown, to, 0, false, false);

    void Place(IslandView view)
    {
        (Shown, wantedDistance, wantedYaw) = (view, view.Distance, view.Yaw);
        (camera!.Transform.Position, camera.Transform.Rotation) = (view.Position, view.Rotation);
    }

    bool IsOpenAt(Vector2 pixel) =>
        UIManager.Instance.ProcessControlEvents && !UIRoot.IsModalActive() && isOpenAt(pixel);

    void FollowMouse()
    {
        if (Input.Turn != 0)
        {
            Halt();
            wantedYaw += Input.Turn / Math.Min(Window.Width, Window.Height) * DegreesPerWidth;
            pivot = axis ??= ShowsWhole && Middle?.Invoke() is { } middle
                && camera!.PixelRect.Contains(camera.WorldToScreen(middle).XY)
                    ? middle
                    : Shown.Focus;
        }
        else if (!Input.Held(MouseButton.Right))
        {
            axis = null;
        }

        if (Input.Wheel != 0 && IsOpenAt(Input.Mouse))
        {
            Halt();
            Zoom(MathF.Pow(CloserPerNotch, -Input.Wheel), GroundAt(Input.Mouse));
        }
    }

    /// <summary>One that is out of bounds, because they have become narrower, stays there until it comes back.</summary>
    void Zoom(float factor, Vector3 around)
    {
        var farthest = Window.Width > Window.Height ? Farthest : MathF.Max(Farthest, FarthestUpright);
        wantedDistance = Maths.Clamp(
            wantedDistance * factor, MathF.Min(Nearest, Shown.Distance), MathF.Max(farthest, Shown.Distance));
        (pivot, axis) = (around, null);
    }

    /// <summary>The ground that they came down on stays under them.</summary>
    /// <returns>Null while they do not drag.</returns>
    Vector3? SlideOfFingers()
    {
        var count = isHeld ? Math.Min(InputManager.TouchCount, 2) : 0;
        isHeld = count > 0;
        IsDragged = isHeld && (IsDragged || count > 1 || HasFingerMoved());
        if (!IsDragged)
        {
            grip = null;
            return null;
        }

        var (finger, other) = (InputManager.TouchPosition(0).XY, InputManager.TouchPosition(count - 1).XY);
        var (middle, span) = ((finger + other) / 2, finger - other);
        var fingers = (InputManager.FingerID(0), InputManager.FingerID(count - 1));
        if (grip is not { } held || held.Fingers != fingers)
        {
            (grip, speed, glide) = (new(fingers, GroundAt(middle), span), Vector3.Zero, 0);
            return Vector3.Zero;
        }

        if (span.Length() > LeastSpan)
        {
            if (held.Span.Length() > LeastSpan)
            {
                Zoom(held.Span.Length() / span.Length(), held.Ground);
                wantedYaw += Maths.DeltaAngle(AngleOf(held.Span), AngleOf(span));
            }

            grip = held with { Span = span };
        }

        var slide = (held.Ground - GroundAt(middle, held.Ground.Y)).Flat * Share(HandFollow);
        if (count == 1 && Clock.Delta > 0)
            (speed, glide) = (Vector3.Lerp(speed, slide / Clock.Delta, NewSpeedWeight), 1);
        return slide;
    }

    /// <remarks>In the step in which it is lifted a finger still counts, but its start is forgotten.</remarks>
    static bool HasFingerMoved() => InputManager.TouchActive(0)
        && Vector3.Distance(InputManager.TouchPosition(0), InputManager.TouchStartPosition(0)) > UIRoot.TremblingDistance;

    Vector3 Glide()
    {
        if (glide <= 0)
            return Vector3.Zero;

        glide -= Clock.Delta / GlideSeconds;
        return glide > 0 ? speed * Ease.InCubic(glide) * Clock.Delta : Vector3.Zero;
    }

    Vector3 GroundAt(Vector2 pixel) => GroundAt(pixel, HeightAt?.Invoke(pixel) ?? Shown.Focus.Y);

    /// <summary>In the sky there is none, and the middle of the picture stands for it.</summary>
    Vector3 GroundAt(Vector2 pixel, float height)
    {
        var ray = camera!.ScreenRay(pixel);
        return ray.Hits(new Plane(Vector3.Up, -height), out var distance) ? ray.At(distance) : Shown.Focus;
    }

    /// <param name="Ground">What lies between them.</param>
    /// <param name="Span">From the second to the first.</param>
    readonly record struct Grip((int, int) Fingers, Vector3 Ground, Vector2 Span);
}
