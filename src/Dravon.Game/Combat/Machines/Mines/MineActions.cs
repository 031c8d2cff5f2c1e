/*
 * Turns the squad's distance into the stages of a mine: primed, revealed, exploded. The actions
 * ask the same MineController for their ranges and answer with a weight: priming always 0,
 * revealing up to 2 and exploding up to 3, so the blast outranks the reveal when both are in
 * range. Revealing and exploding do their one-off work in BrainAwakeUpdate, guarded by FirstTime.
 * LiveMine stops all three once the building is inactive or gone.
 */
using MineMode = Dravon.MineController.MineMode;

namespace Dravon;

/// <summary>One of the three things that a mine does as the squad comes nearer.</summary>
public abstract class MineAction : MachineAction
{
    MineController? mineController;

    protected BuildingController? OwnerBuilding { get; private set; }

    /// <summary>Null while its building sleeps, or has fallen.</summary>
    protected MineController? LiveMine => OwnerBuilding.Alive is { IsActive: true } ? mineController.Alive : null;

    /// <summary>
    /// Set by InitialiseAction and cleared by the first BrainAwakeUpdate, so a trigger runs once
    /// per initialisation.
    /// </summary>
    protected bool FirstTime { get; set; }

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (mineController, OwnerBuilding, FirstTime) = (OwnerBrain.Host.Below<MineController>(inactive: false), NodeBuilding, true);
    }
}

/// <summary>A mine ticks.</summary>
public sealed class AIAction_MineInactive : MineAction
{
    public override string ActionTokenName => "mineinactive";

    /// <summary>
    /// The weight is always 0, so the work is done in the evaluation itself; the check for Asleep
    /// limits it to one priming.
    /// </summary>
    public override int EvaluateWeight()
    {
        Show();
        if (LiveMine.Alive is { Mode: MineMode.Asleep } mine && mine.InPrimeRange())
            mine.TriggerPrime();
        return 0;
    }
}

/// <summary>A mine comes up.</summary>
public sealed class AIAction_MineActive : MineAction
{
    public override string ActionTokenName => "mineactive";

    /// <summary>
    /// A mine that was never primed qualifies too. TriggerReveal moves the mode on, so the weight
    /// then falls back to 0.
    /// </summary>
    public override int EvaluateWeight() =>
        LiveMine.Alive is { Mode: MineMode.Asleep or MineMode.Primed } mine && mine.InRevealRange() ? 2 : 0;

    public override void BrainAwakeUpdate()
    {
        if (FirstTime)
            LiveMine.Alive?.TriggerReveal();
        FirstTime = false;
    }
}

/// <summary>A mine goes off and hurts the whole squad. Its patch is beaten when they have stood in the crater a while.</summary>
public sealed class AIAction_MineExplode : MineAction
{
    const float DeathDelayMaxTime = 3;

    float deathDelayTimer;

    public override string ActionTokenName => "mineexplode";

    public override int EvaluateWeight() => LiveMine.Alive?.InExplodeRange() == true ? 3 : 0;

    public override void BrainAwakeUpdate()
    {
        if (FirstTime)
        {
            (FirstTime, deathDelayTimer) = (false, DeathDelayMaxTime);
            Explode();
        }

        // The timer crosses zero once, so the damage falls once. It is ten times the health left,
        // 2000 for 200, which leaves a wide margin for anything that reduces it.
        if (deathDelayTimer > 0 && (deathDelayTimer -= Clock.Delta) <= 0 && OwnerBuilding != null)
        {
            var hit = new HitInfo { HitPoint = OwnerBrain.Transform.Position, Damage = 10 * OwnerBuilding.GetCurrentHealth() };
            OwnerBuilding.DoApplyDamage(hit, applyToDestructibles: false, spawnHitFX: false);
        }
    }

    static DamageAttacker Blast(BuildingCardDefinition patch)
    {
        var attacker = new DamageAttacker();
        attacker.SetOwner(DamageHandlerBase.Owner.Enemy);
        attacker.SetKeyActive($"{patch.BuildingSubType}".ToUpperInvariant());
        attacker.SetKeyActive($"{patch.BuildingType}".ToUpperInvariant());

        var modifiers = $"{patch.BuildingSubType}_ON {patch.BuildingType}_ON";
        // The second pass works on the result of the first, and ParseAttacker must come after both
        // to read the finished string.
        modifiers = BuffManager.Instance.ModifyDamageString(modifiers, BuffManager.MinefieldAttackHash, attacker);
        modifiers = BuffManager.Instance.ModifyDamageString(modifiers, BuffManager.BuildingATKHash, attacker);
        attacker.ParseAttacker(patch.GetDamageElement(), patch.AttackPoints, modifiers);
        attacker.ParseConditionStrings();
        attacker.UpdateConditions(shotNumber: 0, Vector3.Zero, rank: 0, rarity: -1, forcedRandom: -1);
        return attacker;
    }

    void Explode()
    {
        if (LiveMine.Alive is not { } mine || OwnerBuilding.Alive?.GetBuildingCardDefinition() is not { } patch)
            return;

        mine.TriggerExplode();
        CameraManager.SetShake(duration: 2, magnitude: 5);
        var hit = new HitInfo { AttackDamageHandler = Blast(patch) };
        // The copy lets the squad change while its members are hit. One HitInfo serves them all,
        // so receiver and point are set anew before each Hit.
        foreach (var member in SquadController.Instance.GetSquad().ToArray())
        {
            (hit.ReceiverDamageHandler, hit.HitPoint) = (member.DamageHandlerRef, member.Transform.Position);
            member.Hit(hit);
        }
    }
}
