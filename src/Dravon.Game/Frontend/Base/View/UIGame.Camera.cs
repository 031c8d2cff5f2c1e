namespace Dravon;

// The camera's pose: kept for each island, held within bounds, saved for flights that come back.
public sealed partial class UIGame
{
    const int NoTween = -1;
    const float DefaultMaxDistance = 120, TutorialDistance = 70;
    const float FlightSeconds = 0.75f;
    const float LowestCameraHeight = 58.9f;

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

    /// <summary>The height that counts as ground where no cell lies under a finger.</summary>
    public float GroundLevel = 46.5f;

    /// <summary>
    /// How far the middle of the picture may stray from the island's centre: as far as the harbours, from where an upright
    /// window still shows the shore.
    /// </summary>
    public float MaxCameraPanRadius = 52;

    public float MaxCameraDistanceAngle = 45;
    public float MinCameraDistance = 30;

    readonly Dictionary<string, CameraData> cameraDataMap = [];
    string currentCameraContext = "";
    int moveTweenID = NoTween;
    Vector3 restoreCameraPosition;
    Quaternion restoreCameraRotation = Quaternion.Identity;
    float restoreCameraFOV;
    bool hasRestoreCamera;

    /// <summary>A badge has led the camera away from the view that the player is to find again.</summary>
    bool isLed;

    [Runtime] public Camera? Camera3D { get; set; }

    [Runtime]
    public float CameraDistance
    {
        get => Context?.CameraDistance ?? DefaultMaxDistance;
        set => Context?.CameraDistance = value;
    }

    public float MaxCameraDistance => Context?.MaxCameraDistance ?? DefaultMaxDistance;

    CameraData? Context => cameraDataMap.GetValueOrDefault(currentCameraContext);

    Transform Eye => Camera3D!.Transform;

    /// <summary>The pose counts only for an island not seen before; others are shown as the player left them.</summary>
    public void SetCameraContext(
        string ctx, Camera camera, Vector3 pos, Quaternion rot, float maxDistance = DefaultMaxDistance)
    {
        if (!cameraDataMap.TryGetValue(ctx, out var data))
        {
            // As far as it really is from the ground, or the first glide to a cell would also zoom out.
            var reach = DistanceFromGround(pos, rot);
            cameraDataMap[ctx] = data = new CameraData(maxDistance, MaxCameraDistanceAngle, pos, rot);
            if (reach > MinCameraDistance && reach < maxDistance)
                data.CameraDistance = reach;
        }

        (currentCameraContext, Camera3D, isLed) = (ctx, camera, false);
        (Eye.Position, Eye.Rotation) = (data.CameraPosition, data.CameraRotation);
    }

    public void UpdateCameraContext(string ctx)
    {
        if (!hasRestoreCamera && !isLed && Camera3D != null)
            cameraDataMap.GetValueOrDefault(ctx)?.Refresh(
                wayBack?.Position ?? Eye.Position, wayBack?.Rotation ?? Eye.Rotation);
    }

    /// <param name="force">Also replace a pose that is saved already.</param>
    public void CameraPush(bool force)
    {
        if (Camera3D == null || (hasRestoreCamera && !force))
            return;

        (restoreCameraPosition, restoreCameraRotation) = (Eye.Position, Eye.Rotation);
        restoreCameraFOV = Camera3D.FieldOfView;
        hasRestoreCamera = true;
    }

    public void CameraPop()
    {
        if (Camera3D == null || !hasRestoreCamera)
            return;

        (Eye.Position, Eye.Rotation) = (restoreCameraPosition, restoreCameraRotation);
        Camera3D.FieldOfView = restoreCameraFOV;
        hasRestoreCamera = false;
    }

    /// <summary>Whether that place is in the picture, and above the strip at its bottom.</summary>
    public bool Shows(Vector3 place) =>
        Camera3D.Alive?.WorldToViewport(place) is { X: > 0 and < 1, Y: > 0.1f and < 1, Z: > 0 };

    /// <summary>Glides there, until the next touch.</summary>
    public void CenterCameraOnGridCell(GridCell gridCell, bool tutorialZoom) =>
        CenterCameraOn(gridCell.Transform.Position, tutorialZoom);

