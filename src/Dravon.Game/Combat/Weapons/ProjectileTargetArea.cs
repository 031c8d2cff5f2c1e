namespace Dravon;

/// <summary>
/// A strike or a mine: it does not fly, but is put down on the battlefield. The timeline on its object then drives
/// it, from the range "Announce" on, and calls back for waits and damage.
/// </summary>
public sealed class ProjectileTargetArea : Projectile
{
    public enum AreaType
    {
        /// <summary>Anywhere on the ground in the lower part of the picture.</summary>
        ScreenSpace,

        /// <summary>The same, level with the player.</summary>
        PlayerLine,
        Player,
        Camera,
        IntroCutscene,
        EnemySpawnPoints,
        EnemyPositions,
    }

    const string Explode = "Explode", Disarm = "Disarm", DisarmSkill = "disarmMine";
    const float Off = -1, ScreenMarginPixels = 0.025f, DeployHeight = 1.5f;

    static readonly Quaternion AboutTurn = Quaternion.Euler(0, 180, 0);

    [AlsoNamed("areaType")] public AreaType Area;
    public bool DestroyedBySplashDamage;

    /// <summary>On the player, it comes down where his way will have taken him after so many seconds.</summary>
    public float Lead;

    TimelineController? timeline;
    float waitDelay = Off, proximityA = Off, proximityB = Off;
    string postWaitJumpRange = Explode, proximityAJumpRange = Explode, proximityBJumpRange = Explode;
    bool proximity2D = true;

