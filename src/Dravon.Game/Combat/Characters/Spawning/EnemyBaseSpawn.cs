namespace Dravon;

/// <summary>Spawns characters from an enemy deck.</summary>
public partial class EnemyBaseSpawn : CharBaseSpawn
{
    public bool SendCompletionForEachKill = true;
    public BuildingController? BuildingOwner;

    public bool OverrideSpawnCap;
}
