using Loyalty = Dravon.EnemyTargetManager.Loyalty;

namespace Dravon;

// Who the character is, whom it belongs to, and how it is shown.
public sealed partial class AIBrain
{
    public enum EnemyType
    {
        Unknown,
        Female,
        Heavy,
        Light,
        Tank,
        Slim,
        Turret,
        Mine,
        Vehicle,
        MechBoss,
    }

    /// <summary>The first piece that is found in the archetype's name decides.</summary>
    static readonly (string Piece, EnemyType Type)[] EnemyTypeDecode =
    [
        ("vehicle", EnemyType.Vehicle), ("feml", EnemyType.Female), ("hevy", EnemyType.Heavy),
        ("lght", EnemyType.Light), ("tank", EnemyType.Tank), ("slim", EnemyType.Slim),
        ("turret", EnemyType.Turret), ("mine", EnemyType.Mine), ("mech", EnemyType.MechBoss),
    ];

    [AlsoNamed("enemyType")] public EnemyType Type;
    public Loyalty EnemyLoyalty;

    /// <summary>The building that it defends.</summary>
    [Runtime] public BuildingController? OwnerBuilding;

    /// <summary>The first part of its controller's name.</summary>
    [Runtime] public string AnimSetString = "";

    /// <summary>Added to the damage string of its colliders.</summary>
    string damageModifierString = "";

    string weaponTypeAnimString = "";
    float bodyScale = 1;

    public List<TargetMarker> TargetMarkers { get; } = [];

    public AnimatorGraph? AnimController { get; private set; }

    public bool IsRendering { get; private set; } = true;

    /// <summary>The place at which it came into the picture, until it leaves.</summary>
    public PVPEnemyTriggerMarker? PvpTriggerMarker { get; private set; }

    /// <summary>The colour of its body.</summary>
    public DamageElement Element => OwnerChar.Alive?.DamageHandlerRef?.GetDamageElement() ?? DamageElement.Undefined;

    public bool IsDead => OwnerChar != null && OwnerChar.IsDead();

    /// <summary>Its building is under attack, or it has none.</summary>
    public bool IsInFight =>
        AliveState is DravonGameController.AliveState.Attack or DravonGameController.AliveState.Attack_Silent;

    /// <summary>With a building, the character moves under its spawn node and goes wherever that goes.</summary>
    public void SetOwnerBuilding(bool fallbackToActiveBuilding)
    {
        if (SpawnNode.Alive is EnemyBaseSpawn spawn)
        {
            OwnerBuilding = spawn.BuildingOwner;
            if (OwnerBuilding != null)
            {
                Transform.SetParent(spawn.Transform);
                SetScale(bodyScale);
            }
        }

        if (OwnerBuilding == null && fallbackToActiveBuilding)
            OwnerBuilding = DravonGameController.Instance.GetActiveBuilding(true);
        foreach (var marker in TargetMarkers)
            marker.BuildingOwner = OwnerBuilding;
    }

    /// <summary>The size outlasts the move under the spawn node.</summary>
    public void SetScale(float scale) => Transform.LocalScale = new Vector3(bodyScale = scale);

    public void SetHealthFromOwnerBuilding()
    {
        if (OwnerBuilding.Alive?.GetCurrentHealth() is { } health)
            OwnerChar.Alive?.HealthComponent.Alive?.SetFullHealth(health, health);
    }

    public void SetBuildingHealthFromAIHealth(bool initialiseMaxHealth)
    {
        if (OwnerChar.Alive?.HealthComponent.Alive is { } health)
            OwnerBuilding.Alive?.SetHealth(health.Value, initialiseMaxHealth ? health.MaxHealth : -1);
    }

    public void SetRender(bool bRender, bool bForce)
    {
        if (bRender == IsRendering && !bForce)
            return;

        OwnerEnemyController.Alive?.SetRender(bRender);
        IsRendering = bRender;
    }

    /// <summary>Takes the character out of play.</summary>
    public void HandleRemoval()
    {
        if (PvpTriggerMarker != null)
            PVPEnemyTriggerMarkerManager.Instance.ReleaseMyMarker(PvpTriggerMarker);
        PvpTriggerMarker = null;
        OwnerChar.Alive?.SetFlaggedForRemoval();
    }

    /// <param name="pvpPos">"melee", "ranged" or "midranged"; anything else for an ordinary place.</param>
    public PVPEnemyTriggerMarker? TakeTriggerMarker(string pvpPos) =>
        PvpTriggerMarker = PVPEnemyTriggerMarkerManager.Instance.FindMeAMarker(pvpPos switch
        {
            "melee" => PVPEnemyTriggerMarker.Usage.Melee,
            "ranged" => PVPEnemyTriggerMarker.Usage.Ranged,
            "midranged" => PVPEnemyTriggerMarker.Usage.MidRange,
            _ => PVPEnemyTriggerMarker.Usage.Normal,
        });

