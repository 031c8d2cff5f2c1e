using static Dravon.HitInfo;

namespace Dravon;

public partial class CharController
{
    /// <summary>Over the health bar.</summary>
    const float NumberAboveHead = 1.7f;

    readonly DamageTally damageTally = new();

    /// <summary>The mode of <see cref="LogicController"/> at the last hit.</summary>
    public int OnHitState { get; private set; } = -1;

    /// <summary>A boss earns no second bonus for being a special target.</summary>
    public static void ProcessScore(HitInfo hitInfo)
    {
        if (hitInfo.HitBonus.HasFlag(HitBonus.Boss))
            hitInfo.HitBonus &= ~HitBonus.SpecialTarget;
    }

    /// <param name="adjustAmount">Below 1 it is a share of the full health.</param>
    public static bool ApplyHealthAdjust(CharController charController, float adjustAmount)
    {
        charController.ApplyHealthAdjustment(adjustAmount, percentageAdjust: adjustAmount < 1);
        return true;
    }

    public static void DisplaySpecialDamagerOverheadIndicatorHUD(Vector3 vWorldPos, SceneObject? template)
    {
        if (template == null)
            return;

        var hud = SceneManager.GetPartition(PartitionID.HUD).Transform;
        var shown = SceneManager.ObjectPools?.Instantiate(template, Vector3.Zero, Quaternion.Identity, hud);
        shown.Alive?.Get<HUD_3DHUDWorldPositioner>().Alive?.WorldTargetPosition = vWorldPos;
    }

    public void DisplayDamageHUD(HitInfo hitinfo)
    {
        if (HUDManager.Instance.Alive is HUDManager_Brell hud && hud.HudDamageHitText != null && hud.TextSpawner != null)
            damageTally.Add(hitinfo, hud.TextSpawner, GetHeadPos() + new Vector3(0, NumberAboveHead, 0));
    }

    /// <returns>1 for a figure without health.</returns>
    public float GetHealth() => HealthComponent.Alive?.GetHealth() ?? 1;

    public string GetDamageElementString() => DamageHandlerRef?.GetDamageElementString() ?? "";

    public virtual bool CanBeHit(bool explosion) => AiBrain.Alive?.OkToHitReact ?? true;

    public bool CanTakeDamage() => AiBrain.Alive?.OkToDamage ?? true;

    [Callable]
    public virtual void Hit(HitInfo hitinfo) => Hit(hitinfo, 100);

    public void Hit(HitInfo hitinfo, float percentageDamage)
    {
        if (!CanBeHit(explosion: hitinfo.Type == DamageType.Explosion))
            return;

        if (CanTakeDamage() || hitinfo.Damage == REMOVE_DAMAGE || hitinfo.Type == DamageType.HitInactive)
            ApplyHitDamage(hitinfo, percentageDamage);
        OnHitState = LogicController.CurrentMode;
        AiBrain.Alive?.HitBrain(hitinfo);
    }

    /// <returns>The damage, which the hit then carries too.</returns>
    public float ApplyHitDamage(HitInfo hitinfo, float percentToApply)
    {
        if (HealthComponent.Alive is not { } health)
            return 0;

        Resolve(hitinfo, percentToApply);
        var (damage, before) = (hitinfo.Damage, health.Value);
        var isTroop = BookDamage(hitinfo, before);
        DisplayDamageHUD(hitinfo);

        var wasDead = health.IsDead();
        health.ShowHealthBar(); // first, as a new bar moves down from the health that it finds
        health.SetDamage(damage);
        var isKill = !wasDead && health.IsDead();
        if (isTroop && hitinfo.Type != DamageType.RemoveHit)
        {
            MissionManager.Instance.RegisterTroopHit(
                MathF.Min(before, damage), hitinfo.AttackerDamageElementString(), hitinfo.ReceiverDamageElementString(),
                AiBrain.Alive?.EnemyCard?.AttributeFID ?? "", isKill);
        }

        if (isKill)
        {
            hitinfo.HitKill = true;
            GetScore(hitinfo);
            OnDeath(hitinfo);
        }

        return damage;
    }

    /// <summary>Writes into the killing hit what it is worth.</summary>
    public virtual void GetScore(HitInfo hitInfo)
    {
    }

