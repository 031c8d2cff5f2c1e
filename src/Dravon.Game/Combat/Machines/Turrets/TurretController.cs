namespace Dravon;

/// <summary>The rig of a turret: turns and tips it onto a target with ease, and knows where its shots leave.</summary>
/// <remarks>It decides nothing. The actions of its brain give it targets; without a brain it stands still.</remarks>
public sealed partial class TurretController : Script
{
    const float AimDistance = 100;

    static readonly int TriggerHit = Animator.Hash("TriggerHit"), Firing = Animator.Hash("Firing");

    /// <summary>What attack patterns know it by.</summary>
    public string TurretName = "A Turret";

    public string YawObjectName = "root", PitchObjectName = "head";
    public Transform? YawObject, PitchObject;

    /// <summary>It is moved to the middle of the tips, so it should be no part that can be seen.</summary>
    public string FirepointObjectName = "barrel";

    public Transform? FirePointObject;

    /// <summary>Part of the names of its muzzles, and of the rounds that it shows.</summary>
    public string WeaponTipName = "weapontip", AmmoName = "ammo";

    public List<Transform> WeaponTipList = [];

    /// <summary>Shots leave from one after the other, and hide it. Without any, the tips serve.</summary>
    public List<Transform> AmmoObjects = [];

    /// <summary>-1 for the fire point.</summary>
    public int AmmoObjectIndex = -1;

    /// <summary>Plays its range "fire" at each shot.</summary>
    public TimelineController? FireTimeline;

    /// <summary>Carries the fire object, if that is found by its name.</summary>
    public TimelineThread? FireThread;

    public string FireObjectName = "";
    public Transform? FireObject;

    /// <summary>Between the shots of <see cref="TestFire"/>.</summary>
    public float ShotDelayTime = 0.5f;

    public string DestroyedVFXPositionName = "FX_Position";
    public SceneObject? DestroyedVFXPrefab, DestroyedRubblePrefab;

    TurretHitReact? turretHitReact;
    Animator? anim;
    bool menuItem;
    float shotTimer;

    public AttackPatternManager? AttackPatternManager { get; private set; }

    /// <summary>Where the barrel points, which need not be at the target.</summary>
    public Vector3 CurrentAimPos => Ahead(FirePointObject.Alive ?? PitchObject.Alive ?? Transform);

    Transform? CurrentAmmoItem => (uint)AmmoObjectIndex < AmmoObjects.Count ? AmmoObjects[AmmoObjectIndex] : null;

    // An action's late start comes before the rig's own, and asks for the patterns.
    protected override void OnCreated() =>
        (AttackPatternManager, turretHitReact, anim) = (Get<AttackPatternManager>(), Get<TurretHitReact>(), Get<Animator>());

    protected override void OnStarted()
    {
        menuItem = Host.Below<AIBrain>() == null;
        YawObject = YawObject.Alive ?? Host.PartNamed(YawObjectName);
        PitchObject = PitchObject.Alive ?? Host.PartNamed(PitchObjectName);
        if (FireObject == null && (FireObject = Host.PartNamed(FireObjectName)) != null
            && FireTimeline != null && FireThread != null)
            MachineParts.HangIntoTimeline(FireObject, FireTimeline, FireThread);

        ProcessAmmoObjects();
        ProcessWeaponTips();
        ProcessColliders();
        RestWhereItPoints();
    }

    protected override void OnLateStep()
    {
        if (menuItem)
            return;

        turretHitReact.Alive?.UpdateHitReact();
        if (Machine.Developer)
            ReadDebugKeys();
        if (TurrentControllerAlive)
            Aim();
    }

    public Transform? GetFirePosition() => CurrentAmmoItem.Alive ?? FirePointObject;

    public void HideCurrentAmmoItem() => CurrentAmmoItem.Alive?.Host.Active = false;

    /// <summary>After the last item all are shown again.</summary>
    public void IncrementFirePoint()
    {
        if (AmmoObjects.Count < 2 || ++AmmoObjectIndex < AmmoObjects.Count)
            return;

        AmmoObjectIndex = 0;
        foreach (var item in AmmoObjects)
            item.Alive?.Host.Active = true;
    }

    public void OnShotFired(int count)
    {
        AttackPatternManager.Alive?.OnShotFired(count);
        FireTimeline.Alive?.PlayRange("fire", forceUpdate: true);
    }

    public void OnReload() => AttackPatternManager.Alive?.OnReload(this);

    public void ApplyHit() => turretHitReact.Alive?.ApplyHit(Rng.OnSphere);

    public TurretHitReact? GetTurretHitReact() => Host.Below<TurretHitReact>();

    public WeaponSpinner? GetWeaponSpinner() => Host.Below<WeaponSpinner>();

    /// <returns>The explosion.</returns>
    public SceneObject? CreateDestroyedVFX(bool leaveDebris, BuildingController? ownerBuilding)
    {
        if (leaveDebris)
            MachineParts.LeaveRubble(DestroyedRubblePrefab, Transform, ownerBuilding);
        return MachineParts.ShowEffect(DestroyedVFXPrefab, (Host.Below(DestroyedVFXPositionName).Alive ?? Host).Transform);
    }

    /// <summary>Called in every step, it lets the patterns move as if the turret were firing.</summary>
    public void TestFire()
    {
        if ((shotTimer += Clock.Delta) <= ShotDelayTime)
            return;

        shotTimer = 0;
        AttackPatternManager.Alive?.OnShotFired(1);
    }

    static Vector3 Ahead(Transform part) => part.Position + part.Forward * AimDistance;

    void ProcessAmmoObjects()
    {
        if (WeaponTipList.Count == 0)
            AddAmmoObjects([.. Host.PartsNamed(AmmoName)]);
    }

    void AddAmmoObjects(List<Transform> items)
    {
        AmmoObjects.AddRange(items);
        if (items.Count > 0)
            AmmoObjectIndex = 0;
    }

    void ProcessWeaponTips()
    {
        FirePointObject = FirePointObject.Alive ?? Host.PartNamed(FirepointObjectName);
        if (WeaponTipList.Count == 0)
        {
            WeaponTipList.AddRange(Host.PartsNamed(WeaponTipName));
            if (AmmoObjects.Count == 0)
                AddAmmoObjects(WeaponTipList);
        }

        if (WeaponTipList.Count == 0 || FirePointObject == null)
            return;

        var (places, directions) = (Vector3.Zero, Vector3.Zero);
        foreach (var tip in WeaponTipList)
            (places, directions) = (places + tip.Position, directions + tip.Forward);
        FirePointObject.Position = places / WeaponTipList.Count;
        FirePointObject.Rotation = Quaternion.Look(directions);
    }

    void ProcessColliders()
    {
        foreach (var collider in Host.AllBelow<Collider>())
            collider.Host.GetOrAdd<HitInfoRedirector>().Target = Host;
    }

    void ReadDebugKeys()
    {
        if (Input.Held(Key.W))
            ApplyHit();
        if (Input.Pressed(Key.T))
        {
            SetNewTargetPosition(Transform.Position + Rng.OnSphere * new Vector3(50, 30, 50) + Vector3.Up * 15, true);
            TrackingTarget.Alive?.Position = VTargetPosition;
        }

        if (Input.Pressed(Key.H))
            anim.Alive?.SetTrigger(TriggerHit);
        if (Input.Pressed(Key.F) && anim != null)
            anim.SetBool(Firing, !anim.GetBool(Firing));
    }
}
