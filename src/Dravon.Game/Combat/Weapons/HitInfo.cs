namespace Dravon;

/// <summary>One hit: made by whatever delivers it, sent to the target as "Hit", and filled in on its way.</summary>
public sealed class HitInfo
{
    public enum DamageType
    {
        Normal,
        HeadShot,
        Explosion,
        Melee,
        OneHitKill,
        CriticalHit,
        RemoveHit,
        HitInactive,
    }

    /// <summary>The damage of a hit that removes a character outright.</summary>
    public const float REMOVE_DAMAGE = 99999;

    public const float EXPLOSION_SPLASH_DAMAGE = 2000;

    /// <summary>The projectile, blast or skill.</summary>
    public Component? AttackingObject;

    public Collider? ReceivingCollider;
    public float Damage = 1;
    public Vector3 HitPoint;
    public Vector3 HitNormal = Vector3.UnitZ;

    /// <summary>Set by a collider that refuses the hit; the deliverer then drops it.</summary>
    public bool IgnoreHit;

    public DamageType Type;

    /// <summary>The score of the body part that was hit; -1 for none.</summary>
    public float PartScore = -1;

    public Weapon.AttackSource AttackSource;

    /// <summary>The character types of whoever carries the weapon.</summary>
    public int OwnerTypeMask;

    public string OwnerWeaponID = "";
    public WeaponDatabase.WeaponType WeaponType = WeaponDatabase.WeaponType.Undefined;
    public int WeaponSkillIndex;

    // What the target reports back.
    public bool HitKill, HitKillShield;
    public bool HitDestructibleStateChange, HitDestructibleDestroyed;
    public int HitDestructibleTypeBits;
    public HitBonus HitBonus;
    public int DamageCash, ScoreReward;
    public bool NoXP;

    /// <summary>Belongs to the weapon, and serves all of its hits.</summary>
    public DamageAttacker? AttackDamageHandler { get; set; }

    /// <summary>Set by whoever takes the hit.</summary>
    public DamageReceiver? ReceiverDamageHandler { get; set; }

    /// <summary>Readies the record for the next hit of whoever delivers it, so that hits allocate nothing.</summary>
    public void Blank()
    {
        (AttackingObject, ReceivingCollider, AttackDamageHandler, ReceiverDamageHandler) = (null, null, null, null);
        (Damage, PartScore, HitPoint, HitNormal, Type) = (1, -1, Vector3.Zero, Vector3.UnitZ, DamageType.Normal);
        (AttackSource, OwnerWeaponID, WeaponType) =
            (Weapon.AttackSource.Unknown, "", WeaponDatabase.WeaponType.Undefined);
        IgnoreHit = HitKill = HitKillShield = HitDestructibleStateChange = HitDestructibleDestroyed = NoXP = false;
        OwnerTypeMask = WeaponSkillIndex = HitDestructibleTypeBits = DamageCash = ScoreReward = 0;
        HitBonus = 0;
    }

    public void SetDamage(float damage) => Damage = damage;

    public float GetHitDamage() => Damage;

    /// <summary>What the hit does to this target; the result is not stored.</summary>
    public float GetHitDamage(DamageReceiver? target)
    {
        if (target == null || AttackDamageHandler == null)
            return Damage;

        target.Position = HitPoint;
        return AttackDamageHandler.ApplyToReceiver(target);
    }

    public string AttackerDamageElementString() => AttackDamageHandler?.GetDamageElementString() ?? "";

    public string ReceiverDamageElementString() => ReceiverDamageHandler?.GetDamageElementString() ?? "";

    /// <summary>A blast never counts as the player's, whoever set it off.</summary>
    public bool AttackerIsPlayer() => AttackingObject.Alive
        is Projectile { OwnerType: Weapon.OwnerType.PlayerHuman or Weapon.OwnerType.PlayerAI }
        or ApplyBuildingDamage
        or RepeatAttacker;
}
