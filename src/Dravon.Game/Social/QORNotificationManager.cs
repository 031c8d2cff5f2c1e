namespace Dravon;

/// <summary>Reminders for a player who is away.</summary>
public sealed partial class QORNotificationManager : MonoSingleton<QORNotificationManager>
{
    public void RegisterPushNotifications()
    {
        // Later: registers with the platform.
    }
}
