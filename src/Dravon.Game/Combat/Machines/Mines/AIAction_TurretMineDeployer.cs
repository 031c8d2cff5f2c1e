/*
 * Tries in each update to fire the turret's weapon, and stops for good after one shot. The shot
 * waits until the shooter camera has finished blending, the building lets the turret fire and the
 * fighter has a live weapon. A turret without a building is not held back by that check.
 */
namespace Dravon;

/// <summary>Fires a turret's first weapon once, when the fight begins: its shot is a field of mines.</summary>
public sealed class AIAction_TurretMineDeployer : MachineAction
{
    bool hasDeployed;

    public override string ActionTokenName => "turretminedeployer";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        OwnerBrain.NormaliseCalcFrom = AIBrain.NormalisedCalc.FromFeet;
    }

    public override int EvaluateWeight() => ActionWeights.BACKGROUND;

    public override void BrainAwakeUpdate()
    {
        if (hasDeployed || CameraManager.GetMode() != CameraManager.CameraMode.Shooter
            || CameraManager.Instance.IsBlendingBetweenModes()
            || OwnerBrain.OwnerBuilding.Alive?.TurretCanFire() == false
            || Fighter.Alive?.GetWeaponProjectile().Alive is not { } weapon)
            return;

        hasDeployed = true;
        // Subscribed before the shot, so that the projectile which FireSingle creates reaches the
        // callback.
        weapon.OnCreateProjectile += ProjectileCreatedCallback;
        weapon.FireSingle(Vector3.Zero);
        OwnerBrain.OwnerBuilding.Alive?.OnTurretFire();
    }

    public override string ActionStatus() => $"{BasicStatus()} ";

    /// <summary>The spawn node chooses the look of the field.</summary>
    void ProjectileCreatedCallback(Projectile projectile, WeaponProjectile firer)
    {
        // With any other kind of spawn node the field keeps its look.
        if (OwnerBrain.SpawnNode.Alive is EnemyBrainSpawn node)
            projectile.Host.Below<ActivateByLevel>().Alive?.SetActivationLevel(node.SpawnIndex);
    }
}
