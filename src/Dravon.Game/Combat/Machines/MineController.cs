/*
 * Finds the building that a mine lies in among its host's ancestors, afresh on each read.
 */
namespace Dravon;

/// <summary>A hidden mine.</summary>
public sealed partial class MineController : Script
{
    public BuildingController? OwnerBuilding => Host.Above<BuildingController>();

    public void Initialise()
    {
    }

    public void SetVisibility(bool mineVisible, bool destroyedVisible)
    {
    }
}
