namespace Dravon;

/// <summary>The guest levels and their privileges.</summary>
public sealed partial class VIPManager : MonoSingletonAuto<VIPManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("VIP.JSON", _ => { });

    public bool GetPlayerIsVIPMember() => false;
}
