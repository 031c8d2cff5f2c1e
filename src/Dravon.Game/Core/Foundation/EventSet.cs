namespace QOR;

/// <summary>Handlers by event id. A broadcast calls those that listened when it began, oldest first.</summary>
public sealed class EventSet
{
    public delegate void EventDelegate(Component? eventSource, EventArgs? eventArgs);

    readonly Dictionary<string, EventDelegate> eventSet = [];

    public void AddListener(string eventID, EventDelegate handler) =>
        eventSet[eventID] = eventSet.GetValueOrDefault(eventID) + handler;

    /// <summary>Of a handler that was added twice, the later one goes.</summary>
    public void RemoveListener(string eventID, EventDelegate handler)
    {
        if (eventSet.GetValueOrDefault(eventID) - handler is { } rest)
            eventSet[eventID] = rest;
        else
            eventSet.Remove(eventID);
    }

    /// <param name="eventSource">Handlers see it only if it is a component.</param>
    public void BroadcastEvent(string eventID, object? eventSource = null, EventArgs? eventArgs = null)
    {
        if (eventSet.TryGetValue(eventID, out var handlers))
            handlers(eventSource as Component, eventArgs);
    }
}
