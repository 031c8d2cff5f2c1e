namespace Dravon;

/// <summary>Knows when the gifts that come by the clock are due. They come too often to be announced.</summary>
public sealed class ConstantRewardNotificationTask() : QORNotificationTask(PushNotifType.None)
{
    static readonly Dictionary<int, RewardEntry> Rewards = [];

    static ConstantRewardNotificationTask() => GameLoop.OnReset(Rewards.Clear);

    /// <summary>By slot.</summary>
    public static IReadOnlyDictionary<int, RewardEntry> FutureRewards => Rewards;

    public static void RemovePendingRewards()
    {
        foreach (var entry in Rewards.Values)
            entry.Enabled = false;
    }

    public static void AddFutureReward(int rewardSlot, double secondsFromNow) =>
        Rewards[rewardSlot] = new(rewardSlot, Clock.LocalNow.AddSeconds(secondsFromNow));

    public sealed record RewardEntry(int Slot, DateTime RewardTime)
    {
        public bool Enabled { get; set; } = true;
    }
}
