namespace Dravon;

/// <summary>The enemies of the level and their definitions.</summary>
public sealed class EnemyManager : MonoSingletonAuto<EnemyManager>
{
    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("EnemyDefsNew.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("EnemyDecks.JSON", _ => { });
    }

    public EnemyDefinition? EnemyDefinition(string friendlyID) => null;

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
