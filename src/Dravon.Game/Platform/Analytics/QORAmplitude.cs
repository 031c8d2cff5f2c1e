namespace Dravon;

/// <summary>Where analytics would go to an outside service. This release has none: nobody listens.</summary>
public static class QORAmplitude
{
    static QORAmplitude() => GameLoop.OnReset(() => (EventLogged, UserPropertySet) = (null, null));

    /// <summary>The properties are valid only during the call.</summary>
    public static event Action<string, IReadOnlyDictionary<string, object>?>? EventLogged;

    /// <summary>Name, value, and whether a value that was set earlier stays.</summary>
    public static event Action<string, object?, bool>? UserPropertySet;

    public static void Init()
    {
    }

    public static void TrackSessions(bool enabled)
    {
    }

    public static void EnableLogging(bool enabled)
    {
    }

    public static void SetUserId(string userId)
    {
    }

    public static void LogEvent(string eventId, IReadOnlyDictionary<string, object>? properties = null) =>
        EventLogged?.Invoke(eventId, properties);

    public static void LogRevenue(string productId, int quantity, double price, string receipt, string receiptSignature,
        string revenueType, IReadOnlyDictionary<string, object>? properties)
    {
    }

    public static void SetUserProperty<T>(string name, T value) => UserPropertySet?.Invoke(name, value, false);

    public static void SetOnceUserProperty<T>(string name, T value) => UserPropertySet?.Invoke(name, value, true);
}
