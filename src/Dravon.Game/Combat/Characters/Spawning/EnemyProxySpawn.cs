namespace Dravon;

/// <summary>Spawns one enemy of each wave, at the next free locator of its building.</summary>
public sealed partial class EnemyProxySpawn : EnemyBaseSpawn;
