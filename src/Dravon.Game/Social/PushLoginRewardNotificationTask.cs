namespace Dravon;

/// <summary>Reminds a player who stays away of the gifts that are waiting.</summary>
public sealed partial class PushLoginRewardNotificationTask
{
    static PushLoginRewardNotificationTask() => GameLoop.OnReset(() => PushRewards = []);

    /// <summary>They take turns.</summary>
    public static IReadOnlyList<RewardEntry> PushRewards { get; private set; } = [];

    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestRecords<ListRewardEntry>(
        "PushLoginRewards.JSON",
        file => PushRewards = file.Data);

    /// <summary>One gift, and the key of the text that announces it.</summary>
    public sealed class RewardEntry
    {
        public string[] Reward = [];

        [RefersTo(NameKind.TextKey)]
        public string PushMsg = "";
    }

    sealed class ListRewardEntry : DataList<RewardEntry>;
}
