namespace Dravon;

/// <summary>The card packs that are on sale, and when.</summary>
public sealed partial class CardEventManager : MonoSingletonAuto<CardEventManager>
{
    public int EnumerateData() => 2;

    public void LoadData()
    {
        ServerDataManager.Instance.RequestDataFile2("CardEventDefinitions.JSON", _ => { });
        ServerDataManager.Instance.RequestDataFile2("CardEventSchedule.JSON", _ => { });
    }
}
