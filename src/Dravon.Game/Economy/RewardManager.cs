namespace Dravon;

/// <summary>The gifts for coming back on later days.</summary>
public sealed partial class RewardManager : MonoSingletonAuto<RewardManager>
{
    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestDataFile2("RetentionPull.JSON", _ => { });
}
