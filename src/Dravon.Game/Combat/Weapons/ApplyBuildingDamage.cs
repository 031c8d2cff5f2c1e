namespace Dravon;

/// <summary>
/// The damage that a skill does to the building under attack, as its timeline runs from 0 to 100 percent.
/// </summary>
public sealed class ApplyBuildingDamage : Script
{
    /// <summary>Smaller steps are saved up.</summary>
    const float SmallestStep = 5;

    const string Troops = "enemy", Buildings = "building";

    public float TotalDamageToApply = 500;

    float percentageDamageToApply, previousPercentageDamageToApply;
    EquippedSkill? skill;
    DamageAttacker? attacker;

    public float PercentageDamageToApply
    {
        get => percentageDamageToApply;
        set => SetDamage(value);
    }

    /// <summary>Its pool may lend it to another member next.</summary>
    protected override void OnDisabled() =>
        (skill, attacker, percentageDamageToApply, previousPercentageDamageToApply) = (null, null, 0, 0);

    /// <summary>What a skill strikes with: its attack, the squad's buffs, and its own effects.</summary>
    public static DamageAttacker NewAttacker(SquadSkillDefinition def, DamageElement element, float attack)
    {
        var (buffs, attacker) = (BuffManager.Instance, new DamageAttacker());
        attacker.SetOwner(DamageHandlerBase.Owner.Player);
        var text = buffs.ModifyDamageString("", BuffManager.SquadAttackHash, attacker);
        text = buffs.ModifyDamageString(text, BuffManager.SkillAttackHash, attacker);
        foreach (var (i, effect) in def.Effects.Index())
        {
            if (def.Conditions.ElementAtOrDefault(i) is not { Length: > 0 } condition
                || buffs.CheckConditionalEffect(condition, effect, attacker, null, def.FriendlyID))
                text += $" {effect}";
        }

        attacker.ParseAttacker(element, attack, text);
        attacker.ParseConditionStrings();
        return attacker;
    }

    /// <param name="value">0 makes it ready for the next play.</param>
    public void SetDamage(float value)
    {
        percentageDamageToApply = value;
        var step = value - previousPercentageDamageToApply;
        if (step > SmallestStep || (value >= 100 && step > 0))
        {
            previousPercentageDamageToApply = value;
            ApplyDamage(step);
            CameraManager.SetShake(1.5f, step * 0.1f);
        }
        else if (value <= 0)
        {
            previousPercentageDamageToApply = value;
        }
    }

    public void ApplyDamage(float percentage)
    {
        if ((skill ??= FindSkill())?.Def is not { RepeatDamageCount: <= 0 } def
            || DravonGameController.Instance.GetActiveBuilding(false).Alive is not { } building)
            return;

        var hit = new HitInfo { AttackingObject = this, AttackDamageHandler = attacker };
        var hurtThroughMachine = false;
        foreach (var enemy in EnemiesAround(building).Where(CanBeStruck))
        {
            var kind = enemy.AiBrain.Alive is { CountTowardsEnemyCount: true } ? Troops : Buildings;
            if (!def.Targets.Contains(kind))
                continue;

            (hit.ReceiverDamageHandler, hit.HitPoint) = (enemy.DamageHandlerRef, enemy.Transform.Position);
            enemy.ApplyHitDamage(hit, percentage);
            hurtThroughMachine |= kind == Buildings && hit.GetHitDamage() > 0;
        }

        if (hurtThroughMachine || !def.Targets.Contains(Buildings))
            return;

        foreach (var group in building.Host.AllBelow<BuildingDestructibleGroup>())
        {
            if (group.Alive is not { IsDestroyed: false, ActiveAndEnabled: true, ReceiverDamageHandler: { } receiver })
                continue;

            (hit.ReceiverDamageHandler, hit.HitPoint) = (receiver, group.Transform.Position);
            group.HitPercent(hit, percentage);
        }
    }

    static List<EnemyBaseController> EnemiesAround(BuildingController building) =>
    [
        .. building.Host.AllBelow<EnemyBaseController>().Union(
            SceneManager.GetPartition(PartitionID.Enemy).Transform.Children()
                .Select(child => child.Get<EnemyBaseController>()).OfType<EnemyBaseController>()),
    ];

    static bool CanBeStruck(EnemyBaseController enemy) =>
        enemy.Alive is { Host.ActiveInHierarchy: true, IsFriendly: false, DamageHandlerRef: not null }
        && !enemy.IsDead() && !enemy.IsFlaggedForRemoval() && enemy.CanBeHit(explosion: false)
        && TargetMarkerManager.Instance.GetActiveTargetMarker(enemy) != null;

    /// <summary>Also makes the attacker, for a skill that has an element and a strength.</summary>
    EquippedSkill? FindSkill()
    {
        var skills = SquadSkillManager.Instance;
        if ((skills.TimelineToSkill(Host) ?? skills.TimelineToSkill(Transform.Parent.Alive?.Host)) is not { } found)
            return null;

        var def = found.Def;
        TotalDamageToApply =
            found.SquadAttack * (def.AttackScale > 0 ? def.AttackScale : 1);
        if (def is { AttackScale: > 0, DamageElement.Length: > 0 })
            attacker = NewAttacker(def, DamageElementNames.FromName(def.DamageElement), TotalDamageToApply);
        return found;
    }
}
