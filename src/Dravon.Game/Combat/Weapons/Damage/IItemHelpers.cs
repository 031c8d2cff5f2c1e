namespace Dravon;

/// <summary>Finds who listens to a destructible.</summary>
public static class IItemHelpers
{
    /// <returns>The first on the target's own object.</returns>
    public static IItemHit? FindItemHitInterface(Component target) => target.Host.Get<IItemHit>();
}