    static BuildingController? ActiveBuilding =>
        DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: false).Alive;

    string? ActiveRange => timeline.Alive?.ActiveRange?.Identifier;

    bool IsMine => ProjectileType == WeaponDatabase.AmmoType.Mine;

    /// <summary>Outside a fight a strike does no harm.</summary>
    public static bool ActiveOk() => CameraManager.Instance.IsSettledInShooterMode(1)
        && DravonGameController.Instance.GetMode() == DravonGameController.GameMode.SectionPlay;

    protected override void OnStarted()
    {
    }

    protected override void OnStep()
    {
        SetLifeTime(float.MaxValue);
        if (timeline == null)
            return;

        UpdateWaitDelay();
        if (waitDelay <= 0 && SquadController.Instance.GetActiveSquadMember().Alive is { } member)
            ProximityCheckPlayer(member.Host);
        if (IsMine && ActiveBuilding.Alive is { Destroyed: true } && ActiveRange is not (null or Disarm))
            Play(Disarm);
    }

    public override void PoolObject_Start()
    {
        base.PoolObject_Start();
        waitDelay = proximityA = proximityB = Off;
    }

    public override void OnFire(WeaponProjectile firedWeapon)
    {
        base.OnFire(firedWeapon);
        Speed = 0;
        SetLifeTime(float.MaxValue);
        Place();
        timeline = Get<TimelineController>();
        timeline.Alive?.PlayRange("Announce", forceUpdate: true);
    }

    /// <summary>An event of its timeline.</summary>
    [Callable]
    public void OnFireEvent(SendFireData cbData)
    {
        StartWaiting(cbData);
        var (position, rotation) = (Transform.Position, Transform.Rotation);
        if (cbData.GenerateVolumeDamage && ActiveOk() && WeaponDBInstance is { } weapon)
        {
            VolumeDamage.Spawn(
                position, AttackDamageHandler, weapon.SplashRadius, weapon.SplashLifetime, AttackSource,
                weapon.FriendlyID ?? "", null);
        }

        if (cbData.DeployWeapon.Length > 0 && ActiveOk())
            Deploy(cbData.DeployWeapon);
        if (cbData.Killme)
            Pooled.Release(Host);
        if (cbData.GenerateHitFX && Pooled.Show(HitEffectEnvironment, position).Alive is { } effect)
        {
            effect.Transform.Rotation = rotation;
            effect.Get<MaterialColorTintMessage>().Alive?.SetElement(WeaponDBInstance?.ElementType);
        }
    }

    /// <summary>Hits any one member of the squad with so many percent of its attack.</summary>
    public void OnApplyDamageToSquadMember(float percentToApply)
    {
        SquadController.Instance.RefreshSquadControllers(forceCleanUp: false);
        if (SquadController.Instance.GetRandomSquadMember().Alive is not { } member)
            return;

        var hit = new HitInfo
        {
            HitPoint = member.Transform.Position,
            AttackDamageHandler = AttackDamageHandler,
            ReceiverDamageHandler = member.DamageHandlerRef,
            Type = HitInfo.DamageType.HitInactive,
            AttackSource = AttackSource,
            AttackingObject = this,
        };
        member.Hit(hit, percentToApply);
        WeaponStatManager.RegisterExplosionHit(hit);
    }

    public void HitBySplashDamage()
    {
        if (DestroyedBySplashDamage && ActiveRange is { } range && range != proximityAJumpRange)
            Play(proximityAJumpRange);
    }

    public void RepositionWithinGameplayArea(bool onLine)
    {
        if (CameraManager.GetMainCamera().Alive is not { } camera)
            return;

        var point = new Vector2(
            Rng.Range(Playfield.Left + ScreenMarginPixels, Playfield.Right - ScreenMarginPixels),
            Rng.Range(ScreenMarginPixels, Window.Height * 0.4f));
        if (ActiveBuilding.Alive is not { } building)
            return;

        if (onLine && AIBrainManager.MainPlayer != null)
            point.Y = camera.WorldToScreen(AIBrainManager.MainPlayer.Transform.Position).Y;
        else if (!onLine && building.GetCameraViewType() == CameraManager.ShooterCamMode.Shallow)
            point.Y = Rng.Range(ScreenMarginPixels, Window.Height * 0.2f);

        var ray = camera.ScreenRay(point);
        if (!ray.Hits(new Plane(Vector3.Up, -building.Transform.Position.Y), out var distance))
            return;

        var spot = ray.At(distance);
        (Transform.Rotation, Transform.Position) = (Quaternion.Look((spot - Transform.Position).Flat), spot);
    }

    void Place()
    {
        switch (Area)
        {
            case AreaType.ScreenSpace or AreaType.PlayerLine:
                RepositionWithinGameplayArea(onLine: Area == AreaType.PlayerLine);
                break;
            case AreaType.Player when AIBrainManager.MainPlayer != null:
                Transform.Position = AIBrainManager.MainPlayer.Transform.Position + AIBrainManager.Instance.WayAhead(Lead);
                Transform.Rotation = Quaternion.Look(Transform.Forward.Flat);
                break;
            case AreaType.Camera:
                PlaceAt(CameraManager.GetMainCamera().Alive?.Transform);
                break;
            case AreaType.IntroCutscene:
                PlaceAt(DravonGameController.Instance.DropOffHelicopter.Alive?.Transform);
                break;
            case AreaType.EnemySpawnPoints:
                PlaceAtSpawnNode();
                break;
            case AreaType.EnemyPositions:
                PlaceAtEnemy();
                break;
        }
    }

    void PlaceAt(Transform? place)
    {
        if (place != null)
            (Transform.Position, Transform.Rotation) = (place.Position, place.Rotation);
    }

    void PlaceFacing(Transform other, Vector2 offset)
    {
        var height = ActiveBuilding.Alive?.Transform.Position.Y ?? other.Position.Y;
        Transform.Position = new(other.Position.X + offset.X, height, other.Position.Z + offset.Y);
        Transform.Rotation = AboutTurn * other.Rotation;
    }

    void PlaceAtSpawnNode()
    {
        if (ActiveBuilding.Alive?.Host.AllBelow<CharBaseSpawn>() is { Length: > 0 } nodes)
            PlaceFacing(nodes[Rng.Range(0, nodes.Length)].Transform, Rng.InCircle * (nodes.Length == 1 ? 4 : 1));
    }

    void PlaceAtEnemy()
    {
        if (EnemyManager.Instance.GetRandomEnemy().Alive is not { } enemy)
        {
            Transform.Position += Transform.Forward * Rng.Range(3f, 4f) + Transform.Right * Rng.Range(-2f, 2f);
            return;
        }

        PlaceFacing(enemy.Transform, Vector2.Zero);
        if (enemy.AiBrain.Alive is { Type: AIBrain.EnemyType.MechBoss })
            Transform.Position -= Transform.Forward * 3;
    }

    void StartWaiting(SendFireData data)
    {
        waitDelay = data.Waiting switch
        {
            SendFireData.WaitMode.None => Off,
            SendFireData.WaitMode.DelayBulletLife => WeaponDBInstance?.BulletLifetime ?? Off,
            SendFireData.WaitMode.RandomDelay or SendFireData.WaitMode.Proximity =>
                Rng.Range(data.DelayMin, data.DelayMax),
        };
        if (data.Waiting != SendFireData.WaitMode.None)
            postWaitJumpRange = data.PostWaitJumpRange;
        if (data.Waiting != SendFireData.WaitMode.Proximity)
            return;

        (proximity2D, proximityA, proximityB) = (data.Proximity2D, data.ProximityA, data.ProximityB);
        (proximityAJumpRange, proximityBJumpRange) = (data.ProximityAJumpRange, data.ProximityBJumpRange);
    }

    void UpdateWaitDelay()
    {
        if (waitDelay <= 0 || ((waitDelay -= Clock.Delta) > 0 && ActiveOk()))
            return;

        waitDelay = Off;
        Play(postWaitJumpRange);
    }

    void ProximityCheckPlayer(SceneObject playerObj)
    {
        var skills = SquadSkillManager.Instance;
        if (!ActiveOk() || ActiveRange == null
            || skills.IsSkillActive("ignoreMine", skipUseCountCheck: true, buffActiveCheck: true))
            return;

        var way = playerObj.Transform.Position - Transform.Position;
        var distance = (proximity2D ? way.Flat : way).Length();
        if (proximityA > 0 && distance <= proximityA)
        {
            if (ActiveRange == Disarm)
                return;

            if (IsMine && skills.IsSkillActive(DisarmSkill, skipUseCountCheck: false, buffActiveCheck: true))
            {
                Play(Disarm);
                skills.ConsumeSkill(DisarmSkill);
                return;
            }

            if (ActiveRange != proximityAJumpRange)
                Play(proximityAJumpRange);
        }

        if (proximityB > 0 && distance <= proximityB && ActiveRange != proximityAJumpRange
            && ActiveRange != proximityBJumpRange)
            Play(proximityBJumpRange);
    }

    void Deploy(string weaponID)
    {
        if (WeaponManager.Instance.CreateWeapon(WeaponDatabase.CreateWeaponInstance(weaponID), OwnerType, 0).Alive
            is not { } deployed)
            return;

        deployed.Transform.Position = Transform.Position + Vector3.Up * DeployHeight;
        SceneManager.AddToPartition(deployed, PartitionID.Enemy);
        if (deployed.Get<WeaponProjectile>().Alive is not { } weapon)
            return;

        weapon.AttackDamageHandler = AttackDamageHandler;
        weapon.InitialiseBulletPatternFromWeaponDB();
        weapon.EnableBulletPatternFiring(true);
    }

    void Play(string range) => timeline.Alive?.PlayRange(range);
}
