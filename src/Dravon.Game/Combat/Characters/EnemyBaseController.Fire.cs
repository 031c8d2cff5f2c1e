namespace Dravon;

public partial class EnemyBaseController
{
    const float DueSeconds = 0.001f;
    const float WidestSpread = 25;

    static readonly int AimPitchID = Animator.Hash("AimPitch"), AimLRID = Animator.Hash("AimLR");

    /// <summary>The shots of each burst; without a number above 0, <see cref="Aggression"/> decides.</summary>
    [Runtime] public int BurstCountAI = -1;

    /// <summary>The pause before the next burst.</summary>
    [Runtime] public float AimDelay;

    /// <summary>The sweep of the aim during a burst.</summary>
    public float BurstStartPitch, BurstEndPitch, BurstStartRot, BurstEndRot, BurstTotalTime, BurstTime;

    float fireDelay;

    /// <summary>From 0 to 1: longer bursts, and longer pauses between them.</summary>
    public float Aggression { get; set; } = 0.5f;

    /// <summary>The percentage of its shots that hit.</summary>
    public float Accuracy { get; set; } = 50;

    /// <summary>What is left of the burst.</summary>
    [Runtime] public int ShotsToFire { get; set; }

    /// <summary>Where the last shot went.</summary>
    public Vector3 AimAtPosition { get; private set; }

    Action<int, WeaponProjectile> CountShots => field ??= WeaponFiredCallback;

    public virtual void PostWeaponSetup()
    {
        StopListeningToWeapons();
        foreach (var gun in WeaponProjectileList)
        {
            if (gun == null)
                continue;

            gun.OnFireEvent += CountShots;
            gun.Host.SetLayer(WeaponLayer, below: true);
        }
    }

    public void WeaponFiredCallback(int numberShotsFired, WeaponProjectile firer) =>
        ShotsToFire = Math.Max(ShotsToFire - numberShotsFired, 0);

    public void ReloadWeapons(float initialAimDelay)
    {
        foreach (var gun in WeaponProjectileList)
            gun.Alive?.Reload(0);
        AimDelay = initialAimDelay;
    }

    public void ReloadWeaponsForcedInstant()
    {
        foreach (var gun in WeaponProjectileList)
            gun.Alive?.ForceFullReload();
    }

    public void PartialReloadWeaponsForcedInstant(float normalisedClip)
    {
        foreach (var gun in WeaponProjectileList)
            gun.Alive?.ForcePartialReload(normalisedClip);
    }

    public void DoUntargettedBurstFire(int shots) => DoFire(shots);

    public virtual int GetNumBurstShots() => BurstCountAI > 0
        ? BurstCountAI
        : Math.Max(1 + Rng.Range((int)(5 * Aggression), (int)(10 * Aggression) + 1), 1);

    public virtual void StartFireDeterminisitic()
    {
        ShotsToFire += GetNumBurstShots();
        SetFireDelay(0);
    }

    /// <param name="burstCount">Below 1 a burst of its own choice is added to the running one.</param>
    public void StartFireDeterminisitic(float startFireDelay, int burstCount)
    {
        SetForcedFireDelay(0, startFireDelay);
        ShotsToFire = burstCount < 1 ? ShotsToFire + GetNumBurstShots() : burstCount;
    }

    /// <summary>The first weapon sets the pace of all, whichever is named.</summary>
    public virtual void SetFireDelay(int weaponIndex) =>
        fireDelay = GetWeaponProjectile().Alive?.GetBulletsPerSecond() is > 0 and var rate ? 1 / rate : 0;

    /// <inheritdoc cref="SetFireDelay"/>
    public void SetForcedFireDelay(int weaponIndex, float delay)
    {
        if (GetWeaponProjectile() != null)
            fireDelay = delay;
    }

    public virtual void StopFireDeterminisitic(bool forceHideMuzzleFlash)
    {
        foreach (var gun in WeaponProjectileList)
            gun.Alive?.StopFire(forceHideMuzzleFlash);
        EndShotSounds();
        ShotsToFire = 0;
    }

