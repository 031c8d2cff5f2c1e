namespace Dravon;

/// <summary>A character that fights, on either side. Its brain's actions drive it.</summary>
public partial class EnemyBaseController : CharController, IPoolRecycleable
{
    public static readonly int DeadID = Animator.Hash("Dead"), DeathID = Animator.Hash("Death");

    static readonly Vector3 OutOfSight = new(-10000);

    public bool CanUseGrenades;

    /// <summary>For the actions that let it die.</summary>
    [Runtime] public float FadeOutTime;

    /// <summary>What is added to the damage string of its body.</summary>
    [Runtime] public string DamageReceiveString = "";

    /// <summary>A member of the squad: blasts and skills spare it.</summary>
    [Runtime] public bool IsFriendly;

    /// <summary>The card of a squad member; null for an enemy.</summary>
    [Runtime] public MetaCard? MetaCard;

    CardDefinition? cardDefinition;
    bool isFemale;

    /// <summary>The character that it shoots at. It keeps one until somebody sets another.</summary>
    [Runtime] public SceneObject? EnemyTarget { get; set; }

    /// <summary>A skill has brought this member back.</summary>
    [Runtime] public bool Revived { get; set; }

    public EnemyBaseSpawn? EnemySpawnNode => SpawnNode.Alive as EnemyBaseSpawn;

    /// <summary>Seconds since it was spawned.</summary>
    public float Age { get; private set; }

    /// <summary>Only a member of the squad follows the route.</summary>
    public RouteHandler? RouteHandler { get; private set; }

    public string MetaFID => MetaCard?.FID ?? "";

    public SquadCardDefinition? SquadCardDefinition => cardDefinition as SquadCardDefinition;

    public HeroCardDefinition? HeroCardDefinition => cardDefinition as HeroCardDefinition;

    protected override void OnStep()
    {
        Age += Clock.Delta;
        if (AutokillOnDisable && SpawnNode.Alive is { Host.ActiveInHierarchy: false } && !IsDead())
        {
            if (LevelController.IsLevelExiting())
                Host.Active = false; // the screen is dark by now, and a fall would be heard
            else
                Hit(new HitInfo { Damage = HitInfo.REMOVE_DAMAGE, Type = HitInfo.DamageType.RemoveHit, NoXP = true });
        }

        EnemyTargetSelect();
        UpdateRemovalCheck();
        base.OnStep();
    }

    protected override void OnDisabled() => GetWeaponProjectile().Alive?.EnemyFireReallyEnd();

    /// <summary>An island of the front end goes with all its guards.</summary>
    protected override void OnDestroyed()
    {
        if (EnemyManager.ValidInstance)
            EnemyManager.RemoveFromEnemyList(this);
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        (Age, EnemyTarget, AutokillOnDisable) = (0, null, true);
        (ShotsToFire, BurstCountAI, AimDelay, fireDelay) = (0, -1, 0, 0);
        ClearFlaggedForRemoval();

        // Members and another captain's defenders share their skins, and so their bodies.
        (IsFriendly, Revived, MetaCard, cardDefinition) = (false, false, null, null);
        RequiresHealthHUD = SpecialTarget = false;
    }

    public void PoolObject_OnDestroy()
    {
        foreach (var attacker in Host.AllBelow<RepeatAttacker>())
            Destroy(attacker);
        EnemyManager.RemoveFromEnemyList(this);
    }

    public override bool IsDead() => HealthComponent.Alive?.IsDead() == true;

    public override bool IsFemale() => isFemale;

    public void SetFemale(bool female) => isFemale = female;

    public override bool CanBeHit(bool explosion) =>
        AiBrain.Alive?.OkToShoot != false && HealthComponent.Alive?.WasRecentlyAlive() == true && !IsDead();

    public override void Hit(HitInfo hitinfo)
    {
        if (AiBrain.Alive is { IsPlayerControlled: true } && !IsDead())
            CameraManager.TakeHit(hitinfo);
        base.Hit(hitinfo);
    }

    public override void GetScore(HitInfo hitInfo) =>
        (hitInfo.ScoreReward, hitInfo.HitBonus) = (0, IsCivilian() ? HitBonus.Civilian : 0);

