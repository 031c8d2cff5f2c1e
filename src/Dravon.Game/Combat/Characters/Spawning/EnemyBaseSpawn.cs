namespace Dravon;

/// <summary>Spawns characters from an enemy deck, one at a time, and tells its stage when it has no more.</summary>
public class EnemyBaseSpawn : CharBaseSpawn
{
    public enum CrouchState
    {
        NoCrouch,
        CanCrouch,
        AlwaysCrouch,
    }

    public enum RagdollMode
    {
        NoRagdoll,
        CanRagdoll,
        AlwaysRagdoll,
    }

    /// <summary>The ways of making an entrance.</summary>
    public enum SpawnType
    {
        None = -1,
        Ambush_A,
        Ambush_B,
        StCornerL_A,
        StCornerR_A,
        StVault_F,
        CrEnterLow,
        Heli_A,
        Heli_B,
        Door_A,
        CornerStep_L_B,
        CornerStep_R_B,
        Truck_A,
        StandUp,
        StStepOutL,
        StStepOutR,
        Stairs_Patrol,
        Stairs_Sprint,
        Vault_L,
        Vault_R,
    }

    public enum DeathType
    {
        None,
        A,
        D,
        C,
        F,
        Explosion,
        Ledge,
    }

    [AlsoNamed("crouchState")] public CrouchState Crouch;
    [AlsoNamed("ragdollMode")] public RagdollMode Ragdoll = RagdollMode.CanRagdoll;
    public SpawnType SpawnAnim = SpawnType.None;

    /// <summary>Its stage hears of every death.</summary>
    public bool SendCompletionForEachKill = true;

    /// <summary>Its stage hears when the last of its characters is gone.</summary>
    public bool SendMessageOnCompleteHACK = true;

    /// <summary>It need not wait for a step in which nobody else spawns.</summary>
    public bool OverrideSpawnCap;

    public BuildingController? BuildingOwner;

    /// <summary>Its character, until that begins to die.</summary>
    [Runtime] public Transform? Enemy { get; set; }

    [Runtime] public EnemyBaseController? EnemyController { get; set; }

    [Runtime] public float FadeInTime { get; set; }

    protected override void OnCreated() =>
        SendCompletionForEachKill |= GetActionElement().Alive?.ParentScene.Alive is ActionSceneCounter;

    protected override void OnStep()
    {
        if (!CheckComplete())
        {
            CheckSpawningNewEnemy();
            return;
        }

        if (Enemy != null)
            return;

        if (SendMessageOnCompleteHACK)
            ActionElement.OnElementComplete(Host);
        Host.Active = false;
    }

    public override CharController? GetCharController() => EnemyController;

    public override string? RawAssetPath() => MissionManager.Instance.PullEnemyCard(EnemyDeck) is { } card
        ? EnemyManager.Instance.EnemyDefinition(card.Name)
            ?.AssetInfoForLevel(card.Level, MissionManager.Instance.AssetLOD(), canUseLoMem: false)
        : null;

    public override void Deactivate()
    {
        if (Enemy == null)
            return;

        RespawnCount = 0;
        if (EnemyController != null)
            EnemyController.DestroyEnemyAndWeapons();
        else
            Pooled.Release(Enemy.Host);
        (Enemy, EnemyController) = (null, null);
    }

    public override bool CheckComplete() =>
        RespawnCount == 0 && HasSpawned && (Enemy == null || EnemyController.Alive?.IsDead() == true);

    public PartitionID EnemyPartitionID() => this is PlayerBaseSpawn ? PartitionID.Allies : PartitionID.Enemy;

    /// <summary>Its deck is used up, or gives no card: it is done for good.</summary>
    public void OnEnemyDeckConsumed()
    {
        ActionElement.OnElementComplete(Host, canRecycle: false);
        Host.Active = false;
    }

    /// <summary>Its character begins to die.</summary>
    public virtual void OnSpawnedEnemyDestroyed()
    {
        if (RespawnCount > 0)
            SpawnTime = RespawnTime;

        // The node may now move on or switch itself off, and the dying one must do neither with it.
        if (Enemy != null && Enemy.Parent == Transform)
            SceneManager.AddToPartition(Enemy, EnemyPartitionID());
        (Enemy, EnemyController) = (null, null);
    }

    /// <summary>A body in the pool is nobody's: the node would wait for it for ever, or take its next life for its own.</summary>
    public virtual void OnEnemyRemoved(EnemyBaseController removed)
    {
        if (EnemyController == removed)
            OnSpawnedEnemyDestroyed();
    }

    public void HandleAIOverride(EnemyCard card)
    {
        const string Prefix = AIBrainManager.PresetPrefix;
        if (!string.IsNullOrWhiteSpace(card.AiType))
            AiActions = Prefix + card.AiType.ToLowerInvariant() + (AiActions.Contains(Prefix) ? "" : $" {AiActions}");
        if (!string.IsNullOrWhiteSpace(card.AiModifier))
            AiActions += $" {card.AiModifier.Replace('>', ':')}";
    }

    public void SetAlpha(float a)
    {
        foreach (var renderer in Enemy.Alive?.Host.AllBelow<Renderer>() ?? [])
        {
            if (renderer.Material.Alive is { } material)
                material.Colour = material.Colour with { A = Maths.Clamp01(a) };
        }
    }

    protected virtual void CheckSpawningNewEnemy()
    {
        if (Enemy == null && (SpawnTime -= Clock.Delta) < 0 && EnemyManager.Instance.CanSpawn(this))
            TrySpawn();
    }

    /// <summary>Counts a spawn, or pauses after a refusal.</summary>
    protected bool TrySpawn()
    {
        if (!EnemyManager.Instance.SpawnEnemy(this))
        {
            SpawnTime = Rng.Range(0.1f, 0.25f);
            return false;
        }

        if (RespawnCount > 0)
            (RespawnCount, HasSpawned) = (RespawnCount - 1, true);
        return true;
    }
}
