namespace Dravon;

/// <summary>The badge of the map: the reward for stars won against other captains can be claimed.</summary>
public static class NotifyIcon_Archipelago
{
    static readonly RewardBadge Badge =
        new(() => UIIslandPvPStars.GetCanClaimReward(UIIslandPvPStars.GetStarCountX2()));

    static NotifyIcon_Archipelago() => GameLoop.OnReset(Badge.Reset);

    public static int GetNotifyCount() => GetHasRewardsToCollect() ? 1 : 0;

    public static bool GetHasRewardsToCollect() => Badge.IsShown();

    public static void Sync() => Badge.Sync();

    public static void Enable(bool enable) => Badge.Enable(enable);
}
