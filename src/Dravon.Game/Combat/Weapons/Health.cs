namespace Dravon;

/// <summary>The health of a character, a building or the whole squad, with the bar that floats above it.</summary>
public sealed class Health : Script, IPoolRecycleable
{
    const float GraceSeconds = 0.1f;

    /// <summary>The template of the bar.</summary>
    public SceneObject? ShieldHUDPrefab;

    public float HealthBarScale = 1;

    /// <summary>Of the bar, from the owner's feet.</summary>
    public Vector3 Offset = new(0, 2, 0);

    readonly CA hv = new(0, 0);
    float deadTimer;
    Health? redirectHealth;

    /// <summary>Told once when the health falls to 0, and again only after a revival.</summary>
    public event Action<SceneObject>? OnDeathEvent;

    public float MaxHealth { get; set; }

    /// <summary>Never below 0. Setting it tells nobody; <see cref="SetHealth"/> does.</summary>
    [AlsoNamed("health")]
    public float Value
    {
        get => hv.Val;
        set => hv.Set(value, hv.Syncval);
    }

    public EnemyHealthBar? EnemyHealthBar { get; private set; }

    protected override void OnStarted() => Begin();

    protected override void OnStep()
    {
        if (IsDead())
            deadTimer -= Clock.Delta;
        else
            EnemyHealthBar.Alive?.TargetHealth = NormalisedHealth();
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        EnemyHealthBar = null;
        Begin();
    }

    public void PoolObject_OnDestroy()
    {
        ClearHealthBar();
        DestroyHudIcons();
    }

    public float GetHealth() => Value;

    public bool IsDead() => Value <= 0;

    public float NormalisedHealth() => MaxHealth > 0 ? Value / MaxHealth : 0;

    /// <summary>Still true for a moment after death.</summary>
    public bool WasRecentlyAlive() => deadTimer > 0;

    public void ClearDeathEvents() => OnDeathEvent = null;

    public void SetFullHealth(float health, float maximum) =>
        (Value, MaxHealth, deadTimer) = (health, maximum, GraceSeconds);

    public void SetHealth(float amount)
    {
        var wasAlive = !IsDead();
        Value = MathF.Max(amount, 0);
        if (!IsDead())
            deadTimer = GraceSeconds;
        else if (wasAlive)
            OnDeathEvent?.Invoke(Host);
    }

    /// <summary>The only change that respects the maximum.</summary>
    public void IncrementHealth(float amount) => SetHealth(Maths.Clamp(Value + amount, 0, MaxHealth));

    public void SetDamage(float damage)
    {
        var bearer = this;
        while (bearer.redirectHealth != null)
            bearer = bearer.redirectHealth;
        bearer.SetHealth(bearer.Value - damage);
    }

    public void OnChildDamaged(float damage) => SetDamage(damage);

    public void Reset() => Value = MaxHealth;

    /// <summary>Adds this health to the squad's, which takes all damage from now on.</summary>
    public void RedirectToSquadController()
    {
        var squad = SquadController.Instance.GetHealthComponent();
        if (squad == this)
            return;

        redirectHealth = squad;
        squad.SetHealth(squad.Value + Value);
        squad.MaxHealth = squad.Value;
    }

    public void CreateEnemyHealthBar()
    {
        if (EnemyHealthBar != null || ShieldHUDPrefab == null)
            return;

        var hud = SceneManager.GetPartition(PartitionID.HUD).Transform;
        EnemyHealthBar = SceneManager.ObjectPools?.Instantiate(ShieldHUDPrefab, hud).Alive?.Get<EnemyHealthBar>();
        EnemyHealthBar.Alive?.Init(this, Get<CharController>());
    }

    /// <summary>A character must have asked for one.</summary>
    public void ShowHealthBar()
    {
        if (Get<CharController>().Alive is not { RequiresHealthHUD: false })
            CreateEnemyHealthBar();
        EnemyHealthBar.Alive?.ShowHealth();
    }

    public void ClearHealthBar() => EnemyHealthBar.Alive?.TargetHealth = 0;

    public void DestroyHudIcons()
    {
        EnemyHealthBar.Alive?.DetachFromEnemy();
        EnemyHealthBar = null;
    }

    public void FlashShield() => EnemyHealthBar.Alive?.FlashShield();

    public void ShowShield() => EnemyHealthBar.Alive?.ShowShield();

    /// <summary>Whatever health the owner starts with is its full health.</summary>
    void Begin()
    {
        SetFullHealth(Value, Value);
        foreach (var stages in Host.AllBelow<HealthActivateObject>())
            stages.AttachHealthComponent(this);
    }
}
