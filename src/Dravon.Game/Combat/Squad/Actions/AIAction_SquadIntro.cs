namespace Dravon;

/// <summary>Keeps a member still until the landing is over, and hidden until it says "activate".</summary>
public sealed class AIAction_SquadIntro : AIAction
{
    bool foundProxyMode;

    public override string ActionTokenName => "squadintro";

    public override bool RemoveActionOnDeactivate() => true;

    public override void PostWeaponAdd() => OwnerBrain.SetRender(bRender: false, bForce: false);

    public override int EvaluateWeight()
    {
        var landing = CameraManager.GetMode() == CameraManager.CameraMode.Proxy;
        foundProxyMode |= landing;
        return !RemoveMeFromBrain && (landing || !foundProxyMode) ? ActionWeights.INTRO : ActionWeights.NEVER;
    }

    /// <summary>One who has missed the landing would stand frozen for the whole raid.</summary>
    public override void OnNewCoverPoint(BuildingController buildingController) => RemoveMeFromBrain = true;

    public override void OnAnimEvent_AIBrainHandler(string s)
    {
        if (s == "activate")
            OwnerBrain.SetRender(bRender: true, bForce: false);
    }
}

/// <summary>
/// Freezes all members but the active one. It stops swaps too, so never put it beside "squadteleport".
/// </summary>
public sealed class AIAction_SquadInactive : AIAction_SquadMember
{
    public override string ActionTokenName => "squadinactive";

    public override int EvaluateWeight() =>
        OwnerBrain.IsDead || (IsAliveSquadMember() && IsActiveSquadMember()) ? 0 : ActionWeights.FORCE_ACTIVE_NO_OTHERS;

    public override void BrainAwakeUpdate()
    {
        StopFiringWeapons();
        StopStrafeAnimations();
    }
}
