namespace Dravon;

/// <summary>The best cards that each card pack can give.</summary>
public static class MetaGachaManager
{
    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestDataFile2("GachaBests2.JSON", _ => { });
}
