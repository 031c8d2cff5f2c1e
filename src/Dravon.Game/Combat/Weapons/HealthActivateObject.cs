namespace Dravon;

/// <summary>Shows the stages of damage as its owner's health falls.</summary>
public sealed partial class HealthActivateObject : Script
{
    public Health? AttachedHealth { get; private set; }

    public void AttachHealthComponent(Health health) => AttachedHealth = health;
}
