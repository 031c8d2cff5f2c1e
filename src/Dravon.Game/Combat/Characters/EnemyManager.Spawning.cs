using static Dravon.AIBrain;

namespace Dravon;

public sealed partial class EnemyManager
{
    const int MaxEnemiesSpawnedPerFrame = 1;

    int numEnemiesSpawnedThisFrame;

    public static void AddBaseEnemyComponents(SceneObject go)
    {
        go.GetOrAdd<AIBrain>();
        go.GetOrAdd<Health>();
        go.GetOrAdd<EnemyBaseController>();
        go.GetOrAdd<TintChildMaterials>();
    }

    public static void AddTintChildMaterials(SceneObject go) => go.GetOrAdd<TintChildMaterials>().UpdateChildMaterials();

    public static void CleanupSpawnFailure(EnemyBaseSpawn spawnPoint)
    {
        if (spawnPoint.Enemy == null)
            return;

        Pooled.Release(spawnPoint.Enemy.Host);
        (spawnPoint.Enemy, Instance.newEnemyTimeout) = (null, DriverPause);
    }

    /// <summary>Gives the body its controller and a new brain.</summary>
    public static void SetupCharacterControllers(
        Transform enemyTransform, EnemyBaseSpawn spawnPoint, string animSetString, EnemyCard card)
    {
        var go = enemyTransform.Host;
        var controller = go.Get<CharController>().Alive ?? go.Add<EnemyBaseController>();
        (controller as EnemyBaseController).Alive?.Aggression = card.Aggression / 100;
        controller.CharMask = card.CharacterMask;
        controller.SetSpawnNode(spawnPoint);
        DestroyNow(go.Get<AIBrain>());
        controller.AiBrain = null;
        if (spawnPoint.UseAIBrain)
        {
            var brain = controller.AiBrain = go.Add<AIBrain>();
            brain.Reset();
            brain.SetupOwnerInfo();
            (brain.ArchetypeName, brain.EnemyCard, brain.SpawnNode) = (card.Name + card.Equipment, card, spawnPoint);
            brain.SetAnimControllerWeaponType(animSetString);
            brain.SetAnimController(spawnPoint.AnimController);
            brain.SetAIActionFromSpawnNode(spawnPoint, card);
            brain.DebugBrainActions = spawnPoint.DisplayBrainDebug;
        }

        controller.SetIsBoss(spawnPoint.IsBoss);
    }

    /// <summary>Lets the body be hit.</summary>
    public static void SetupCharacterComponents(
        EnemyBaseController enemyController, SceneObject go, float scale, EnemyCard card, DamageElement colour)
    {
        var hasLimbs = enemyController.AiBrain.Alive?.Type
            is EnemyType.Female or EnemyType.Heavy or EnemyType.Light or EnemyType.Slim or EnemyType.MechBoss;
        var source = go.Below<CharacterColliderSets>().Alive is { } sets ? sets.CollidersHigh.Alive?.Host
            : hasLimbs ? GameResourceHolder.Instance.Alive?.GetAIBrainPrefab("CCSFallback")
            : null;
        SetupCharacterColliders(go, source, card.DamageReceiveString, colour, enemyController);
        SetupHealthBar(go, scale);
    }

    /// <param name="sourceCollisionObject">Has the shapes of its bones; without it the body is hit as a whole.</param>
    public static void SetupCharacterColliders(
        SceneObject go, SceneObject? sourceCollisionObject, string receiveDamageString, DamageElement colour,
        EnemyBaseController enemyController)
    {
        var brain = enemyController.AiBrain;
        if (sourceCollisionObject == null)
        {
            var own = receiveDamageString.Length > 0 ? $" {receiveDamageString}" : "";
            go.GetOrAdd<DamageHandlerCarrier>().DamageHandler.ParseReceiver(colour, own + MachineKeys(brain));
            return;
        }

        var receiver = enemyController.DamageHandlerRef = new DamageReceiver();
        var modifiers = enemyController.IsSquad()
            ? BuffManager.Instance.ModifyDamageString(receiveDamageString, BuffManager.SquadReceiverHash, receiver)
            : receiveDamageString;
        receiver.ParseReceiver(colour, modifiers + BuildingKeys(brain.Alive?.OwnerBuilding));
        receiver.ParseConditionStrings();

        if (go.Get<CharacterSkinInstance>().Alive?.AvatarRoot().Alive is { ValidColliderSet: true } avatar)
            avatar.UpdateDamageReceivers(receiver);
        else
            sourceCollisionObject.Get<CharacterColliderSetup>().Alive?.CopyToCharacter(go, receiver);
    }

