namespace Dravon;

// What the island's camera keeps in view, and where it is led to.
public sealed partial class UIGame
{
    /// <summary>How far the middle of the picture may stray from the island's centre: as far as the harbours.</summary>
    public const float MaxCameraPanRadius = 52;

    /// <summary>The height that counts as ground where no cell lies under a finger.</summary>
    public const float GroundLevel = 46.5f;

    const float DefaultMaxDistance = 120, UprightMaxDistance = 150, TutorialDistance = 70;

    /// <summary>The middle part of the picture, in which all that the camera goes to has room.</summary>
    const float FocusShare = 0.9f;

    /// <summary>Of the largest things on and around an island, such as a harbour with its barges.</summary>
    const float FocusRadius = 10, FocusHeight = 6;

    /// <summary>What the counters leave of the upper half of an upright window.</summary>
    const float BelowCounters = 0.6f;

    /// <summary>From the middle of an upright window to what a guide speaks about, as a share of the camera's distance.</summary>
    const float AboveWords = 0.12f;

    /// <summary>An island fills the picture best when its near half has more room than the far one.</summary>
    const float FocusBeforeCentre = 16;

    static readonly Vector3 IslandCentre = new(6.72f, 58.4f, -140.9f);

    /// <summary>Each island is seen as the player had left it.</summary>
    readonly Dictionary<string, IslandCamera> views = [];

    IslandCamera? view;
    float fieldOfView;

    /// <summary>A badge has led away from the player's own view, which comes back after another screen.</summary>
    bool isLed;

    public Camera? Camera3D { get; private set; }

    public float CameraDistance => view?.Own.Distance ?? DefaultMaxDistance;

    /// <param name="first">How that island is seen until the player moves the view.</param>
    /// <param name="maxDistance">Null for what shows the home island.</param>
    public void SetCameraContext(string ctx, Camera camera, Func<IslandView> first, float? maxDistance = null)
    {
        if (!views.TryGetValue(ctx, out view))
            views[ctx] = view = new(
                first, IsUnderPointer, static strayed => strayed.Within(MaxCameraPanRadius, IslandCentre))
            {
                Farthest = maxDistance ?? DefaultMaxDistance,
                FarthestUpright = maxDistance ?? UprightMaxDistance,
                Middle = static () => Builder.IslandMiddle,
                HeightAt = pixel => ScreenPointToGridCell(pixel).Alive?.Transform.Position.Y,
            };

        (Camera3D, fieldOfView, isLed) = (camera, camera.FieldOfView, false);
        view.Show(camera);
    }

    /// <summary>Whether that place is in the picture, and above the strip at its bottom.</summary>
    public bool Shows(Vector3 place) =>
        Camera3D.Alive?.WorldToViewport(place) is { X: > 0 and < 1, Y: > 0.1f and < 1, Z: > 0 };

    public void CenterCameraOnGridCell(GridCell gridCell, bool tutorialZoom) =>
        CenterCameraOn(gridCell.Transform.Position, tutorialZoom);

    /// <summary>Glides there. After a lesson at the harbour the player is back at the view from before.</summary>
    public void CenterCameraOn(Vector3 place, bool tutorialZoom)
    {
        if (view == null)
            return;

        var distance = tutorialZoom ? TutorialDistance : CameraDistance;
        var pose = (StaysWithBarge ? view.Shown : view.Own) with { Distance = distance };
        var aim = Framing(place, pose) with { Distance = distance };
        Rest();
        if (StaysWithBarge)
            view.LeadTo(aim);
        else
            view.FlyTo(aim);
    }

    /// <summary>
    /// Glides to what waits there: clear of panels, so nearer to the middle, and in a narrow window right there, whatever
    /// that costs of the island. After another screen the player finds the view from before.
    /// </summary>
    public void LeadTo(Vector3 place)
    {
        if (view == null)
            return;

        var aim = Framing(place, view.Own) with { Distance = CameraDistance };
        var middle = (aim with { Focus = place }).On(GroundLevel).Focus;
        Rest();
        view.LeadTo(aim with { Focus = Vector3.Lerp(aim.Focus, middle, Window.Width > Window.Height ? 0.5f : 1) });
        isLed = true;
    }

    /// <summary>Glides back to the first view of it, for a player who has lost sight of it.</summary>
    public void ShowIsland()
    {
        Rest();
        view?.FlyTo(view.First);
    }

    /// <summary>
    /// The view that has a place in the middle part of the picture, and around it as much of the island as fits: with a
    /// harbour right in the middle, half of a wide window would be empty sea.
    /// </summary>
    /// <param name="pose">Tells the distance and the side.</param>
    /// <param name="underWords">A guide speaks, whose words cover the lower half of an upright window.</param>
    IslandView Framing(Vector3 place, IslandView pose, bool underWords = false)
    {
        var forward = pose.Rotation * Vector3.Forward;
        var (sin, cos) = (-forward.Y, forward.Flat.Length());
        var (right, ahead) = (pose.Rotation * Vector3.Right, forward.Flat / cos);
        var offCentre = place - (IslandCentre - ahead * FocusBeforeCentre);

        var slope = FocusShare * MathF.Tan(Camera3D!.FieldOfView / 2 * Maths.DegToRad);
        var upright = Window.Width <= Window.Height;
        var upper = upright ? slope * BelowCounters : slope;
        var far = Maths.Clamp(
            Vector3.Dot(offCentre, ahead),
            underWords && upright ? pose.Distance * AboveWords : -Room(slope * pose.Distance / (sin + slope * cos)),
            Room(upper * pose.Distance / (sin - upper * cos) - FocusHeight));
        var side = Room(slope * Window.Width / Window.Height * (pose.Distance + far * cos));
        var focus = place - ahead * far - right * Maths.Clamp(Vector3.Dot(offCentre, right), -side, side);
        return (pose with { Focus = focus }).On(GroundLevel);

        static float Room(float reach) => MathF.Max(0, reach - FocusRadius);
    }

    void StepCamera()
    {
        var own = view!.Own;
        if (!view.Step())
            return;

        // The player has found a view of their own; but who only looks round a lesson's barge is to come back from there.
        (isLed, inactiveTime) = (false, 0);
        if (StaysWithBarge && ScreenPointToGridCellOnly(ScreenCentre) == null)
            view.Own = own;
        if (Mode is InputMode.Idle or InputMode.TrackRewardShip)
            SetLogicMode(InputMode.Inactive);
    }

    /// <summary>Ends what the view does by itself, or that would take the eye away again.</summary>
    void Rest()
    {
        isLed = false;
        if (Mode == InputMode.Idle || (Mode == InputMode.TrackRewardShip && !StaysWithBarge))
            SetLogicMode(InputMode.Inactive);
    }
}
