using AliveState = Dravon.DravonGameController.AliveState;

namespace Dravon;

/// <summary>Blows a beaten gun up and takes it out of play.</summary>
public sealed class AIAction_TurretDeath : MachineAction
{
    /// <summary>It leaves its rubble.</summary>
    public bool Debris = true;

    bool hasDied;

    public override string ActionTokenName => "turretdeath";

    bool Waits => OwnerBrain.AliveState == AliveState.FrontEnd
        || (OwnerBrain.AliveState == AliveState.Inactive && OwnerBrain.OwnerBuilding.Alive?.IsBuildingDead() != true);

    public override int EvaluateWeight()
    {
        Show();
        if (!OwnerBrain.IsDead || Waits)
            return 0;

        if (!hasDied)
            Die();
        return ActionWeights.DEATH;
    }

    void Die()
    {
        hasDied = true;
        Fighter.Alive?.SignalActionSceneOnDeath();
        if (OwnerBrain.OwnerBuilding.Alive is { } building)
        {
            building.OnEnemyDeath(Fighter);
            MissionManager.Instance.RegisterEnemyKill();
        }

        Fighter.Alive?.GetWeaponProjectile().Alive?.EnemyFireReallyEnd();
        if (OwnerBrain.Host.Below<TurretController>().Alive is { } turret)
            turret.CreateDestroyedVFX(Debris, NodeBuilding);
        else
            OwnerBrain.Host.Below<VehicleWeapon>().Alive?.CreateDestroyedVFX(Debris, NodeBuilding);

        OwnerBrain.HandleRemoval();
        Health.Alive?.ClearHealthBar();
    }
}
