namespace Dravon;

/// <summary>The gifts that ripen one after the other.</summary>
public sealed partial class ConstantRewardManager : MonoSingletonAuto<ConstantRewardManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("ConstantRewards.JSON", _ => { });
}
