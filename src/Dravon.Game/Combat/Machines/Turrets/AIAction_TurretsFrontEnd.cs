namespace Dravon;

/// <summary>Lets the rig of a gun search the sky at home.</summary>
public sealed class AIAction_TurretsFrontEnd : MachineAction
{
    const float Far = 1000;

    public float AimTimerMin = 3, AimTimerMax = 7;

    /// <summary>It begins with the aim that it has.</summary>
    public bool Lockfacing;

    /// <summary>Headings in the world.</summary>
    public float FacingMin = 90, FacingMax = 270;

    VehicleWeapon? vehicleWeapon;
    float aimTimer;

    public override string ActionTokenName => "turretsfrontend";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        vehicleWeapon = vehicleWeapon.Alive ?? OwnerBrain.Host.Below<VehicleWeapon>();
        if (Lockfacing)
            FixCurrentAiming();
        else
            vehicleWeapon.Alive?.SetTargetPosition(Towards(Rng.Range(FacingMin, FacingMax), height: 0), forceAiming: true);
        GetNewAimTimer();
    }

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;

    public override void BrainAwakeUpdate()
    {
        if (aimTimer <= 0 || (aimTimer -= Clock.Delta) > 0)
            return;

        GetNewAimTimer();
        GetNewTarget();
    }

    public void FixCurrentAiming()
    {
        vehicleWeapon.Alive?.ClearTargetObject();
        vehicleWeapon.Alive?.FixCurrentAimPosition();
    }

    /// <param name="forcedFacing">From 0 on it is taken at once.</param>
    public void GetNewTarget(float forcedFacing = -1)
    {
        if (vehicleWeapon == null)
            return;

        var facing = forcedFacing >= 0 ? forcedFacing : Rng.Range(FacingMin, FacingMax);
        vehicleWeapon.ClearTargetObject();
        vehicleWeapon.SetTargetPosition(Towards(facing, Rng.Range(0, Far)), forceAiming: forcedFacing >= 0);
    }

    public void GetNewAimTimer() => aimTimer = Rng.Range(AimTimerMin, AimTimerMax);

    public void TrackPlayer()
    {
        if (AIBrainManager.MainPlayer.Alive is { } leader)
            vehicleWeapon.Alive?.SetTargetObject(leader.Transform);
    }

    Vector3 Towards(float facing, float height) =>
        OwnerBrain.Transform.Position + Quaternion.Euler(0, facing, 0) * new Vector3(0, height, Far);
}
