namespace Dravon;

/// <summary>Reminds a player who stays away of the gifts that are waiting.</summary>
public sealed partial class PushLoginRewardNotificationTask
{
    static PushLoginRewardNotificationTask() => GameLoop.OnReset(() => PushRewards = []);

    /// <summary>They take turns.</summary>
    public static IReadOnlyList<LoginGift> PushRewards { get; private set; } = [];

    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestRecords<ListLoginGift>(
        "PushLoginRewards.JSON",
        file => PushRewards = file.Data);

    sealed class ListLoginGift : DataList<LoginGift>;
}
