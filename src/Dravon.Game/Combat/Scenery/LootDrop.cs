namespace Dravon;

/// <summary>Marks a destructible as one that could hold loot. Hits shake none out of it.</summary>
public sealed class LootDrop : Script, IItemHit
{
    public void OnHit(HitInfo hit, float healthBefore, float healthAfter)
    {
    }
}
