namespace Dravon;

// Where the camera goes by itself: round the island while nobody plays, along with a barge, and back.
public sealed partial class UIGame
{
    const float OrbitPitch = 45, OrbitDistance = 80, OrbitDegreesPerSecond = 11.5f;
    const float BargeDistance = 40, LessonBargeDistance = 70;

    static readonly HarbourController.HarbourID[] Harbours =
        [HarbourController.HarbourID.Pvp, HarbourController.HarbourID.Rbase, HarbourController.HarbourID.SeaMines];

    public float IdleTimeout = 20;

    float inactiveTime;
    Vector2 lastPointer;

    bool checkForTrackRewardShip, trackRewardShipCameraCut;
    HarbourController.HarbourID trackRewardShipHarbour = HarbourController.HarbourID.Unused;
    int trackRewardShipDock = -1;

    /// <summary>What decides how the barge is seen. When it changes, the eye flies to its new place.</summary>
    (bool Stays, bool UnderWords) bargeLesson;

    /// <summary>Nobody moves the view: it circles the island, follows a barge, or glides somewhere.</summary>
    public bool MovesByItself => Mode is InputMode.Idle or InputMode.TrackRewardShip || view is { IsFlying: true };

    static bool BargeLesson => Lesson.BargesFull.IsCurrent || Lesson.CollectBarge.IsCurrent;

    static bool LootLesson => Lesson.CollectLoot.IsCurrent;

    /// <summary>The hand is about to point at it.</summary>
    static bool StaysWithBarge => LootLesson || BargeLesson;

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

    void UpdateInactive()
    {
        if (UIRoot.IsModalActive() || UIRoot.IsAnyFloating() || HandMoves())
            inactiveTime = 0;
        else if (view is { IsAway: true } && !isLed && !StaysWithBarge && !TutorialDialog.IsActiveCheap())
            FlyHome();
        else if (!AwaitsAnswer() && (inactiveTime += Clock.Delta) > IdleTimeout)
            SetLogicMode(InputMode.Idle);
    }

    void FlyHome()
    {
        if (!view!.IsFlying)
            view.FlyHome();
    }

    /// <summary>The player may think as long as they like: the next click must still find what they looked at.</summary>
    bool AwaitsAnswer() =>
        MapEditorManager.LayoutEditorOpen || IsPlacingBuilding || IsAnythingSelected() || UITutorialArrow.IsActive();

    void UpdateIdle()
    {
        if (HandMoves())
        {
            SetLogicMode(InputMode.Inactive);
            FlyHome();
            return;
        }

        // Begun anew with each round: after days of it, the time could no longer grow by single steps.
        var orbiting = (inactiveTime + Clock.Delta - IdleTimeout) % (360 / OrbitDegreesPerSecond);
        inactiveTime = IdleTimeout + orbiting;
        view!.Follow(new(
            IslandCentre with { Y = GroundLevel }, OrbitDistance, OrbitPitch,
            view.Own.Yaw - orbiting * OrbitDegreesPerSecond));
    }

    void CheckForRewardShip()
    {
        if (!checkForTrackRewardShip || Mode is not (InputMode.Inactive or InputMode.Idle))
            return;

        checkForTrackRewardShip = false;
        if (CanTrackRewardShip(out trackRewardShipHarbour, out trackRewardShipDock))
            SetLogicMode(InputMode.TrackRewardShip);
    }

    void UpdateTrackRewardShip()
    {
        var barge = TrackedBarge();
        if (barge != null)
            ShowBarge(barge.Transform.Position);

        var sails = barge.Alive?.GetMode() == UIRewardBarge.Mode.SailIn;
        if (StaysWithBarge ? !sails && !view!.IsFlying : !sails || TouchCount() > 0)
            SetLogicMode(InputMode.Inactive);
    }

    /// <summary>In a lesson also where on the island it lies.</summary>
    void ShowBarge(Vector3 barge)
    {
        var lesson = (StaysWithBarge, TutorialDialog.IsActiveCheap());
        if (lesson != bargeLesson)
            view!.Halt();
        bargeLesson = lesson;
        var from = new IslandView(barge, StaysWithBarge ? LessonBargeDistance : BargeDistance, OrbitPitch, Yaw: 0);
        view!.Follow(Framing(barge, from, underWords: bargeLesson.UnderWords), trackRewardShipCameraCut);
        trackRewardShipCameraCut = false;
    }

    /// <summary>There is a player at work: something is pressed, or the pointer has moved since the last time of asking.</summary>
    bool HandMoves()
    {
        var moves = Input.Mouse != lastPointer || InputManager.TouchActive(0) || Input.Held(MouseButton.Right);
        lastPointer = Input.Mouse;
        return moves;
    }

    UIRewardBarge? TrackedBarge()
    {
        if (!StaysWithBarge)
            return Builder.GetHarbourController(trackRewardShipHarbour).Alive?.GetRewardBarge(trackRewardShipDock);

        var collect = Lesson.CollectBarge.IsCurrent;
        return TutorialDialog.GetLootBarge(collect).Alive?.Below<UIRewardBarge>();
    }
}