    public static void SetupHealthBar(SceneObject go, float scale)
    {
        if (Instance.GetEnemyCommonComponents().Alive?.Get<Health>().Alive is not { } template)
            return;

        var health = go.GetOrAdd<Health>();
        (health.Offset, health.ShieldHUDPrefab) = (template.Offset, template.ShieldHUDPrefab);
        (health.Value, health.HealthBarScale) = (template.Value, scale);
    }

    /// <summary>Nobody steps out into a skill that sweeps the place, or one skill would clear a whole hut.</summary>
    public bool CanSpawn(EnemyBaseSpawn node) => node.OverrideSpawnCap
        || (CanSpawnThisFrame() && (node is PlayerBaseSpawn || !SquadSkillManager.Instance.SweepsThePlace));

    public bool CanSpawnThisFrame() => numEnemiesSpawnedThisFrame < MaxEnemiesSpawnedPerFrame
        && (!PVPManager.Instance.PVPSessionOpen || PVPManager.Instance.PVPSessionValid);

    public void ClearFrameSpawnCount() => numEnemiesSpawnedThisFrame = 0;

    /// <summary>Makes a living character of the next card of the node's deck.</summary>
    /// <returns>False if it cannot be done now. A node whose deck gives nothing has then been told.</returns>
    public bool SpawnEnemy(EnemyBaseSpawn node)
    {
        var missions = MissionManager.Instance;
        if (GetNumActiveEnemies() >= missions.MaxActiveEnemies() || !CanSpawn(node) || PullCard(node) is not { } card)
            return false;

        node.HandleAIOverride(card);
        var detailLevel = missions.AssetLOD();
        if (InstantiateEnemy(card, node, detailLevel) is not { } instance)
            return false;

        var go = instance.GameObject;
        SceneManager.AddToPartition(go, node.EnemyPartitionID());
        node.Enemy = go.Transform;
        SetupCharacterControllers(go.Transform, node, card.GetAnimSetFromPrimaryWeapon(), card);
        if (go.Get<EnemyBaseController>().Alive is not { } controller)
        {
            CleanupSpawnFailure(node);
            return false;
        }

        SetUpBody(controller, instance, card, node);
        Equip(controller, instance, card, node, detailLevel);
        if (controller.AiBrain != null)
        {
            AddToEnemyList(controller);
            controller.AiBrain.PostWeaponAdd();
        }

        LevelBuilder.Instance.InstallIslandClanEmblems(go);
        numEnemiesSpawnedThisFrame++;
        return true;
    }

    public IGameAssetFactory? GetEnemyAssetFactory(EnemyCard card, int detailLevel) =>
        enemyNameToDefinitionMap.GetValueOrDefault(card.Name)
            ?.AssetInfoForLevel(card.Level, detailLevel, card.CanUseAltAssets) is { } key
            ? GameAssetManager.Instance.GetAssetFactory(key)
            : null;

    public IGameAssetInstance? InstantiateEnemy(EnemyCard card, CharBaseSpawn spawnPoint, int detailLevel)
    {
        var instance = GetEnemyAssetFactory(card, detailLevel)?.Instantiate();
        instance?.GameObject.Transform.Position = spawnPoint.Transform.Position;
        instance?.GameObject.Transform.LocalRotation = spawnPoint.Transform.Rotation;
        return instance;
    }

    static EnemyCard? PullCard(EnemyBaseSpawn node)
    {
        var missions = MissionManager.Instance;
        var card = missions.PullEnemyCard(node.EnemyDeck);
        if (card == null || missions.EnemyDeckConsumed(node.EnemyDeck))
        {
            node.OnEnemyDeckConsumed();
            return null;
        }

        if (card.RegisterSpawn())
            missions.ConsumeEnemyCard(card, node.EnemyDeck);
        return card;
    }