    public void PostSpawn()
    {
        EnemyTargetSelect();
        RefreshLayers();
    }

    public PlayerBaseSpawn? GetPlayerSpawner() => SpawnNode.Alive as PlayerBaseSpawn;

    public void InitialiseRouteHandler()
    {
        if (GetPlayerSpawner().Alive is { } spawner)
            (RouteHandler ??= new RouteHandler()).Initialise(spawner, Host);
    }

    public void DestroyRouteHandler() => RouteHandler = null;

    public void OnSpawnSquadMember(MetaCard squadCard) => (MetaCard, cardDefinition) =
        (squadCard, CardDefinitionManager.Instance.CardDefinition(squadCard.FID));

    public void SignalActionSceneOnDeath()
    {
        if (EnemySpawnNode.Alive is { SendCompletionForEachKill: true } node)
            ActionElement.OnElementComplete(node.Host);
    }

    /// <summary>Takes the first living character of the other side, unless it has a target.</summary>
    public void EnemyTargetSelect()
    {
        if (EnemyTarget != null || LevelBuilder.Instance.IsEditorLevel())
            return;

        var wanted = AiBrain.Alive?.GetTargetLoyalty() ?? EnemyTargetManager.Loyalty.None;
        foreach (var other in EnemyManager.Instance.EnemyList)
        {
            if (other == null || other.AiBrain.Alive?.EnemyLoyalty != wanted
                || !other.IsActive() || other.IsDead() || other.IsFlaggedForRemoval())
                continue;

            EnemyTarget = other.Host;
            return;
        }
    }

    /// <returns>False without a target.</returns>
    public bool FaceTarget(float t)
    {
        if (EnemyTarget == null)
            return false;

        RotateTowardsDest(t, EnemyTarget.Transform.Position, out _);
        return true;
    }

    public void RefreshLayers()
    {
        MoveToLayer(Transform, (int)(IsSquad() ? Layers.User_NearRenderEnemy : Layers.User_Enemy));
        foreach (var gun in WeaponProjectileList)
            gun.Alive?.Host.SetLayer(WeaponLayer, below: true);
    }

    public void SetRender(bool b)
    {
        this.AssetInstance()?.Show(b);
        for (var i = 0; i < Weapons.Count && !WeaponDetached; i++)
        {
            if (Weapons[i] != null)
                Switch<Renderer>(Weapons[i].Host, b);
        }

        using var worn = new Scratch<MoveObjectToRig>();
        Host.AllBelow(worn.List);
        foreach (var part in worn.List)
            part.Host.Active = b;
        if (!b)
            HealthComponent.Alive?.ClearHealthBar();
    }

    public void SetAnimOverride(EnemyManager.AnimOverride animOverride)
    {
        if (animOverride == EnemyManager.AnimOverride.MeleeTwoHanded && Anim != null && Anim.Controller != null)
            Anim.Controller = GameAssetManager.Instance.AnimController("ENEMY_MELEE_2HANDED");
    }

    public void UpdateRemovalCheck()
    {
        if (!IsFlaggedForRemoval())
            return;

        if (SpecialTarget)
        {
            MissionManager.Instance.ClearScoreMultiplier();
            Audio.Post("Hud/Kill_Multiplier_Lost", Host);
        }

        ClearFlaggedForRemoval();
        DestroyEnemyAndWeapons();
        EnemyManager.RemoveFromEnemyList(this);
    }

    public void DestroyBrain()
    {
        Destroy(AiBrain);
        AiBrain = null;
    }

    public void DestroyEnemyAndWeapons()
    {
        Anim.Alive?.StopMatching();
        Destroy(Anim.Alive?.Get<IKProxy>()); // the body's next brain brings its own, without this one's listeners
        DestroyRouteHandler();
        StopListeningToWeapons();
        ShedEverything();
        DestroyBrain();
        HealthComponent.Alive?.DestroyHudIcons();
        EnemySpawnNode.Alive?.OnEnemyRemoved(this);
        Transform.Position = OutOfSight;
        Pooled.Release(Host);
        EnemyManager.EnemyHasDied();
    }
}
