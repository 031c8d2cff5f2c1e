namespace Dravon;

/// <summary>The rig of a gun on a vehicle, a flak or a mech: follows its target smoothly, and has the muzzles.</summary>
/// <remarks>It never fires. It turns its pivots in the step, so no clip may pose them.</remarks>
public sealed partial class VehicleWeapon : Script
{
    /// <summary>Parts that are not set are found by these names, which must match exactly.</summary>
    public string YawObjName = "", PitchObjName = "", FireObjectName = "";

    public List<string> WeaponTipNames = [], AmmoNames = [];
    public Transform? YawObject, PitchObject;
    public List<Transform> WeaponTips = [];

    /// <summary>One for each tip: it is hidden from its shot until all have been fired.</summary>
    public List<Renderer> AmmoRenderers = [];

    /// <summary>Plays its range "fire" at each shot, if the thread is set too.</summary>
    public TimelineController? FireTimeline;

    public TimelineThread? FireThread;
    public SceneObject? FireObject;
    public TurretHitReact? TurretHitReact;
    public string DestroyedVFXPositionName = "FX_Position";
    public SceneObject? DestroyedVFXPrefab, DestroyedRubblePrefab;

    /// <summary>For whoever makes a rig of a turret: see <see cref="ProcessTurretController"/>.</summary>
    public TurretController? TurretController;

    public string WeaponRef = "WEAPON NAME";

    int weaponTipIndex;

    protected override void OnStarted() => Setup(Host, forceRefresh: false);

    protected override void OnLateStep() => TurretHitReact.Alive?.UpdateHitReact();

    public void Setup(SceneObject root, bool forceRefresh)
    {
        if (forceRefresh)
            (WeaponTips, AmmoRenderers, FireObject) = ([], [], null);

        PitchObject = PitchObject.Alive ?? Find(PitchObjName);
        YawObject = YawObject.Alive ?? Find(YawObjName);
        if (WeaponTips.Count == 0)
            WeaponTips.AddRange(WeaponTipNames.Select(Find).OfType<Transform>());
        if (AmmoRenderers.Count == 0)
            AmmoRenderers.AddRange(AmmoNames.Select(name => Find(name).Alive?.Get<Renderer>()).OfType<Renderer>());
        if (FireTimeline != null && FireThread != null && FireObject == null && Find(FireObjectName).Alive is { } recoiling)
        {
            FireObject = recoiling.Host;
            MachineParts.HangIntoTimeline(recoiling, FireTimeline, FireThread);
        }

        TurretHitReact = TurretHitReact.Alive ?? Get<TurretHitReact>();
        foreach (var collider in root.AllBelow<Collider>())
        {
            var redirector = collider.Host.GetOrAdd<HitInfoRedirector>();
            redirector.Target = redirector.Target.Alive ?? Host;
        }

        Transform? Find(string name) => name.Length > 0 ? root.Below(name).Alive?.Transform : null;
    }

    /// <summary>One tip is enough.</summary>
    public bool HasMultipleWeaponTips() => WeaponTips.Count > 0;

    /// <summary>The muzzle whose turn it is; the pitch pivot of a rig without any.</summary>
    public Transform? GetWeaponPositioner() =>
        WeaponTips.Count == 0 ? PitchObject : WeaponTips[weaponTipIndex %= WeaponTips.Count];

    public Transform? GetNextWeaponPositioner()
    {
        weaponTipIndex++;
        var muzzle = GetWeaponPositioner();
        for (var i = 0; i < AmmoRenderers.Count && weaponTipIndex < AmmoRenderers.Count; i++)
            AmmoRenderers[i].Alive?.Enabled = i >= weaponTipIndex;
        return muzzle;
    }

    public void PlayFireAnimation()
    {
        if (FireThread != null)
            FireTimeline.Alive?.PlayRange("fire");
    }

    public void ApplyHit() => TurretHitReact.Alive?.ApplyHit(Rng.OnSphere);

    /// <returns>The explosion.</returns>
    public SceneObject? CreateDestroyedVFX(bool leaveDebris, BuildingController? ownerBuilding)
    {
        if (leaveDebris)
            MachineParts.LeaveRubble(DestroyedRubblePrefab, Transform, ownerBuilding);
        return MachineParts.ShowEffect(
            DestroyedVFXPrefab, Helper.FindInChildren(Transform, DestroyedVFXPositionName).Alive ?? YawObject.Alive ?? Transform);
    }

    /// <summary>Turns its references into names, so that it can serve another model.</summary>
    public void ProcessNames()
    {
        (YawObjName, PitchObjName) = (YawObject.Alive?.Name ?? YawObjName, PitchObject.Alive?.Name ?? PitchObjName);
        (WeaponTipNames, WeaponTips) = ([.. WeaponTips.Where(tip => tip != null).Select(tip => tip.Name)], []);
    }

    /// <summary>Takes the names of the parts that a turret would use, and its effects.</summary>
    public void ProcessTurretController()
    {
        var turret = TurretController.Alive ?? Get<TurretController>();
        TurretController = null;
        if (turret == null)
            return;

        (WeaponTips, AmmoRenderers) = ([], []);
        (WeaponTipNames, AmmoNames) = (Names(turret.WeaponTipName), Names(turret.AmmoName));
        YawObjName = Host.PartNamed(turret.YawObjectName).Alive?.Name ?? YawObjName;
        PitchObjName = Host.PartNamed(turret.PitchObjectName).Alive?.Name ?? PitchObjName;
        WeaponRef = turret.TurretName.ToUpperInvariant();
        (DestroyedVFXPositionName, DestroyedVFXPrefab, DestroyedRubblePrefab) =
            (turret.DestroyedVFXPositionName, turret.DestroyedVFXPrefab, turret.DestroyedRubblePrefab);

        List<string> Names(string piece) =>
            [.. Host.PartsNamed(piece).Where(part => part.Host.ActiveInHierarchy).Select(part => part.Name)];
    }
}
