namespace Dravon;

public sealed partial class WeaponProjectile
{
    /// <summary>The spread at which the last pellet strays as far as it flies.</summary>
    const float FullSpread = 45;

    const float BlindThrow = 10;

    /// <summary>A forced miss leaves its side's layer for the one without this bit.</summary>
    const int SideLayerBit = 8;

    static readonly List<Component> Parts = [];

    [AlsoNamed("doMuzzleFlash")] public bool ShowsMuzzleFlash = true;

    SceneObject? muzzleFlashInstance, muzzleChargeInstance;
    MuzzleChargeContoller? muzzleChargeController;
    int shotnum;
    bool isThrown;

    public event Action<Projectile, WeaponProjectile>? OnCreateProjectile;

    public event Action<WeaponThrown, WeaponProjectile>? OnCreateThrown;

    public bool HasOnCreateProjectile => OnCreateProjectile != null;

    public bool HasOnCreateThrown => OnCreateThrown != null;

    /// <summary>
    /// The height to which its shots are drawn, and by which share in each step. Without it they fly as they are aimed.
    /// </summary>
    public (float Height, float Share)? ShotLevel { get; set; }

    /// <summary>Null until its first shot.</summary>
    public MuzzleFlashController? MuzzleFlashController { get; private set; }

    public SceneObject? MuzzleFlashPrefab => Projectiles.GetMuzzleFlashPrefabByID(GetProjectileID());

    public SceneObject? MuzzleChargePrefab => Projectiles.GetMuzzleChargePrefabByID(GetProjectileID());

    public SceneObject? ProjectilePrefab => Projectiles.GetProjectilePrefabByID(GetProjectileID());

    public SceneObject? ProjectileImpactPrefab => Projectiles.GetProjectileImpactPrefabByID(GetProjectileID());

    public string ProjectileDamageType => Projectiles.GetProjectileDamageTypeByID(GetProjectileID());

    public string ProjectileAudioFlight => Projectiles.GetAudioFlightByID(GetProjectileID());

    public string HomingBehaviour => Projectiles.GetProjectileHomingBehaviourByID(GetProjectileID());

    static ProjectileManager Projectiles => ProjectileManager.Instance;

    public string GetProjectileID() =>
        WeaponProjectileID.Length > 0 ? WeaponProjectileID : WeaponDBInstance?.ProjectileID ?? "";

    /// <summary>Launches one projectile, with a flash but without a sound.</summary>
    /// <returns>Null if its template is not loaded, or all its instances are in the air.</returns>
    public SceneObject? CreateProjectile(Vector3 position, Quaternion rotation, int blastIndex, int targetLayer)
    {
        if (ProjectilePrefab.Alive is not { } template
            || SceneManager.ObjectPools?.Instantiate(template, position, rotation).Alive is not { } launched)
            return null;

        AttackDamageHandler?.UpdateConditions(shotnum++, position, rank: 0, rarity: -1, forcedRandom: -1);
        if (!TransitionFire)
            DoMuzzleFlash();

        var shot = launched.Get<Projectile>();
        if (shot != null)
        {
            shot.OnFire(this);
            (shot.BlastIndex, shot.TargetLayer) = (blastIndex, targetLayer);
            if (ShotLevel is { } level)
                (shot.HeightClamp, shot.ClampInterp) = level;
            OnCreateProjectile?.Invoke(shot, this);
            shot.AttackDamageHandler = AttackDamageHandler;
        }

        if (fireForceMiss)
        {
            launched.Layer &= ~SideLayerBit;
            shot.Alive?.ForceMiss();
        }

        var thrown = launched.Get<WeaponThrown>();
        isThrown = thrown != null;
        if (thrown != null)
            Throw(thrown, position, blastIndex);
        if (HomingBehaviour is { Length: > 0 } homing)
            launched.Get<ProjectileHoming>().Alive?.DecodeHomingBehaviourString(homing, GetProjectileID());
        if (launched.Get<Weapon>().Alive is { } weapon)
            (weapon.Source, weapon.Owner) = (Source, Owner);
        if (shot != null)
            Dress(shot);
        return launched;
    }

    public void DoMuzzleFlash()
    {
        if (!ShowsMuzzleFlash)
            return;

        if (muzzleFlashInstance == null && (muzzleFlashInstance = HangOnMuzzle(MuzzleFlashPrefab)) != null)
        {
            MuzzleFlashController = muzzleFlashInstance.Get<MuzzleFlashController>();
            MuzzleFlashController.Alive?.SetOwnerTypeIsEnemy(!Owner.IsPlayerSide);
        }

        if (muzzleFlashInstance == null)
            return;

        muzzleFlashInstance.Active = true;
        MuzzleFlashController.Alive?.Flash(WeaponDBInstance?.GetFireMode() switch
        {
            FireMode.Single or FireMode.DualWieldSingle => 0.1f,
            FireMode.SingleFlash => 0.01f,
            _ => 0.15f,
        });
        Restart(muzzleFlashInstance);
    }

    public void SetupMuzzleCharge()
    {
        if (muzzleChargeInstance == null && (muzzleChargeInstance = HangOnMuzzle(MuzzleChargePrefab)) != null)
            muzzleChargeController = muzzleChargeInstance.Get<MuzzleChargeContoller>();
        if (muzzleChargeInstance == null)
            return;

        muzzleChargeInstance.Active = true;
        Restart(muzzleChargeInstance);
    }

