namespace Dravon;

/// <summary>Reminders for a player who is away.</summary>
public sealed partial class QORNotificationManager : MonoSingleton<QORNotificationManager>
{
    // Later: brings the server's flags and the scheduling in line with what the player has allowed.
    public void TrySyncNotificationSettings() { }

    public void RegisterPushNotifications()
    {
        // Later: registers with the platform.
    }
}
