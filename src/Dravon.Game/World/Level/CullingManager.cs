namespace Dravon;

/// <summary>Hides the cells that the mission's camera cannot see.</summary>
public sealed class CullingManager : MonoSingleton<CullingManager>
{
    public void LockBuilding(MetaCard card, CameraManager.ShooterCamMode mode)
    {
    }

    public void ReleaseBuilding()
    {
    }

    public void RegisterBuildings(List<BuildingController> buildings, List<GridLocation> route, IslandCards islandCards)
    {
    }

    public void RegisterExtraRoots(List<SceneObject> roots)
    {
    }
}
