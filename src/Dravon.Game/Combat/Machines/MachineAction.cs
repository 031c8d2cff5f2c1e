namespace Dravon;

/// <summary>What the actions of machines ask about their brain.</summary>
public abstract class MachineAction : AIAction
{
    protected static bool FightIsOn => DravonGameController.Instance.GetMode() == DravonGameController.GameMode.SectionPlay;

    /// <summary>The squad attacks its building now, and it still stands.</summary>
    protected bool IsFought =>
        FightIsOn && !OwnerBrain.IsDead && OwnerBrain.AliveState == DravonGameController.AliveState.Attack;

    /// <summary>The building of its spawn node, which is known before the brain has taken it as its own.</summary>
    protected BuildingController? NodeBuilding => (OwnerBrain.SpawnNode.Alive as EnemyBrainSpawn).Alive?.BuildingOwner;

    /// <summary>Where the squad stands when it attacks the machine's building.</summary>
    protected Transform? Stand => OwnerBrain.OwnerBuilding.Alive?.SquadPositioner.Alive?.Transform;

    protected Health? Health => OwnerBrain.OwnerChar.Alive?.HealthComponent;

    /// <summary>Stops every weapon that the machine has.</summary>
    public void DisableFiringInCutscene() => FireBulletPatterns(false);

    /// <summary>A machine is hidden from its arming until one of its actions asks for this.</summary>
    protected void Show() => OwnerBrain.SetRender(bRender: true, bForce: false);

    /// <param name="colour">Without one, that of the weapon.</param>
    protected void Arm(WeaponProjectile weapon, float dps, BuildingController? building, DamageElement? colour = null)
    {
        if (OwnerBrain.EnemyCard is { } card)
            EnemyManager.ArmDefender(
                weapon.Host, dps, colour ?? weapon.WeaponDBInstance?.GetDamageElement() ?? DamageElement.Undefined, card,
                building);
    }
}
