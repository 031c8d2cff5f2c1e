/*
 * Schedules a reminder for each free pack whose timer is running, once the headquarters level
 * opens that mode.
 */
namespace Dravon;

/// <summary>Tells of the next free card pack.</summary>
public sealed class FreeGachaNotificationTask() : QORNotificationTask(PushNotifType.RewardAlerts)
{
    /// <summary>
    /// The base check comes first, as it makes sure that profile and constants can be read.
    /// </summary>
    public override bool CanBeScheduled() =>
        base.CanBeScheduled() && Profile.GetHQLevel() >= Tunables.MinLevelForGachaMode;

    public override void Schedule(QORNotificationManager manager)
    {
        foreach (var (pack, seconds) in Running(Tunables.GachaPackTypes_Free.Select(Profile.FindCard)))
            Remind(manager, $"FreeGacha-{pack.FID}", seconds, "REWARD_FreeGacha", "NOTIF_FreeGacha_Body");
    }
}
