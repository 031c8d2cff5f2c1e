namespace Dravon;

/// <summary>The badge of the home island: the current quest is done.</summary>
public static class NotifyIcon_MainMenu
{
    static readonly RewardBadge Badge = new(() => QuestManager.IsIntroduced
        ? QuestManager.Instance.FindCurrentQuest()?.CriteriaMet()
        : null);

    static NotifyIcon_MainMenu() => GameLoop.OnReset(Badge.Reset);

    public static int GetNotifyCount() => GetHasRewardsToCollect() ? 1 : 0;

    public static bool GetHasRewardsToCollect() => Badge.IsShown();

    public static void Sync() => Badge.Sync();

    public static void Enable(bool enable) => Badge.Enable(enable);
}
