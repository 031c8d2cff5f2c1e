namespace Dravon;

/// <summary>The pictures and texts with which offers are shown.</summary>
public sealed partial class OfferContentManager : MonoSingletonAuto<OfferContentManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("OfferContent.JSON", _ => { });
}
