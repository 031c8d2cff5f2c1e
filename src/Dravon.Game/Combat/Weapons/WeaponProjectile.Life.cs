namespace Dravon;

public sealed partial class WeaponProjectile
{
    /// <summary>What it lies on once it is dropped; without one it gets a capsule.</summary>
    public Collider? RigidBodyCollider;

    public SceneObject? DropVFX;

    /// <summary>The loop of a squad's weapon is to end with this firing.</summary>
    public bool ShotSoundActive;

    BulletPattern? bulletPattern;

    /// <summary>Whether it was the squad's when it left its pool, which is before it is bound anew.</summary>
    bool playerWeapon;

    /// <summary>The next shot is to be heard.</summary>
    bool firstShot;

    /// <summary>The one sound of an automatic weapon's burst is playing.</summary>
    bool enemyAudioStarted;

    public string? AudioShot =>
        (Owner == OwnerType.PlayerAI ? WeaponDBInstance?.SoundShotSquad : null) ?? WeaponDBInstance?.SoundShot;

    public string? AudioReload => WeaponDBInstance?.SoundShotReload;

    public bool AudioShotLooping => WeaponDBInstance is { SoundShotLooping: true };

    protected override void OnDestroyed() => OnWeaponDestroy();

    protected override void OnBindWeaponDB(WeaponDatabase.WeaponInstance weaponInst)
    {
        ForceFullReload();
        InitialiseBulletPatternFromWeaponDB();
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        var removal = Host.GetOrAdd<DestroyDelayed>();
        (removal.PooledObject, removal.Enabled) = (true, false);
        RigidBodyCollider.Alive?.Enabled = false;
        if (WeaponDBInstance != null)
            ForceFullReload();
        playerWeapon = Owner.IsSquad;

        // Its last carrier may have been hidden with all that he held.
        foreach (var renderer in Host.AllBelow<Renderer>())
            renderer.Enabled = true;
        LaserSight.Alive?.Enabled = false;
    }

    public void PoolObject_OnDestroy()
    {
        OnWeaponDestroy();
        Get<Body>().Alive?.IsKinematic = true;
        Get<DestroyDelayed>().Alive?.Enabled = false;
        StopFire(forceHideMuzzleFlash: true);
        PoolReturn_DestroyMuzzleFlash();

        // The next carrier takes over neither a reload nor the way in which this one was firing.
        (reloadTimeout, fireTimeout, TransitionFire, fireForceMiss) = (0, 0, false, false);
        Enter(WeaponMode.Idle);
    }

    /// <summary>Its carrier has fallen.</summary>
    /// <param name="deleteTime">Until it goes back to its pool; negative for never.</param>
    public void DropWeapon(float deleteTime)
    {
        StopFire(forceHideMuzzleFlash: true);
        SceneManager.AddToPartition(Host, PartitionID.Enemy);
        if (deleteTime >= 0 && Get<DestroyDelayed>().Alive is { } removal)
        {
            removal.InitialiseDestroyDelayed(deleteTime);
            (removal.PooledObject, removal.Enabled) = (true, true);
        }

        Pooled.Show(DropVFX, Transform.Position).Alive?.Transform.Rotation = Transform.Rotation;
        var body = Host.GetOrAdd<Body>();
        if (RigidBodyCollider == null)
        {
            var capsule = Host.Add<CapsuleCollider>();
            (capsule.Center, capsule.Radius, capsule.Height, capsule.Direction) = (new(0, 0, 0.1f), 0.1f, 1, 2);
            RigidBodyCollider = capsule;
        }

        (body.IsKinematic, body.UseGravity, RigidBodyCollider.Enabled) = (false, true, true);
        CharController.Toss(body, Transform);
    }

    public void InitialiseBulletPatternFromWeaponDB()
    {
        if (WeaponDBInstance?.ProjectilePattern is { Length: > 0 } pattern)
        {
            SetBulletPattern(pattern);
        }
        else if (WeaponDBInstance != null)
        {
            Destroy(Get<BulletPattern>());
            bulletPattern = null;
        }
    }

    public void SetBulletPattern(string pattern)
    {
        bulletPattern = Host.GetOrAdd<BulletPattern>();
        bulletPattern.SetWeapon(this);
        bulletPattern.SetAttackPattern(pattern);
    }

    public void SetBulletPattern(BulletPattern newBP) => bulletPattern = newBP;

    public BulletPattern? GetBulletPattern() => bulletPattern.Alive;

    public bool UsesBulletPatterns() => bulletPattern != null;

    public void EnableBulletPatternFiring(bool bEnable, Vector3? fireAt = null)
    {
        if (bulletPattern == null)
            return;

        bulletPattern.VFireAt = fireAt;
        bulletPattern.EnableFiring(bEnable);
    }

    public bool IsBulletPatternFiring() => bulletPattern != null && bulletPattern.IsShooting;

    public void SetShotSound(string shotSound, bool looping) => bulletPattern.Alive?.SetShotSound(shotSound, looping);

    /// <summary>An automatic weapon sounds once until <see cref="EnemyFireReallyEnd"/>, others at each shot.</summary>
    /// <param name="attachAudioProjectile">Gets the sound of the flight.</param>
    public void Audio_OnFire(SceneObject? attachAudioProjectile)
    {
        var heard = firstShot && !enemyAudioStarted;
        firstShot = false;
        if (!heard)
            return;

        Post(AudioShot, AudioAction.Play);
        if (attachAudioProjectile != null && ProjectileAudioFlight is { Length: > 0 } flight)
        {
            Audio.Post(flight, attachAudioProjectile);
            if (attachAudioProjectile.Get<Projectile>().Alive is { } shot)
                shot.AudioFlight = flight;
            else
                attachAudioProjectile.Get<WeaponThrown>().Alive?.AudioFlight = flight;
        }

        (enemyAudioStarted, firstShot) = (IsAutomatic, !IsAutomatic);
    }

    /// <summary>The burst is over, which may have been made of many requests: its loop ends.</summary>
    public void EnemyFireReallyEnd()
    {
        if (enemyAudioStarted && AudioShotLooping)
            Post(AudioShot, AudioAction.AdvanceSequence);
        enemyAudioStarted = false;
    }

    public void CheckStopFireSounds()
    {
        if (AudioShotLooping && playerWeapon && ShotSoundActive)
            Post(AudioShot, AudioAction.AdvanceSequence);
        ShotSoundActive = false;
    }

    void EndFire()
    {
        CheckStopFireSounds();
        if (!AudioShotLooping && !playerWeapon)
            enemyAudioStarted = false;
        CurrentFireReadyTime = 0;
    }

    void OnWeaponDestroy()
    {
        (OnFireEvent, OnPreFireEvent, OnCreateProjectile, OnCreateThrown) = (null, null, null, null);
        ShotLevel = null;
        if (AudioShotLooping)
            Post(AudioShot, AudioAction.Stop);
    }

    void Post(string? sound, AudioAction action, float value = 0)
    {
        if (!string.IsNullOrEmpty(sound) && Audio.Ready)
            Audio.Post(sound, Host, action, value);
    }
}
