namespace Dravon;

/// <summary>Scenery that can be worn down.</summary>
public interface IItemHealth
{
    float StartingHealth();

    float CurrentHealth();
}
