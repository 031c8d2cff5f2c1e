namespace Dravon;

/// <summary>What can be bought for goods or gems.</summary>
public sealed partial class MetaPurchaseManager : MonoSingletonAuto<MetaPurchaseManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("Purchase.JSON", _ => { });
}
