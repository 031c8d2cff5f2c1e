namespace Dravon;

/// <summary>Announces the gifts that wait for a player who is away.</summary>
public sealed class PushLoginRewardNotificationTask
{
    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestDataFile2("PushLoginRewards.JSON", _ => { });
}
