namespace Dravon;

/// <summary>The enemies of the level and their definitions.</summary>
public sealed partial class EnemyManager : MonoSingletonAuto<EnemyManager>
{
    public Steps LoadEnemies_Async()
    {
        yield break;
    }

    public Steps UnloadEnemies_Async()
    {
        yield break;
    }

    public void KillAllActiveEnemiesByBuilding(BuildingController? building)
    {
    }

    public void UnparentActiveEnemiesByBuilding(BuildingController? building)
    {
    }

    public void ClearEnemyList()
    {
    }
}
