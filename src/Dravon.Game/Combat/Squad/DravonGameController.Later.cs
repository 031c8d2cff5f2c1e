namespace Dravon;

public sealed partial class DravonGameController
{
    public enum AliveState
    {
        Unset = -1,
        Inactive,
        Attack_Wall,
        Attack,
        FrontEnd,
    }

    // Later: tells by the brain's building and the route whether it may fight.
    public AliveState GetAIBrainAliveState(AIBrain? brain) => AliveState.Attack;

    // Later: offers the marker of the building under attack.
    public void GetBestBuildingTarget(SceneObject sourceObj, ref TargetMarker? newTarget, ref float newTargetScore)
    {
    }
}

public sealed partial class SquadController
{
    public EasingFunctions.EaseType CrouchToStandBlendType = EasingFunctions.EaseType.ExpoEaseInOut;
    public float CrouchToStandBlendTime = 0.3f;
}

/// <summary>What a member's fire mode remembers from step to step.</summary>
public sealed class SquadFiring
{
    public bool Active, CanOverrideAnims, CanCrouch, WasActive;

    public void Initialise() => Active = CanOverrideAnims = CanCrouch = WasActive = false;
}
