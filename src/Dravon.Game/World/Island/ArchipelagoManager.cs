/*
 * Requests the archipelago's map and type files through the server data manager.
 */
namespace Dravon;

/// <summary>The plots of the archipelago map.</summary>
public sealed partial class ArchipelagoManager : MonoSingletonAuto<ArchipelagoManager>
{
    /// <summary>
    /// Equals the number of files that LoadData requests.
    /// </summary>
    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("ArchipelagoMaps.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("ArchipelagoTypes.JSON", _ => { });
    }
}
