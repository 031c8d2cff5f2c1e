namespace Dravon;

/// <summary>The event bus of the process. It works before the service's object exists, and after.</summary>
/// <remarks>Listeners remove their own handlers. A handler that throws ends the broadcast.</remarks>
public sealed class EventManager : MonoSingletonAuto<EventManager>
{
    static EventSet eventSet = new();

    static EventManager() => GameLoop.OnReset(() => eventSet = new EventSet());

    public static void AddListener(string eventID, EventSet.EventDelegate handler) =>
        eventSet.AddListener(eventID, handler);

    public static void RemoveListener(string eventID, EventSet.EventDelegate handler) =>
        eventSet.RemoveListener(eventID, handler);

    public static void BroadcastEvent(string eventID, object? eventSource = null, EventArgs? eventArgs = null) =>
        eventSet.BroadcastEvent(eventID, eventSource, eventArgs);
}
