namespace Dravon;

/// <summary>Spawns guns, vehicles and other machines where it stands.</summary>
public sealed partial class EnemyBrainSpawn : EnemyBaseSpawn
{
    public int SpawnIndex;
}
