namespace Dravon;

/// <summary>Sits on a character and deals a skill's damage to it in a series of hits, the first at once.</summary>
public sealed class RepeatAttacker : Script
{
    CharController target = null!;
    HitInfo hitInfo = null!;
    float damageInterval, damageTimer;
    int repeatCount;

    public static void AddRepeatAttacker(CharController target, EquippedSkill skill, float interval, int repeats)
    {
        var added = target.Host.Add<RepeatAttacker>();
        (added.target, added.damageInterval, added.repeatCount) = (target, interval, repeats);
        added.SetupDamageAttacker(skill);
    }

    /// <summary>A guard's body goes back to its pool, and the next one to wear it owes no hits.</summary>
    protected override void OnDisabled()
    {
        if (target.Alive is not EnemyBaseController { IsFriendly: true })
            repeatCount = 0;
    }

    protected override void OnStep()
    {
        if (repeatCount > 0 && (damageTimer -= Clock.Delta) < 0)
            Strike();
        if (repeatCount <= 0)
            Destroy(this);
    }

    void Strike()
    {
        hitInfo.HitPoint = Transform.Position;
        if (target.CanBeHit(explosion: false))
            target.ApplyHitDamage(hitInfo, 100);
        damageTimer += damageInterval;
        repeatCount--;
    }

    void SetupDamageAttacker(EquippedSkill skill)
    {
        var def = skill.Def;
        var attack = def.AttackScale * skill.SquadAttack / def.RepeatDamageCount;
        hitInfo = new HitInfo
        {
            AttackingObject = this,
            AttackDamageHandler = ApplyBuildingDamage.NewAttacker(def, DamageElementNames.FromName(def.DamageElement), attack),
            ReceiverDamageHandler = target.DamageHandlerRef,
        };
    }
}
