namespace Dravon;

/// <summary>Event arguments that know under which id they are broadcast.</summary>
public class EventBase(string eventID) : EventArgs
{
    public void Broadcast() => BroadcastFrom(null);

    public void BroadcastFrom(object? source) => EventManager.BroadcastEvent(eventID, source, this);

    public void BroadcastFromTo(object? source, EventSet set) => set.BroadcastEvent(eventID, source, this);
}
