namespace Dravon;

/// <summary>Where analytics would go to an outside service. This release has none: every call is dropped.</summary>
public static class QORAmplitude
{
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

    public static void LogEvent(string eventId, IReadOnlyDictionary<string, object>? properties = null)
    {
    }

    public static void LogRevenue(string productId, int quantity, double price, string receipt, string receiptSignature,
        string revenueType, IReadOnlyDictionary<string, object>? properties)
    {
    }

    public static void SetUserProperty<T>(string name, T value)
    {
    }

    public static void SetOnceUserProperty<T>(string name, T value)
    {
    }
}
