namespace Dravon;

// Where the camera goes by itself: in from the sea, round the island while nobody plays, along with a barge.
public sealed partial class UIGame
{
    const float OrbitRadius = 80, OrbitRadiansPerSecond = 0.2f;
    const float ReleaseDelay = 0.2f;
    const float TrackRewardShipDist = 40, LessonShipDist = 70;

    static readonly Vector3 IntroFrom = new(6.73f, 200, -300), IntroTo = new(6.73f, 120, -220);
    static readonly Quaternion TrackRewardShipRot = Quaternion.Euler(45, 0, 0);

    /// <summary>The share of the way that is left after one step of the usual length, when a lesson begins or ends.</summary>
    const float FocusFollow = 0.95f;

    static readonly HarbourController.HarbourID[] Harbours =
        [HarbourController.HarbourID.Pvp, HarbourController.HarbourID.Rbase, HarbourController.HarbourID.SeaMines];

    public float IdleTimeout = 20;

    int introTweenID = NoTween;
    float inactiveTime, idleWaitReleaseTimeout;
    bool idleWaitRelease;

    /// <summary>0 at the saved pose, 1 in full flight.</summary>
    float interpValue;

    /// <summary>Where the player had the camera before it was stopped in a flight, or left at a barge by a lesson.</summary>
    (Vector3 Position, Quaternion Rotation)? wayBack;

    (Vector3 Position, Quaternion Rotation) returnFrom;
    Vector2 lastPointer;

    bool checkForTrackRewardShip, trackRewardShipCameraCut;
    HarbourController.HarbourID trackRewardShipHarbour = HarbourController.HarbourID.Unused;
    int trackRewardShipDock = -1;

    /// <summary>From the barge to the camera; null until it has looked.</summary>
    Vector3? shipView;

    static bool BargeLesson => Lesson.BargesFull.IsCurrent || Lesson.CollectBarge.IsCurrent;

    static bool LootLesson => Lesson.CollectLoot.IsCurrent;

    /// <summary>The hand is about to point at it.</summary>
    static bool StaysWithBarge => LootLesson || BargeLesson;

    bool LooksAtSea => ScreenPointToGridCellOnly(ScreenCentre) == null;

    public static void TrackBargesFull() => Instance.Alive?.SetLogicMode(InputMode.TrackRewardShip);

    /// <summary>Has the camera follow a barge, if one is sailing in when the player next leaves it alone.</summary>
    /// <param name="cameraCut">Jump there instead of flying.</param>
    public void SetCheckForTrackRewardShip(bool cameraCut) =>
        (checkForTrackRewardShip, trackRewardShipCameraCut) = (true, cameraCut);

    public static bool CanTrackRewardShip(out HarbourController.HarbourID harbourID, out int dockIndex)
    {
        (harbourID, dockIndex) = (HarbourController.HarbourID.Unused, -1);
        if (MapEditorManager.Instance.IsRevealingSegment || (TutorialDialog.IsActiveCheap() && !LootLesson))
            return false;

        foreach (var id in Harbours)
        {
            if (Builder.GetHarbourController(id).Alive is { CanCameraTrack: true } harbour
                && harbour.GetBargeSailingIn() is var dock and >= 0)
            {
                (harbourID, dockIndex) = (id, dock);
                return true;
            }
        }

        return false;
    }

    void UpdateIntro()
    {
        if (introTweenID != NoTween)
            return;

        Eye.Position = IntroFrom;
        introTweenID = Tween.Move(Camera3D!.Host, IntroTo, 1.5f)
            .Ease(Ease.OutExpo)
            .Delay(0.1f)
            .Then(() => SetLogicMode(InputMode.Inactive))
            .Id;
    }

    void BeginIdle(int previousMode) => TakeOff(cut: false);

    void UpdateIdle()
    {
        // Begun anew with each round: after days of it, the time could no longer grow by single steps.
        var orbiting = (inactiveTime + Clock.Delta - IdleTimeout) % (MathF.Tau / OrbitRadiansPerSecond);
        inactiveTime = IdleTimeout + orbiting;
        var turned = orbiting * OrbitRadiansPerSecond * Maths.RadToDeg;
        var rotation = Quaternion.Euler(MaxCameraDistanceAngle, -turned, 0);
        FlyTowards((IslandCentre with { Y = GroundLevel }) - rotation * Vector3.Forward * OrbitRadius, rotation);

        var active = PointerMoves() || TouchCount() > 0;
        if (TouchCount() == 0 && idleWaitRelease)
            ReturnWhenSettled();
        else if (active && !idleWaitRelease)
            (idleWaitRelease, idleWaitReleaseTimeout) = (true, 0);
    }

