namespace Dravon;

/// <summary>Makes a gun a target, and lets it wobble and flash when it is hit.</summary>
public sealed class AIAction_TurretHit : MachineAction
{
    TurretController? turretSetup;
    VehicleWeapon? vehicleWeapon;
    TintChildMaterials? hitTint;

    public override string ActionTokenName => "turrethit";

    TintChildMaterials? HitTint => hitTint = hitTint.Alive ?? OwnerBrain.Host.Below<TintChildMaterials>();

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (turretSetup, vehicleWeapon) = (OwnerBrain.Host.Below<TurretController>(), OwnerBrain.Host.Below<VehicleWeapon>());
        OwnerBrain.NormaliseCalcFrom = AIBrain.NormalisedCalc.FromFeet;
        OwnerBrain.AddTargetMarker(
            TargetMarker.TargetType.EnemyTurret, assignBuilding: false, forceActive: true, forceNewType: false);
    }

    public override void LateInit() => HitTint.Alive?.IsActiveTarget = true;

    public override bool ActionProcessHit(HitInfo hitInfo)
    {
        if (turretSetup != null)
            turretSetup.ApplyHit();
        else
            vehicleWeapon.Alive?.ApplyHit();

        if (HitTint != null && hitInfo.AttackerIsPlayer())
        {
            HitTint.FlashMe(TintChildMaterials.SoftFlash);
            Audio.Post("Bullet_Impact/Metal", OwnerBrain.Host);
        }

        return false;
    }
}
