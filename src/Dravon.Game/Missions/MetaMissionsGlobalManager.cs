namespace Dravon;

/// <summary>The definitions of all missions, as the server's files last gave them.</summary>
public static class MetaMissionsGlobalManager
{
    static MissionCatalog catalog = new();

    static MetaMissionsGlobalManager() => GameLoop.OnReset(() => catalog = new MissionCatalog());

    public static int EnumerateData() => 2;

    public static void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile(MissionCatalog.FileName, json => catalog = MissionCatalog.Parse(json));
        ServerDataManager.Instance.RequestDataFile2("MissionsExtra.JSON", _ => { });
    }

    public static MetaMissionData? Find(string? hash) => catalog.Find(hash);
}
