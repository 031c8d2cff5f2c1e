namespace Dravon;

/// <summary>The health of a character, a building or the squad.</summary>
public sealed partial class Health : Script
{
    float health;

    public float MaxHealth { get; set; }

    public float GetHealth() => health;

    public float NormalisedHealth() => MaxHealth > 0 ? health / MaxHealth : 0;

    public void SetFullHealth(float amount, float maximum) => (health, MaxHealth) = (amount, maximum);

    public void SetHealth(float amount) => health = MathF.Max(0, amount);

    public void SetDamage(float damage) => SetHealth(health - damage);
}
