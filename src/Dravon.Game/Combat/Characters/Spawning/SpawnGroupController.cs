namespace Dravon;

/// <summary>Decides at which of a building's locators the next defender appears.</summary>
public sealed partial class SpawnGroupController : Script
{
    public string SpawnGroupOrderString = "";
    public bool RandomiseGroupOrder = true;

    public void AttachToBuilding(BuildingController building)
    {
    }
}
