namespace Dravon;

/// <summary>The bar that floats above a character.</summary>
public sealed partial class EnemyHealthBar : Script
{
    /// <summary>The share of the full health that the bar moves towards.</summary>
    [Runtime] public float TargetHealth;

    public void Init(Health health, CharController? character) => TargetHealth = health.NormalisedHealth();

    public void ShowHealth()
    {
    }

    public void ShowShield()
    {
    }

    public void FlashShield()
    {
    }

    public void DetachFromEnemy() => Pooled.Release(Host);
}
