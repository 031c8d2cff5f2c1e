namespace Dravon;

/// <summary>Once the player has touched a fight, time slows whenever he lets go, and the squad's cards open.</summary>
public sealed class AIAction_SquadSlowMo : AIAction_SquadMember
{
    /// <summary>Whether he has touched it since a swap or a skill gave it back its full speed.</summary>
    static bool pressedAtFullSpeed;

    int intermittentUpdate;
    bool doPositionHUDUpdate;
    Vector3? lastHUDPosition;

    static AIAction_SquadSlowMo() => GameLoop.OnReset(ForgetPresses);

    public static bool PressedThisCoverPoint { get; private set; }

    public override string ActionTokenName => "squadslowmo";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (intermittentUpdate, lastHUDPosition) = (0, null);
        HUD_UI2D.ForceSlowMoOff(false);
    }

    public override void OnNewCoverPoint(BuildingController buildingController) => ForgetPresses();

    public override int EvaluateWeight()
    {
        if (!Squad.IsSquadDead(false))
        {
            if (!IsActiveSquadMember())
                return 0;
            if (MaySlowDown())
                return ActionWeights.BACKGROUND;
        }

        UpdateSlowMotionSettings(toSlowMo: false);
        return 0;
    }

    public override void BrainAwakeUpdate() => UpdateSlowMotionSettings(toSlowMo: true);

    public override void BrainLateUpdate()
    {
        if (doPositionHUDUpdate)
            UpdateSquadHUDPositionForcedUpdate();
        else
            lastHUDPosition = null; // until then they may open beside another member, or below other boosts
        doPositionHUDUpdate = false;
    }

    public override string ActionStatus() => $"{BasicStatus()}\n{Clock.Scale}";

    static void ForgetPresses() => PressedThisCoverPoint = pressedAtFullSpeed = false;

    bool MaySlowDown()
    {
        if (OwnerBrain.IsDead || CameraTravels || !Squad.GetSlowMoAllowed()
            || Mode != DravonGameController.GameMode.SectionPlay)
            return false;

        if (HUD_UI2D.ForceFullSpeed())
        {
            PressedThisCoverPoint = false;
            pressedAtFullSpeed |= AIBrain.Press(0);
            return false;
        }

        PressedThisCoverPoint |= pressedAtFullSpeed;
        pressedAtFullSpeed = false;
        return !IsBuildingBeingDestroyed() && !AIBrain.MechDefeated;
    }

    void UpdateSlowMotionSettings(bool toSlowMo)
    {
        var (held, learning) = (AIBrain.Press(0), HUD_UI2D.OnBoardingLevel == 1);
        if (toSlowMo || learning)
            PressedThisCoverPoint |= held;

        doPositionHUDUpdate = toSlowMo && PressedThisCoverPoint && (!held || HUD_UI2D.ButtonBeingPressed());
        HUD_UI2D.SetSlowMotion(doPositionHUDUpdate);
        if (doPositionHUDUpdate || !learning || --intermittentUpdate >= 0)
            return;

        intermittentUpdate = 1;
        if (PlaceFromTop() is { } place)
            HUD_UI2D.SetSquadSelectScreenPosition(place.X, place.Y);
    }

    void UpdateSquadHUDPositionForcedUpdate()
    {
        if (PlaceFromTop() is not { } place || place == lastHUDPosition || HUD_UI2D.Registered.Alive is not { } hud)
            return;

        // The cards are kept inside the picture by their size, which is known only after a layout.
        hud.ForceUpdate();
        hud.SetSquadHUDPosition(place.X, place.Y);
        hud.ForceUpdate();
        lastHUDPosition = place;
    }

    /// <summary>The member's pixels as the HUD counts them.</summary>
    Vector3? PlaceFromTop() =>
        CameraManager.GetMainCamera().Alive?.WorldToScreen(OwnerBrain.Transform.Position) is { } pixel
        ? pixel with { Y = Window.Height - pixel.Y }
        : null;
}
