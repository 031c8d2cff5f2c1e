namespace Dravon;

/// <summary>The special offers, and which of them is due.</summary>
public sealed partial class OfferManager : MonoSingletonAuto<OfferManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("OfferData.JSON", _ => { });
}