    /// <summary>Puts one of the brains' effects at the character's feet.</summary>
    public SceneObject? ShowEffect(string key, DamageElement element)
    {
        if (GameResourceHolder.Instance.Alive?.GetAIBrainPrefab(key).Alive is not { } template)
            return null;

        var effects = SceneManager.GetPartition(PartitionID.VFX).Transform;
        var effect = SceneManager.ObjectPools?.Instantiate(template, Transform.Position, Quaternion.Identity, effects);
        effect.Alive?.Get<MaterialColorTintMessage>().Alive?.SetElement(element);
        return effect;
    }

    /// <summary>Takes over the markers that the character's template brings along.</summary>
    /// <param name="forceNewType">Without it, only markers that have no type get this one.</param>
    public void AddTargetMarker(
        TargetMarker.TargetType targetType, bool assignBuilding, bool forceActive, bool forceNewType)
    {
        TargetMarkers.Clear();
        Host.AllBelow(TargetMarkers, inactive: false);
        foreach (var marker in TargetMarkers)
        {
            if (forceNewType || marker.Type == TargetMarker.TargetType.NONE)
                marker.Type = targetType;
            marker.SetOwnerObject(Host);
            if (assignBuilding)
                marker.BuildingOwner = OwnerBuilding;
            marker.ForceIntoActiveList = forceActive;
        }
    }

    public void DisableTargetMarkers()
    {
        foreach (var marker in TargetMarkers)
            marker.Type = TargetMarker.TargetType.Disabled;
    }

    /// <summary>By the archetype's name; one that tells nothing leaves the type as it is.</summary>
    public void SetEnemyType()
    {
        foreach (var (piece, type) in EnemyTypeDecode)
        {
            if (!ArchetypeName.Contains(piece, StringComparison.OrdinalIgnoreCase))
                continue;

            Type = type;
            return;
        }
    }

    public void SetEnemyType(EnemyType type) => Type = type;

    public Weapon.OwnerType GetWeaponOwnerType() => (EnemyLoyalty, Type) switch
    {
        (Loyalty.Attacker, _) => Weapon.OwnerType.PlayerAI,
        (_, EnemyType.Turret) => Weapon.OwnerType.EnemyTurret,
        (_, EnemyType.Vehicle) => Weapon.OwnerType.EnemyVehicle,
        (_, EnemyType.MechBoss) => Weapon.OwnerType.EnemyBoss,
        _ => Weapon.OwnerType.Enemy,
    };

    /// <param name="modifier">A damage string with "." for each blank; an empty one changes nothing.</param>
    public void ProcessDamageModifier(string modifier)
    {
        if (modifier.Length > 0)
            damageModifierString = $" {modifier.Replace('.', ' ')}";
    }

    public string GetDamageModifierString() => damageModifierString;

    public Loyalty GetLoyalty() => EnemyLoyalty;

    public Loyalty GetTargetLoyalty() => EnemyTargetManager.GetOppositeLoyalty(EnemyLoyalty);

    /// <summary>Those whom it fights.</summary>
    public EnemyTargetGroup? GetEnemyTargetGroup() =>
        EnemyTargetManager.Instance.GetEnemyTargetGroup(GetTargetLoyalty());

    public Animator? FindAnimator() => this.AssetInstance()?.Animator.Alive ?? Host.Below<Animator>();

    /// <param name="weaponType">"RO", "SH" or "FL": the last part of its controller's name.</param>
    public void SetAnimControllerWeaponType(string weaponType) => weaponTypeAnimString = weaponType;

    public string GetAnimControllerFullName(string name, EnemyType type)
    {
        var body = type switch
        {
            EnemyType.Female => $"{name}_FEML",
            EnemyType.Heavy => $"{name}_HEVY",
            EnemyType.Tank => $"{name}_TANK",
            EnemyType.Slim => $"{name}_SLIM",
            EnemyType.MechBoss => "MECH_BOSS",
            EnemyType.Unknown or EnemyType.Light or EnemyType.Turret or EnemyType.Mine or EnemyType.Vehicle => name,
        };
        return body.Length > 0 && weaponTypeAnimString.Length > 0 ? $"{body}_{weaponTypeAnimString}" : body;
    }

    /// <summary>Bodies without a controller of their own in this set borrow the heavy one's.</summary>
    public void SetAnimController(string name)
    {
        if (!SetAnimController_Raw(GetAnimControllerFullName(name, Type))
            && Type is EnemyType.Female or EnemyType.Tank or EnemyType.Slim)
            SetAnimController_Raw(GetAnimControllerFullName(name, EnemyType.Heavy));
    }

    public bool SetAnimController_Raw(string name)
    {
        var controller = name.Length > 0 ? GameAssetManager.Instance.AnimController(name.ToUpperInvariant()) : null;
        SetAnimController(controller);
        return controller != null;
    }

    public void SetAnimController(AnimatorGraph? controller)
    {
        if (controller == null)
            return;

        AnimController = controller;
        if (OwnerAnim == null)
            return;

        OwnerAnim.Controller = controller;
        OwnerAnim.ApplyRootMotion = false;
        OwnerAnim.Host.GetOrAdd<IKProxy>();
    }
}
