namespace Dravon;

/// <summary>An energy shield that is up, and keeps all harm away, while the weapon's bullet pattern says so.</summary>
public sealed class AIAction_EnemyShield : AIAction
{
    const int ShieldState = 100;

    /// <summary>The id of the equipment.</summary>
    public string ShieldName = "EQP_EnergyShield";

    public float ShieldScale = -1;

    BulletPattern? bulletPattern;
    SceneObject? equipmentObj;
    TimelineController? shieldTimeline;
    bool shieldActive;

    public override string ActionTokenName => "enemyshield";

    public override void PostWeaponAdd()
    {
        bulletPattern = Weapons.Select(weapon => weapon.Alive?.GetBulletPattern()).FirstOrDefault(one => one != null);
        equipmentObj = Fighter.Alive?.GetEquipment(ShieldName);
        if (equipmentObj != null)
        {
            equipmentObj.Active = true;
            equipmentObj.Transform.LocalScale = new Vector3(ShieldScale < 0 ? 1 : ShieldScale);
            shieldTimeline = equipmentObj.Get<TimelineController>();
        }

        if (bulletPattern != null)
            ActivateShield(bulletPattern.BehaviourState == ShieldState, bForce: true);
    }

    public override int EvaluateWeight()
    {
        if (!OwnerBrain.IsDead)
            return ActionWeights.BACKGROUND;

        ActivateShield(false, bForce: false);
        if (equipmentObj != null)
            Fighter.Alive?.DropEquipment(equipmentObj, 1);
        equipmentObj = null;
        return 0;
    }

    public override void BrainAwakeUpdate()
    {
        if (bulletPattern != null)
            ActivateShield(bulletPattern.BehaviourState == ShieldState, bForce: false);
    }

    public override bool ActionProcessHit(HitInfo hitInfo)
    {
        if (shieldActive && shieldTimeline != null)
        {
            shieldTimeline.Host.Active = true;
            shieldTimeline.PlayRange("Hit", forceUpdate: true);
        }

        return false;
    }

    public override string ActionStatus() =>
        $"{BasicStatus()}\nBP Behaviour State {(bulletPattern == null ? "NOT FOUND" : bulletPattern.BehaviourState)}"
        + $"\nShield Active {shieldActive}";

    void ActivateShield(bool bActivate, bool bForce)
    {
        if (bActivate == shieldActive && !bForce)
            return;

        shieldActive = bActivate;
        if (shieldTimeline == null)
            return;

        shieldTimeline.PlayRange(bActivate ? "Intro" : "Outro");
        OwnerBrain.OkToDamage = OwnerBrain.OkToHitReact = OwnerBrain.OkToDieReact = !bActivate;
    }
}
