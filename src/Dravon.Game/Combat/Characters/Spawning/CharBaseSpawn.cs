namespace Dravon;

/// <summary>A place at which characters come into play.</summary>
public abstract partial class CharBaseSpawn : Script
{
    public bool UseAIBrain;
    public bool IsBoss;
    public float SpawnTime = 0.1f;
    public float RespawnTime = 0.1f;
    public float RespawnCount = 1000;
    public bool HasSpawned;
    public string EnemyDeck = "grunt";
    public List<Transform> PositionPoints = [];
}
