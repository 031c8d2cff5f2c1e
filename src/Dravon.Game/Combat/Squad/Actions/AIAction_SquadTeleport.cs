namespace Dravon;

/// <summary>A swap: the member who was active blinks out, and the new one blinks in on the same spot.</summary>
public sealed class AIAction_SquadTeleport : AIAction_SquadMember
{
    public enum TeleportState
    {
        None = -1,
        TeleportingIN,
        TeleportingOUT,
    }

    const float BlinkSeconds = 0.125f;

    // What the two members hand each other; either may have its step first.
    static Vector3 swapPosition;
    static DamageElement? damageElementTarget;
    static SceneObject? teleportObj;
    static bool teleportFromDeath;

    /// <summary>Seconds without damage for a member who takes a fallen one's place.</summary>
    public float IT = 1.5f;

    float teleportTimer;

    public TeleportState State { get; private set; } = TeleportState.None;

    public override string ActionTokenName => "squadteleport";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (damageElementTarget, teleportObj, teleportFromDeath) = (null, null, false);
    }

    public override int EvaluateWeight()
    {
        // One who has only just been called still stands where he was parked.
        if (State == TeleportState.None && IsActiveSquadMember() && OwnerBrain.IAmActive)
            swapPosition = OwnerBrain.Transform.Position;
        return ActionWeights.BACKGROUND;
    }

    public override void OnNewCoverPoint(BuildingController buildingController)
    {
        // Those who wait are switched off now, perhaps in the middle of a blink or before their first.
        (State, OwnerBrain.IAmActive) = (TeleportState.None, IsActiveSquadMember());
        OwnerBrain.SetRender(bRender: true, bForce: false);
    }

    public override void BrainAwakeLateUpdate()
    {
        var isActive = IsActiveSquadMember();
        if (OwnerBrain.IAmActive && isActive && teleportObj != null && teleportObj.ActiveInHierarchy)
            teleportObj.Transform.Position = OwnerBrain.Transform.Position;

        if (State != TeleportState.None)
            Blink();
        else if (OwnerBrain.IAmActive && !isActive && ActiveBuilding != null)
            Activate_TeleportOut();
        else if (!OwnerBrain.IAmActive && isActive)
            Activate_TeleportIn();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()}\ntel? {State}\ntimer {teleportTimer}\niAmActive{OwnerBrain.IAmActive}";

    void Activate_TeleportOut()
    {
        teleportFromDeath = !IsAliveSquadMember();
        swapPosition = OwnerBrain.Transform.Position;
        (State, teleportTimer) = (TeleportState.TeleportingOUT, BlinkSeconds);
        StopFiringWeapons();
    }

    void Activate_TeleportIn()
    {
        damageElementTarget = OwnerBrain.Element;
        (State, teleportTimer) = (TeleportState.TeleportingIN, BlinkSeconds);
        MissionManager.Instance.Mission_sqdused[SquadIndex]++;
        Squad.SetSlowMoAllowed(false);
    }

    void Blink()
    {
        StopFiringWeapons();
        StopStrafeAnimations();
        var over = teleportTimer <= 0;
        teleportTimer -= Clock.Delta;
        if (State == TeleportState.TeleportingOUT)
            TeleportingOUT(over);
        else
            TeleportingIN(over);
        if (over)
            State = TeleportState.None;
    }

    void TeleportingOUT(bool over)
    {
        if (damageElementTarget is { } element)
            (teleportObj, damageElementTarget) = (OwnerBrain.ShowEffect("VFXSquadSwap", element), null);
        if (!over)
            return;

        OwnerBrain.IAmActive = false;
        PositionOffscreen();
    }

    void PositionOffscreen()
    {
        if (ActiveBuilding.Alive?.SquadPositioner.Alive?.Transform.Alive is { } stand)
            OwnerBrain.Transform.Position = stand.Position - stand.Forward * 30;
        OwnerBrain.Host.Active = IsActiveSquadMember(); // he may have been called back meanwhile
    }

    void TeleportingIN(bool over)
    {
        if (teleportFromDeath && OwnerBrain.FindAIAction("squadhit") is AIAction_SquadHit hit)
            (hit.T, teleportFromDeath) = (IT, false);
        Squad.SetSlowMoAllowed(over);
        if (!over)
            return;

        OwnerBrain.IAmActive = true;
        OwnerBrain.Transform.Position = swapPosition;
    }
}
