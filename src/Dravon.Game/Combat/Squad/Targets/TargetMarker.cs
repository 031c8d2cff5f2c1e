namespace Dravon;

/// <summary>Something that can be aimed at.</summary>
public sealed class TargetMarker : Script, IPoolRecycleable
{
    [Flags]
    public enum TargetType
    {
        NONE = 0,
        Squad = 1,
        EnemyTroop = 2,
        EnemyTurret = 4,
        Environment = 8,
        Projectile = 16,

        /// <summary>Widens what the camera frames, but is nobody's target.</summary>
        ViewMod = 32,

        BuildingFocus = 64,
        ALL = 127,
        SquadLeader = 128,
        EnemySplashOnly = 256,
        Disabled = 1 << 20,
    }

    public string TargetName = "";
    [AlsoNamed("targetType")] public TargetType Type = TargetType.ALL;

    /// <summary>From its own object, along the world's axes.</summary>
    public Vector3 VTMOffset;

    /// <summary>If set, the marker is wherever this is.</summary>
    public Transform? ParentTransform;

    /// <summary>It is active wherever it is, and whichever building is under attack.</summary>
    public bool ForceIntoActiveList;

    /// <summary>Multiplies its score as a target.</summary>
    public float WeightMultiplier = 1;

    public BuildingController? BuildingOwner;

    /// <summary>Takes the hits that are aimed at this marker.</summary>
    [Runtime] public SceneObject? RedirectOwnerObj;

    [Runtime] public bool DamageLevelEnvironmentType;

    readonly List<Collider> colliders = [];
    Body? rbody;

    /// <summary>As of the last late step.</summary>
    public Vector3 VWorldPos { get; private set; }

    /// <summary>In pixels, with z = 0.</summary>
    public Vector3 VScreenPos { get; private set; }

    public bool InActiveList { get; internal set; }

    /// <summary>It has no position yet.</summary>
    public bool FirstFrame { get; private set; } = true;

    public EnemyBaseController? EnemyController { get; private set; }

    public DestructibleGroup? DesGroup { get; private set; }

    public BuildingDestructibleGroup? BdGroup { get; private set; }

    /// <summary>Only the marker of a building has one.</summary>
    public float? BoundsRadius { get; private set; }

    public SceneObject? OwnerObj { get; private set; }

    public CharController? OwnerChar { get; private set; }

    public Projectile? OwnerProjectile { get; private set; }

    /// <summary>An object has one marker: a second call gives the first one a new creator.</summary>
    public static TargetMarker AddTargetMarker(SceneObject on)
    {
        var marker = on.GetOrAdd<TargetMarker>();
        (marker.EnemyController, marker.DesGroup, marker.BdGroup, marker.BoundsRadius) = (null, null, null, null);
        return marker;
    }

    public static TargetMarker AddTargetMarker(EnemyBaseController enemy)
    {
        var marker = AddTargetMarker(enemy.Host);
        marker.EnemyController = enemy;
        return marker;
    }

    public static TargetMarker AddTargetMarker(DestructibleGroup group, SceneObject on)
    {
        var marker = AddTargetMarker(on);
        marker.DesGroup = group;
        return marker;
    }

    public static TargetMarker AddTargetMarker(BuildingDestructibleGroup group, float radius)
    {
        var marker = AddTargetMarker(group.Host);
        (marker.BdGroup, marker.BoundsRadius) = (group, radius);
        return marker;
    }

    protected override void OnEnabled()
    {
        TargetMarkerManager.Instance.AddMarker(this);
        UpdateBuildingOwner();
    }

    protected override void OnStarted() => TargetMarkerManager.Instance.AddMarker(this);

    protected override void OnLateStep()
    {
        VWorldPos = ParentTransform.Alive?.Position ?? rbody.Alive?.WorldCenterOfMass ?? Transform.Position + VTMOffset;
        if (InActiveList && CameraManager.GetMainCamera().Alive is { } camera)
            Project(camera);
        FirstFrame = false;
    }

    protected override void OnDisabled() => Withdraw();

    protected override void OnDestroyed()
    {
        Withdraw();
        EnemyController = null;
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        FirstFrame = true;
        UpdateBuildingOwner();
    }

    public void PoolObject_OnDestroy() => Withdraw();

    public bool Matches(TargetType mask) => (Type & mask) != 0;

    /// <summary>Set the type first: a projectile's marker is bound differently.</summary>
    public void SetOwnerObject(SceneObject owner)
    {
        OwnerObj = owner;
        if (Type == TargetType.Projectile)
        {
            (OwnerChar, OwnerProjectile) = (null, owner.Get<Projectile>());
            return;
        }

        OwnerProjectile = null;
        OwnerChar = owner.Get<CharController>().Alive ?? RedirectOwnerObj.Alive?.Get<CharController>();
        colliders.Clear();
        OwnerChar.Alive?.Host.AllBelow(colliders);
    }

    /// <summary>Whether the object carries one of the colliders of the marker's character.</summary>
    public bool LinkedToCollider(SceneObject part)
    {
        foreach (var collider in colliders)
        {
            if (collider.Host == part)
                return true;
        }

        return false;
    }

    public void SetPositioningByRigidBodyCentre() => rbody = Get<Body>();

    public void UpdateBuildingOwner()
    {
        if ((EnemyController.Alive ?? OwnerChar).Alive is { } character)
            BuildingOwner = character.AiBrain.Alive?.OwnerBuilding;
        else
            BuildingOwner =
                BdGroup != null ? BdGroup.OwnerBuilding : DravonGameController.Instance.GetActiveBuilding(true);
    }

    internal void Project(Camera camera) => VScreenPos = camera.WorldToScreen(VWorldPos) with { Z = 0 };

    void Withdraw()
    {
        if (TargetMarkerManager.ValidInstance)
            TargetMarkerManager.Instance.RemoveMarker(this);
        BuildingOwner = null;
    }
}

/// <summary>The point of a character or object at which it is aimed.</summary>
public sealed class DefaultTargetMarker : Script;
