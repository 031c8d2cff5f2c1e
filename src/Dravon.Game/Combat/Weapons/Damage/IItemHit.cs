namespace Dravon;

/// <summary>A component that wants to know when the destructible on its object loses health.</summary>
public interface IItemHit
{
    void OnHit(HitInfo hit, float healthBefore, float healthAfter);
}