    /// <summary>Glides to what waits there. After another screen the player finds the view from before.</summary>
    public void LeadTo(Vector3 place)
    {
        CenterCameraOn(place, tutorialZoom: false, clearOfPanels: true);
        isLed = true;
    }

    /// <inheritdoc cref="CenterCameraOnGridCell"/>
    /// <param name="clearOfPanels">
    /// Nearer to the middle, and in a narrow window right there, whatever that costs of the island.
    /// </param>
    public void CenterCameraOn(Vector3 place, bool tutorialZoom, bool clearOfPanels = false)
    {
        if (Camera3D == null)
            return;
        if (tutorialZoom)
            CameraDistance = TutorialDistance;

        if (StaysWithBarge)
            wayBack ??= (Eye.Position, Eye.Rotation);
        var focus = FocusFor(place, Eye.Rotation, CameraDistance);
        if (clearOfPanels)
            focus = Vector3.Lerp(focus, place, Window.Width > Window.Height ? 0.5f : 1);
        Glide(focus - Eye.Forward * CameraDistance, Eye.Rotation);
    }

    /// <summary>Glides back to the first view of it, for a player who has lost sight of it.</summary>
    public void ShowIsland()
    {
        if (Camera3D == null || Context is not { } island)
            return;

        var (position, rotation) = (island.FirstPosition, island.FirstRotation);
        CameraDistance = WithinZoom(DistanceFromGround(position, rotation));
        Glide(position, rotation);
    }

    /// <summary>
    /// What to look at to have a place in the middle part of the picture, and around it as much of the island as fits:
    /// with a harbour right in the middle, half of a wide window would be empty sea.
    /// </summary>
    /// <param name="underWords">A guide speaks, whose words cover the lower half of an upright window.</param>
    Vector3 FocusFor(Vector3 place, Quaternion rotation, float distance, bool underWords = false)
    {
        var forward = rotation * Vector3.Forward;
        var (sin, cos) = (-forward.Y, forward.Flat.Length());
        var (right, ahead) = (rotation * Vector3.Right, forward.Flat / cos);
        var offCentre = place - (IslandCentre - ahead * FocusBeforeCentre);

        var slope = FocusShare * MathF.Tan(Camera3D!.FieldOfView / 2 * Maths.DegToRad);
        var upright = Window.Width <= Window.Height;
        var upper = upright ? slope * BelowCounters : slope;
        var far = Maths.Clamp(
            Vector3.Dot(offCentre, ahead),
            underWords && upright ? distance * AboveWords : -Room(slope * distance / (sin + slope * cos)),
            Room(upper * distance / (sin - upper * cos) - FocusHeight));
        var side = Room(slope * Window.Width / Window.Height * (distance + far * cos));
        return place - ahead * far - right * Maths.Clamp(Vector3.Dot(offCentre, right), -side, side);

        static float Room(float reach) => MathF.Max(0, reach - FocusRadius);
    }

    void Glide(Vector3 position, Quaternion rotation)
    {
        // A flight of its own would take the camera back to where the player had left it.
        if (MovesByItself && !StaysWithBarge)
        {
            HaltFlight();
            wayBack = null;
        }

        isLed = false;
        var (fromPosition, fromRotation) = (Eye.Position, Eye.Rotation);
        CancelTween(ref moveTweenID);
        moveTweenID = Tween.Value(
                Camera3D!.Host, 0f, 1f, FlightSeconds,
                share =>
                {
                    Eye.Position = Vector3.Lerp(fromPosition, position, share);
                    Eye.Rotation = Quaternion.Slerp(fromRotation, rotation, share);
                })
            .Ease(Ease.OutCubic)
            .Id;
    }

    float DistanceFromGround(Vector3 position, Quaternion rotation) =>
        (GroundLevel - position.Y) / (rotation * Vector3.Forward).Y;

    void LimitCamera()
    {
        if (Eye.Position.Y < LowestCameraHeight)
            Eye.Position = Eye.Position with { Y = LowestCameraHeight };

        if (!ScreenPointToTargetPlanePosition(ScreenCentre, IslandCentre.Y, out var middle))
            return;

        var stray = middle - IslandCentre;
        var excess = stray.Length() - MaxCameraPanRadius;
        if (excess > 0)
            Eye.Position -= stray.Normalized * excess;
    }

    static void CancelTween(ref int id)
    {
        Tween.ById(id)?.Cancel();
        id = NoTween;
    }
}