    static void SetUpBody(EnemyBaseController controller, IGameAssetInstance instance, EnemyCard card, EnemyBaseSpawn node)
    {
        var go = controller.Host;
        node.EnemyController = controller;
        controller.Aggression = MathF.Min(card.Aggression / 100, 1);
        controller.DamageReceiveString = card.DamageReceiveString;
        if (!node.EditorSpawnPoint)
            SetupCharacterComponents(controller, go, scale: 1, card, card.GetColourFromPrimaryWeapon());
        if (go.Below<DamageHandlerCarrier>().Alive is { } carrier)
            controller.DamageHandlerRef = carrier.DamageHandler;

        if (controller.HealthComponent.Alive is { } health)
        {
            var full = FullHealth(card, controller.DamageHandlerRef, node.BuildingOwner);
            health.SetFullHealth(full, full);
            health.ClearDeathEvents();
        }

        node.FadeInTime = 0.1f;
        instance.SetShadowCastReceive(cast: true, receive: false);
        instance.Animator.Alive?.ApplyRootMotion = true;
        (node as PlayerBaseSpawn).Alive?.OnSpawn(controller, instance);
    }

    static float FullHealth(EnemyCard card, DamageReceiver? receiver, BuildingController? building)
    {
        var health = BuffManager.Instance.ModifyStat(card.HPMax, BuffManager.EnemyHealthHash, receiver);
        return card.IsVehicle ? Raised(Raised(health, BuffManager.BuildingHPHash), BuffManager.VehicleHPHash)
            : card.DefDeck.HasPrefix("mech") && !card.IsMechWeapon ? Raised(health, BuffManager.MechHPHash)
            : health;

        float Raised(float value, int stat) => BuffManager.Instance.ModifyStat(value, stat, receiver, building: building);
    }

    /// <summary>The keys by which buffs know what kind of machine they hit.</summary>
    static string MachineKeys(AIBrain? brain) => brain == null ? "" : brain.GetDamageModifierString() + brain.Type switch
    {
        EnemyType.Turret when brain.OwnerBuilding == null =>
            BuildingKeys(BuildingCardDefinition.BuildingTypeDefence, BuildingCardDefinition.BuildingSubTypeTurret),
        EnemyType.Unknown or EnemyType.Turret or EnemyType.Mine or EnemyType.Vehicle => BuildingKeys(brain.OwnerBuilding),
        EnemyType.Tank when brain.OwnerBuilding != null => " vehicle_ON tank_ON",
        _ => "",
    };

    static string BuildingKeys(BuildingController? building) => building.Alive?.GetBuildingCardDefinition() is { } kind
        ? BuildingKeys(
            FriendlyIDs.Or(kind.BuildingType, kind.BaseDefinition().BuildingType),
            FriendlyIDs.Or(kind.BuildingSubType, kind.BaseDefinition().BuildingSubType))
        : "";

    static string BuildingKeys(string? type, string? subType) =>
        $" building_ON {type?.ToLowerInvariant()}_ON {subType?.ToLowerInvariant()}_ON";

    void Equip(
        EnemyBaseController controller, IGameAssetInstance instance, EnemyCard card, EnemyBaseSpawn node, int detailLevel)
    {
        var squadNode = node as PlayerBaseSpawn;
        if (node.IsArmed)
            CreateEnemyWeapons(card, controller, squadNode != null, squadNode.Alive is { IsPlayerControlled: true }, node);
        CreateEnemyEquipment(card, controller);

        var colourSet = node.IsArmed ? $"skinColour{card.GetColourFromPrimaryWeapon()}" : null;
        GetEnemyAssetFactory(card, detailLevel)?.ApplyMaterialColours(instance, colourSet);
        controller.PostWeaponSetup();
        controller.PostSpawn();
        if (detailLevel >= 1)
            AddTintChildMaterials(controller.Host);
    }
}