    public virtual void OnDeath(HitInfo hitInfo)
    {
        if (hitInfo.Type == DamageType.RemoveHit || hitInfo.NoXP)
            return;

        ProcessScore(hitInfo);
        if (AiBrain.Alive?.EnemyLoyalty == EnemyTargetManager.Loyalty.Defender)
            ProcessReward();
        SpecialTarget = false;
    }

    public int GetMedalCount()
    {
        if (HealthComponent == null || AiBrain == null)
            return 1;

        var mission = MissionManager.ActiveMissionInstance ?? MissionManager.PreviousMissionInstance;
        if (mission is { IsBaseTestMission: true }
            || (AiBrain.Type == AIBrain.EnemyType.MechBoss && mission?.StageType == MetaMissionType.bossHealth))
            return 0;

        var perMedal = EnemyManager.Instance.HitPointsPerMedal(AiBrain.EnemyCard);
        return perMedal > 0 ? (int)(HealthComponent.MaxHealth / perMedal) : 0;
    }

    /// <summary>Pays its medals, and throws one towards the camera.</summary>
    public void ProcessReward()
    {
        var count = GetMedalCount();
        if (count == 0 || DamageHandlerRef == null)
            return;

        var (head, element) = (GetHeadPos(), GetDamageElementString());
        var towards = CameraManager.GetMainCamera().Alive is { } camera
            ? (camera.Transform.Position - head).Normalized
            : Vector3.UnitZ;
        var flight = (towards + Rand.RandomFloat(-1, 1) * new Vector3(towards.Z, 0, towards.X)) * 4;
        var medal = Pooled.Show(GameResourceHolder.Instance.Alive?.GetEnemyRewardPrefab(element), head);
        medal.Alive?.Get<RewardMedal>().Alive?.Init(flight with { Y = 8 }, count);
        MissionManager.Instance.RegisterMedalReward(count, element);
    }

    public void ApplyHealthAdjustment(float adjustAmount, bool percentageAdjust)
    {
        if (HealthComponent.Alive is not { } health)
            return;

        var amount = percentageAdjust ? adjustAmount * health.MaxHealth : adjustAmount;
        health.SetHealth(Maths.Clamp(health.Value + amount, amount, health.MaxHealth));
    }

    static void BookMechDamage(string element, float damage)
    {
        if (MissionManager.ActiveMissionInstance?.MechDamageByColour is not { } byColour)
            return;

        var buffs = BuffManager.Instance;
        var points = MathF.Floor(buffs.ModifyStat((int)damage, BuffManager.MechDamageHash));
        if (BuffManager.AffinityMechDamageHash.TryGetValue(element, out var stat))
            points = MathF.Floor(buffs.ModifyStat(points, stat));
        if (byColour.ContainsKey(element))
            byColour[element] += (long)points;
    }

    /// <summary>A hit that lacks one of its two sides keeps the damage that it came with.</summary>
    void Resolve(HitInfo hit, float percent)
    {
        hit.ReceiverDamageHandler ??= DamageHandlerRef;
        if (hit is not { AttackDamageHandler: { } attacker, ReceiverDamageHandler: { } receiver })
            return;

        var damage = hit.GetHitDamage(receiver) * percent / 100;
        if (attacker.IsKeyActive("CRITICAL", receiver))
            hit.Type |= DamageType.CriticalHit; // a critical blast or blow so becomes HitInactive
        hit.SetDamage(damage > 0 ? MathF.Ceiling(damage) : damage);
    }

    /// <returns>Whether the hit also counts as one on a troop.</returns>
    bool BookDamage(HitInfo hit, float health)
    {
        if (this is not EnemyBaseController || AiBrain.Alive is not { } brain)
            return true;

        var (ours, removal) = (brain.EnemyLoyalty == EnemyTargetManager.Loyalty.Attacker, hit.Type == DamageType.RemoveHit);
        if (ours)
            MissionManager.Instance.Mission_dmgtk += hit.Damage;
        else if (!removal)
        {
            MissionManager.Instance.Mission_dmgdt += hit.Damage;
            TintChildMaterials.ResetHighlighting();
        }

        if (brain.Type == AIBrain.EnemyType.MechBoss && hit.AttackDamageHandler != null && !removal)
            BookMechDamage(hit.AttackerDamageElementString(), MathF.Min(hit.Damage, health));
        return !ours && brain.Type is not (AIBrain.EnemyType.MechBoss or AIBrain.EnemyType.Vehicle);
    }
}
