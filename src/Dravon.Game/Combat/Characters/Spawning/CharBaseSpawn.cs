namespace Dravon;

/// <summary>A place at which characters come into play.</summary>
public abstract class CharBaseSpawn : Script, IPoolRecycleable
{
    /// <summary>What a stage that draws spawn times by chance does with this node's own.</summary>
    public enum SpawnTimeRandomBehaviour
    {
        UseSpawnTime,
        OverwriteWithRandom,
        AddToRandom,
    }

    public bool UseAIBrain, DisplayBrainDebug;
    public bool IsBoss, IsPVP;
    public bool IsArmed = true;

    /// <summary>Each spawn writes its card's behaviour into this.</summary>
    public string AiActions = "";

    /// <summary>The brain takes <see cref="AiActions"/> and not the behaviour of its card.</summary>
    public bool AiActionOverride;

    /// <summary>Its characters are only to be looked at: they cannot be hit.</summary>
    public bool EditorSpawnPoint;

    public float SpawnChance = 1;

    /// <summary>Seconds until the next spawn.</summary>
    public float SpawnTime = 0.1f;

    public SpawnTimeRandomBehaviour SpawnTimeBehaviour = SpawnTimeRandomBehaviour.OverwriteWithRandom;

    /// <summary>Seconds from a death to the next spawn.</summary>
    public float RespawnTime = 0.1f;

    /// <summary>The spawns that are left.</summary>
    public float RespawnCount = 1000;

    public bool HasSpawned;

    /// <summary>The name of a spawner of its building, which turns it into the name of a deck.</summary>
    public string EnemyDeck = "grunt";

    /// <summary>Where its characters walk or fly.</summary>
    public List<Transform> PositionPoints = [];

    /// <summary>Whether it is switched on when it comes out of a pool again.</summary>
    public bool ActiveInitial = true;

    (float SpawnTime, float RespawnTime, float RespawnCount)? initial;
    ActionElement? myElement;
    bool started;

    public AnimatorGraph? AnimController { get; set; }

    public Transform? CoverCamera { get; set; }

    protected override void OnEnabled()
    {
        if (started)
            SpawnPointManager.OnSpawnPointEnable(this);
    }

    protected override void OnStarted()
    {
        CacheInitialState();

        // Not as it is first switched on: its building has yet to tell it its deck.
        started = true;
        SpawnPointManager.OnSpawnPointEnable(this);
    }

    protected override void OnDisabled() => SpawnPointManager.OnSpawnPointDisable(this);

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
    }

    public void PoolObject_OnDestroy() => RestoreInitialState();

    public ActionElement? GetActionElement() => myElement = myElement.Alive ?? Get<ActionElement>();

    public abstract CharController? GetCharController();

    /// <summary>The key of a model that it may spawn.</summary>
    public abstract string? RawAssetPath();

    /// <summary>On an island of the front end its characters are unarmed.</summary>
    public virtual bool LowEditorLOD() => true;

    /// <summary>Removes its character, and spawns no more.</summary>
    public abstract void Deactivate();

    public abstract bool CheckComplete();

    public void CacheInitialState()
    {
        if (initial == null)
            ForceCacheInitialState();
    }

    public void ForceCacheInitialState() => (initial, HasSpawned) = ((SpawnTime, RespawnTime, RespawnCount), false);

    public void RestoreInitialState()
    {
        (SpawnTime, RespawnTime, RespawnCount) = initial ??= (SpawnTime, RespawnTime, RespawnCount);
        HasSpawned = false;
        Host.Active = ActiveInitial;
    }
}
