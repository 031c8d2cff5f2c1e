/*
 * Divides the time since a fixed date into cycles of equal length and schedules reminders for a
 * run of coming ones, each naming the gift whose turn it is. The gifts must have been fetched by
 * LoadData first.
 */
namespace Dravon;

/// <summary>Reminds a player who stays away of the gifts that are waiting.</summary>
public sealed class PushLoginRewardNotificationTask() : QORNotificationTask(PushNotifType.RewardAlerts)
{
    /// <summary>So long after its cycle has begun, the gift is surely there.</summary>
    const double GraceSeconds = 300;

    /// <summary>
    /// Cycle 0 begins here; moving it shifts both the due times and the gifts' turns.
    /// </summary>
    static readonly DateTime Epoch = new(2016, 1, 23, 0, 0, 0, DateTimeKind.Utc);

    static PushLoginRewardNotificationTask() => GameLoop.OnReset(() => PushRewards = []);

    /// <summary>They take turns.</summary>
    public static IReadOnlyList<LoginGift> PushRewards { get; private set; } = [];

    public static int EnumerateData() => 1;

    public static void LoadData() => ServerDataManager.Instance.RequestRecords<ListLoginGift>(
        "PushLoginRewards.JSON",
        file => PushRewards = file.Data);

    /// <summary>
    /// The checks for repeat hours and gift count also protect Schedule from dividing by zero.
    /// </summary>
    public override bool CanBeScheduled() =>
        base.CanBeScheduled() && Tunables.EnablePushLoginRewards && Tunables.PushLoginRewardRepeatHours > 0
        && PushRewards.Count > 0;

    public override void Schedule(QORNotificationManager manager)
    {
        var (now, hours) = (Profile.GetServerTime(), Tunables.PushLoginRewardRepeatHours);
        // Whole cycles passed, plus those to skip, plus one. After 100 hours of 24-hour cycles,
        // with one to miss, that is 4 + 1 + 1 = 6, which begins at hour 144.
        var first = (int)(now - Epoch).TotalHours / hours + Tunables.PushLoginRewardNotifyMissedCycles + 1;
        for (var i = 0; i < Tunables.PushLoginRewardNumNotifications; i++)
        {
            var cycle = first + i;
            var seconds = (Epoch.AddHours((double)cycle * hours) - now).TotalSeconds + GraceSeconds;
            // The remainder makes the gifts rotate: of three, cycle 6 takes the first and cycle 7
            // the second.
            var body = TextManager.Msg(PushRewards[cycle % PushRewards.Count].PushMsg);
            Remind(manager, $"pushReward-{i}", seconds, "REWARD_Login", body, localised: true);
        }
    }

    sealed class ListLoginGift : DataList<LoginGift>;
}