    void CheckForRewardShip()
    {
        if (!checkForTrackRewardShip || Mode is not (InputMode.Inactive or InputMode.Idle))
            return;

        checkForTrackRewardShip = false;
        if (CanTrackRewardShip(out trackRewardShipHarbour, out trackRewardShipDock))
            SetLogicMode(InputMode.TrackRewardShip);
    }

    void BeginTrackRewardShip(int previousMode)
    {
        shipView = null;
        TakeOff(trackRewardShipCameraCut);
    }

    void UpdateTrackRewardShip()
    {
        inactiveTime += Clock.Delta;
        var barge = TrackedBarge();
        Vector3? place = barge.Alive is { } ship ? ViewOf(ship.Transform.Position) : null;
        if (place != null)
            FlyTowards(place.Value, TrackRewardShipRot);

        if (idleWaitRelease)
        {
            ReturnWhenSettled();
            return;
        }

        if (barge.Alive?.GetMode() == UIRewardBarge.Mode.SailIn && (TouchCount() == 0 || StaysWithBarge))
            return;

        (idleWaitRelease, idleWaitReleaseTimeout) = (true, 0);
        if (place == null || !StaysWithBarge)
            return;

        wayBack ??= (restoreCameraPosition, restoreCameraRotation);
        (restoreCameraPosition, restoreCameraRotation) = (place.Value, TrackRewardShipRot);
    }

    void BeginReturn()
    {
        returnFrom = (Eye.Position, Eye.Rotation);
        CameraPush(force: true);
        (restoreCameraPosition, restoreCameraRotation) = wayBack ?? returnFrom;
        (wayBack, interpValue) = (null, 1);
        BlendTo(0).Then(() => SetLogicMode(InputMode.Inactive));
    }

    void UpdateReturn() => FlyTowards(returnFrom.Position, returnFrom.Rotation);

    /// <summary>What the player touches must be what they see, so the camera stays until they have let go.</summary>
    void HaltFlight()
    {
        var (position, rotation) = (Eye.Position, Eye.Rotation);
        var back = wayBack ?? (restoreCameraPosition, restoreCameraRotation);
        SetLogicMode(InputMode.Inactive);
        (Eye.Position, Eye.Rotation) = (position, rotation);
        wayBack = back;
    }

    /// <summary>Whether it has moved since the last time of asking: there is a player at work.</summary>
    bool PointerMoves()
    {
        var moved = Input.Mouse != lastPointer;
        lastPointer = Input.Mouse;
        return moved;
    }

    /// <summary>From where the camera sees a barge; in a lesson also where on the island it lies.</summary>
    Vector3 ViewOf(Vector3 barge)
    {
        var distance = StaysWithBarge ? LessonShipDist : TrackRewardShipDist;
        var wanted = FocusFor(barge, TrackRewardShipRot, distance, underWords: TutorialDialog.IsActiveCheap())
            - TrackRewardShipRot * Vector3.Forward * distance - barge;
        shipView = Vector3.Lerp(wanted, shipView ?? wanted, Smoothing(FocusFollow));
        return barge + shipView.Value;
    }

    UIRewardBarge? TrackedBarge()
    {
        if (!StaysWithBarge)
            return Builder.GetHarbourController(trackRewardShipHarbour).Alive?.GetRewardBarge(trackRewardShipDock);

        var collect = Lesson.CollectBarge.IsCurrent;
        return TutorialDialog.GetLootBarge(collect).Alive?.Below<UIRewardBarge>();
    }

    void TakeOff(bool cut)
    {
        CameraPush(force: false);
        idleWaitRelease = false;
        interpValue = cut ? 1 : 0;
        if (!cut)
            BlendTo(1);
    }

    void Land(int nextMode)
    {
        Tween.CancelAll(Host); // a way back that was cut short would end whatever mode has come since
        CameraPop();
    }

    void FlyTowards(Vector3 position, Quaternion rotation)
    {
        Eye.Position = Vector3.Lerp(restoreCameraPosition, position, interpValue);
        Eye.Rotation = Quaternion.Slerp(restoreCameraRotation, rotation, interpValue);
    }

    void ReturnWhenSettled()
    {
        idleWaitReleaseTimeout += Clock.Delta;
        if (idleWaitReleaseTimeout <= ReleaseDelay || interpValue != 1 || Tween.AnyOn(Host))
            return;

        if (HomeScreen is not ({ TransitionInActive: true } or { TransitionOutActive: true }))
            BlendTo(0).Then(() => SetLogicMode(InputMode.Inactive));
    }

    Tween BlendTo(float end) =>
        Tween.Value(Host, interpValue, end, FlightSeconds, share => interpValue = share).Ease(Ease.OutCubic);
}
