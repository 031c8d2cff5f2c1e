namespace Dravon;

/// <summary>The bar that floats above a character or a wall for a moment after each change of its health.</summary>
public sealed class EnemyHealthBar : Script, IPoolRecycleable
{
    /// <summary>In whole bars a second.</summary>
    const float HealthTweenSpeed = 2;

    const float ShownSeconds = 1.5f, ShownEmptySeconds = 0.25f;

    /// <summary>What the material is told: the living keep a sliver, and an empty bar shows not even an edge.</summary>
    const float Full = 0.999f, Sliver = 0.05f, Empty = -0.1f;

    const float HeightWithoutHead = 1.5f, AboveHead = 0.5f;

    static readonly int HealthID = Shader.Id("_Health"), BarColourID = Shader.Id("_BarColor");

    /// <summary>The share of the full health that the bar moves towards.</summary>
    [Runtime] public float TargetHealth;

    readonly List<Renderer> parts = [];
    CharController? character;
    Transform? bearer;
    TimelineController? shieldController;
    HUD_3DHUDWorldPositioner? positioner;
    Renderer? bar;
    Colour ownColour, elementColor;
    float currHealth;
    float? currMaterialValue;
    float healthBarTimer;
    bool showHealth;

    /// <summary>From the bearer's feet to its head; measured once, so that the bar does not bob.</summary>
    Vector3? rootOffset;

    protected override void OnCreated()
    {
        (shieldController, positioner) = (Get<TimelineController>(), Get<HUD_3DHUDWorldPositioner>());
        bar = Get<Renderer>();
        ownColour = elementColor = bar.Alive?.SharedMaterial.Alive?.GetColour(BarColourID) ?? Colour.White;
        positioner.Alive?.ManualUpdate = true;
    }

    protected override void OnLateStep()
    {
        Ease();
        if (healthBarTimer > 0)
        {
            Place();
            Paint();
            healthBarTimer -= Clock.Delta;
        }

        Host.AllBelow(parts, inactive: false);
        foreach (var part in parts)
            part.Enabled = showHealth && healthBarTimer > 0;

        if (healthBarTimer <= 0 && bearer == null)
            Pooled.Release(Host);
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => (rootOffset, currMaterialValue) = (null, null);

    public void PoolObject_OnDestroy()
    {
    }

    public void Init(Health health, CharController? owner)
    {
        (character, bearer) = (owner, health.Transform);
        rootOffset = owner == null ? health.Offset : null;
        currHealth = TargetHealth = health.NormalisedHealth();
        (showHealth, healthBarTimer) = (false, 0);
        shieldController.Alive?.PlayRange("blank");
    }

    /// <summary>Allows the bar to show; it does when the health moves.</summary>
    public void ShowHealth()
    {
        showHealth = true;
        SetBarColour();
    }

    public void SetBarColour() => elementColor = character.Alive?.DamageHandlerRef?.GetDamageElement() switch
    {
        DamageElement.RED => Colour.Red,
        DamageElement.GREEN => Colour.Green,
        DamageElement.BLUE => Colour.Blue,
        DamageElement.PURPLE => new Colour(0.75f, 0, 0.75f),
        DamageElement.YELLOW => Colour.Yellow,
        DamageElement.Undefined or null => ownColour,
    };

    public void ShowShield() => shieldController.Alive?.PlayRange("idle");

    public void FlashShield() => shieldController.Alive?.PlayRange("flash");

    /// <summary>The bar stays where it is until it has faded, then goes back to its pool.</summary>
    public void DetachFromEnemy()
    {
        (character, bearer, rootOffset) = (null, null, null);
        positioner.Alive?.Reset();
    }

    void Ease()
    {
        if (currHealth == TargetHealth)
            return;

        currHealth = Maths.MoveTowards(currHealth, TargetHealth, HealthTweenSpeed * Clock.Delta);
        if (TargetHealth < Full)
            healthBarTimer = TargetHealth <= 0 && currHealth <= 0 ? ShownEmptySeconds : ShownSeconds;
    }

    void Place()
    {
        if (positioner == null)
            return;

        Transform.Rotation = Quaternion.Identity;
        if (bearer != null)
        {
            var feet = bearer.Position;
            rootOffset ??= character.Alive is { HasHead: true } owner ? owner.GetHeadPos() - feet : Vector3.Up * HeightWithoutHead;
            var up = CameraManager.GetMainCamera().Alive?.Transform.Up ?? Vector3.Up;
            positioner.WorldTargetPosition = feet + rootOffset.Value + up * AboveHead;
        }

        positioner.SetWorldTargetPositionAndUpdate(positioner.WorldTargetPosition, autoUpdate: true);
    }

    void Paint()
    {
        var value = currHealth > 0 ? Maths.Clamp(currHealth, Sliver, Full) : Empty;
        if (bar == null || value == currMaterialValue)
            return;

        currMaterialValue = value;
        for (var slot = 0; slot < bar.MaterialCount; slot++)
        {
            bar.MaterialAt(slot).Alive?.Set(HealthID, value);
            bar.MaterialAt(slot).Alive?.Set(BarColourID, elementColor);
        }
    }
}