    public bool FinishedFireDeterministic() => ShotsToFire == 0;

    /// <summary>Fires burst after burst, for as long as it is called.</summary>
    public virtual void UpdateAimFire(Vector3? vForceTargetPos, bool requiresTarget)
    {
        UpdateFireDeterminisitic(vForceTargetPos, requiresTarget);
        if (AimDelay >= 0)
        {
            AimDelay -= Clock.FixedDelta;
            if (AimDelay < 0)
                StartFireDeterminisitic();
        }
        else if (ShotsToFire == 0)
        {
            AimDelay = Maths.Lerp(0.1f, 0.3f, Aggression);
        }

        if (ShotsToFire == 0)
            StopFireDeterminisitic(forceHideMuzzleFlash: true);
    }

    /// <summary>Goes on with the burst. Which shots hit is counted out among all characters of the level.</summary>
    public virtual void UpdateFireDeterminisitic(Vector3? vForceTargetPos, bool requiresTarget)
    {
        if (!ShotIsDue())
            return;

        var fired = false;
        var aim = vForceTargetPos
            ?? (requiresTarget ? EnemyTarget.Alive?.Get<CharController>().Alive?.GetHeadPos() : Vector3.Zero);
        for (var i = 0; i < WeaponProjectileList.Count; i++)
        {
            if (WeaponProjectileList[i].Alive is not { } gun || !gun.CanFire())
                continue;

            if (aim is { } point)
            {
                var misses = !EnemyManager.Instance.TimeToHitPlayer(Accuracy);
                AimAtPosition = misses ? point + Stray() : point;
                fired = gun.FireSingleForceMiss(AimAtPosition, misses);
            }

            SetFireDelay(i);
        }

        if (fired && ShotsToFire < 1)
            EndShotSounds();
    }

    /// <summary>Goes on with the burst of a squad member, who never misses on purpose.</summary>
    /// <returns>Whether any weapon fired.</returns>
    public virtual bool UpdateFireDeterminisiticAttacker(Vector3 targetPos)
    {
        if (!ShotIsDue())
            return false;

        var fired = false;
        for (var i = 0; i < WeaponProjectileList.Count; i++)
        {
            if (WeaponProjectileList[i].Alive is not { } gun || !gun.CanFire())
                continue;

            AimAtPosition = targetPos;
            fired |= gun.FireMultiple(targetPos, 1);
            SetFireDelay(i);
        }

        return fired;
    }

    public void UpdateFireAimDirection(bool doAimLR)
    {
        if (EnemyTarget == null || GetWeaponProjectile() == null || BurstTotalTime <= 0 || Anim == null)
            return;

        var passed = Maths.Clamp(BurstTime, 0, BurstTotalTime);
        var left = (BurstTotalTime - passed) / BurstTotalTime;
        Anim.SetFloat(AimPitchID, passed * BurstEndPitch + left * BurstStartPitch);
        if (doAimLR)
            Anim.SetFloat(AimLRID, -(passed * BurstEndRot + left * BurstStartRot));
    }

    bool ShotIsDue() => ShotsToFire > 0 && (fireDelay -= Clock.Delta) <= DueSeconds;

    /// <summary>Always upwards, so that a miss does not end in the ground before the target.</summary>
    Vector3 Stray()
    {
        var spread = Accuracy >= 1 ? (100 / Accuracy - 1) * 0.25f : WidestSpread;
        return new(Rng.Range(-spread, spread), Rng.Range(0.1f, spread + 0.1f), Rng.Range(-spread, spread));
    }

    void EndShotSounds()
    {
        foreach (var gun in WeaponProjectileList)
            gun.Alive?.EnemyFireReallyEnd();
    }

    void StopListeningToWeapons()
    {
        foreach (var gun in WeaponProjectileList)
            gun.Alive?.OnFireEvent -= CountShots;
    }
}