    public void EnableCharge(bool bEnable)
    {
        if (bEnable)
            SetupMuzzleCharge();
        if (muzzleChargeController == null || muzzleChargeController.IsCharging == bEnable)
            return;

        muzzleChargeController.EnableCharge(bEnable);
        Post(AudioReload, bEnable ? AudioAction.Play : AudioAction.AdvanceSequence);
    }

    /// <inheritdoc cref="MuzzleChargeContoller.LayAimLine"/>
    public Vector3? LayAimLine() => muzzleChargeController.Alive?.LayAimLine(this);

    /// <summary>Ends its charge, too, also before the first shot, when there is no flash yet.</summary>
    public void ForceHideMuzzleFlash()
    {
        MuzzleFlashController.Alive?.ForceOff();
        EnableCharge(false);
    }

    /// <summary>The next flash is made anew, from the template of the projectile that it has by then.</summary>
    public void UpdateMuzzleFlashObject()
    {
        Destroy(muzzleFlashInstance);
        (muzzleFlashInstance, MuzzleFlashController) = (null, null);
    }

    static void Restart(SceneObject effect) =>
        ObjectPoolManager.ObjectPool.InvokeInterface(effect, static part => part.PoolObject_Start());

    static void Show(SceneObject launched, bool shown)
    {
        launched.AllBelow(Parts, inactive: false);
        foreach (var part in Parts)
        {
            if (part is Renderer or Trail)
                part.Enabled = shown;
        }

        Parts.Clear();
    }

    /// <summary>One shot with all its pellets.</summary>
    void Shoot(Transform tip)
    {
        var rotation = tip.Rotation;
        var remote = forcedLaunchPosition == null && (TransitionFire || firstPersonFire);
        var aim = remote ? RemoteTransform.Alive ?? tip : tip;
        if (fireTarget is { } target && Definition.WeaponType != "Lob_Homing")
            aim.LookAt(target);

        var ahead = aim.Forward;
        var start = (forcedLaunchPosition ?? aim.Position) + ahead;
        for (var blastIndex = 0; blastIndex < Definition.BlastCount; blastIndex++)
        {
            rotation = Quaternion.Look(
                Definition.BlastCount > 1 ? ahead + rotation * PelletOffset(blastIndex) : aim.Rotation * Stray());
            if (Owner == OwnerType.PlayerUI)
            {
                Audio_OnFire(null);
            }
            else if (CreateProjectile(start, rotation, blastIndex, TargetLayer).Alive is { } launched)
            {
                if (blastIndex == 0)
                    Audio_OnFire(launched);
                Show(launched, !TransitionFire);
            }
        }
    }

    /// <summary>On a flattened spiral that starts on the aim.</summary>
    Vector3 PelletOffset(int blastIndex)
    {
        var share = blastIndex / (Definition.BlastCount - 1f);
        var (sin, cos) = MathF.SinCos(MathF.Tau * share);
        return new Vector3(cos, 0.5f * sin, 0) * (share * Definition.Spread / FullSpread);
    }

    Vector3 Stray()
    {
        var most = TransitionFire ? 0 : RandomFireDirection;
        return new(Rng.Range(-most, most), Rng.Range(-most, most), 1);
    }

    void Throw(WeaponThrown thrown, Vector3 position, int blastIndex)
    {
        if (Owner.IsPlayerSide)
            thrown.Source = Source = AttackSource.Crew_Slot0;
        thrown.OwnerWeapon = this;
        fireTarget ??= position + Transform.Forward * BlindThrow;
        OnCreateThrown?.Invoke(thrown, this);

        thrown.Transform.Position = (WeaponTipLocator.Alive ?? Host).Transform.Position;
        thrown.Transform.Rotation = Transform.Rotation;
        thrown.SetThrownTargetPos(fireTarget.Value);
        (thrown.BlastIndex, thrown.AttackDamageHandler) = (blastIndex, AttackDamageHandler);
    }

    /// <summary>Gives a shot its sprite or its size, and its element's colour.</summary>
    void Dress(Projectile shot)
    {
        var element = Definition.ElementType ?? "";
        var (sprite, scale) =
            (Projectiles.GetSpriteByID(GetProjectileID()), Projectiles.GetSpriteScaleByID(GetProjectileID()));
        if (sprite.Length > 0 && element.Length > 0)
            shot.Get<ProjectileSprite>().Alive?.SetParticleSprite(sprite, element, scale);
        else if (sprite.Length == 0 && scale > 0)
            shot.Transform.LocalScale = new Vector3(scale);

        shot.MaterialSwap.Alive?.SwapMaterials(element);
        shot.MaterialColorTint.Alive?.SetElement(element);
    }

    SceneObject? HangOnMuzzle(SceneObject? template)
    {
        if (template == null)
            return null;

        var effect = template.Copy();
        effect.Name = template.Name;
        if (Transform.Parent != null)
            effect.SetLayer(Transform.Parent.Host.Layer, below: true);
        if (WeaponTipLocator != null)
        {
            effect.Transform.SetParent(WeaponTipLocator.Transform);
            effect.Transform.SetLocal(Vector3.Zero, Quaternion.Identity, effect.Transform.LocalScale);
        }

        effect.Get<MaterialColorTintMessage>().Alive?.SetElement(WeaponDBInstance?.ElementType);
        return effect;
    }

    void PoolReturn_DestroyMuzzleFlash()
    {
        UpdateMuzzleFlashObject();
        if (muzzleChargeInstance != null)
            Post(AudioReload, AudioAction.AdvanceSequence);
        Destroy(muzzleChargeInstance);
        (muzzleChargeInstance, muzzleChargeController) = (null, null);
    }
}
