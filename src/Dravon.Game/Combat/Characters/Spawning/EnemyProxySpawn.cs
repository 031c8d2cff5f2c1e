/*
 * Asks its spawn group for a locator on each step that finds it idle, enabled and past its delay,
 * and takes deck, pose and place from that locator. A spawn locks the locator and clears the
 * element's ElementEnabled, so the node rests until that is set again. The enemy's death frees the
 * locator.
 */
namespace Dravon;

/// <summary>Spawns one enemy of each wave, at the next free locator of its building.</summary>
public sealed class EnemyProxySpawn : EnemyBaseSpawn
{
    SpawnGroupController? spawnGroupController;
    SpawnLocator? liveSpawnLocator;

    public void AttachSpawnGroup(SpawnGroupController group) => (spawnGroupController, liveSpawnLocator) = (group, null);

    public SpawnGroupController? GetSpawnGroupController() => spawnGroupController;

    public SpawnGroupController.ParsedSpawnGroupEntry? GetSpawnGroupEntry() => liveSpawnLocator.Alive?.GetSpawnGroupEntry();

    public override void OnSpawnedEnemyDestroyed()
    {
        base.OnSpawnedEnemyDestroyed();
        if (liveSpawnLocator == null)
            Log.Error("OMG live spawn locator is NULL!");
        else
            liveSpawnLocator.Lock(false);
    }

    protected override void CheckSpawningNewEnemy()
    {
        if (Enemy != null || GetActionElement().Alive is not { ElementEnabled: true } element)
            return;

        SpawnTime = MathF.Max(SpawnTime - Clock.Delta, 0);
        // CanSpawn comes first because NextLocator passes the turn on even when it returns null.
        if (SpawnTime > 0 || !EnemyManager.Instance.CanSpawn(this)
            || spawnGroupController.Alive?.NextLocator().Alive is not { } locator)
            return;

        (EnemyDeck, Crouch, Ragdoll) = (locator.EnemyDeck, locator.CrouchState, locator.RagdollMode);
        (Transform.Position, Transform.Rotation) = (locator.Transform.Position, locator.Transform.Rotation);
        if (!TrySpawn())
            return;

        // After a refused spawn the locator stays unlocked, though its turn in the round is spent.
        locator.Lock(true);
        (liveSpawnLocator, element.ElementEnabled) = (locator, false);
    }
}
