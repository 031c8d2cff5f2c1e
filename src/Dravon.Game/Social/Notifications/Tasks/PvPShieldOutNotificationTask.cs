/*
 * Sets one reminder for a fixed lead time before the shield ends; a lead of -1 or lower turns it
 * off.
 */
namespace Dravon;

/// <summary>Warns shortly before the shield runs out.</summary>
public sealed class PvPShieldOutNotificationTask() : QORNotificationTask(PushNotifType.BattleAlerts)
{
    public override bool CanBeScheduled() =>
        base.CanBeScheduled() && Carrier.IsUnlocked
        && Profile.Troops?.ShieldUntil != null && Tunables.PvpShieldNotifWarnSeconds > -1;

    public override void Schedule(QORNotificationManager manager)
    {
        // With 3600 seconds of shield and a lead of 600, it fires in 3000; a result of 1 or less
        // sets none.
        var seconds = MenuMode_Helpers.GetShieldSeconds() - Tunables.PvpShieldNotifWarnSeconds;
        if (seconds > 1)
            Remind(manager, "PvPShield", seconds, "PVP_ShieldExpired", "NOTIF_PvPShieldOut_Body");
    }
}
