namespace Dravon;

/// <summary>A point at which a defender may appear.</summary>
public sealed class SpawnLocator : Script
{
    public string EnemyDeck = "";
    public EnemyBaseSpawn.CrouchState CrouchState;
    public EnemyBaseSpawn.RagdollMode RagdollMode = EnemyBaseSpawn.RagdollMode.CanRagdoll;

    SpawnGroupController.ParsedSpawnGroupEntry? spawnGroupEntry;
    bool locked;

    /// <summary>The defender who came from here still lives.</summary>
    public bool Locked() => locked;

    public void Lock(bool flag) => locked = flag;

    /// <summary>The place in its building's order for which it was last handed out.</summary>
    public SpawnGroupController.ParsedSpawnGroupEntry? GetSpawnGroupEntry() => spawnGroupEntry;

    public void SetSpawnGroupEntry(SpawnGroupController.ParsedSpawnGroupEntry entry) => spawnGroupEntry = entry;
}
