namespace Dravon;

/// <summary>Hears of every hit on the destructible scene above it.</summary>
public class DestructibleWobble : Script
{
    public virtual void OnHit(HitInfo hit)
    {
    }
}
