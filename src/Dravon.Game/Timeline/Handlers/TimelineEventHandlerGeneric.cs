namespace Dravon;

/// <summary>
/// Hands the events of the first timeline at or below it to the handlers on and below each event's marker.
/// </summary>
public sealed class TimelineEventHandlerGeneric : Script, IPoolRecycleable
{
    public TimelineController? TimelineController { get; private set; }

    TimelineController.EventCallbackDelegate Handler => field ??= EventCallback;

    public TimelineEventCallbackData.ReturnType EventCallback(TimelineEventCallbackData record)
    {
        using var handlers = new Scratch<TimelineEventGameBase>();
        record.TimelineEvent.Alive?.Host.AllBelow(handlers.List);
        foreach (var handler in handlers.List)
            handler.FireEvent(record);
        return TimelineEventCallbackData.ReturnType.Continue;
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => OnStarted();

    public void PoolObject_OnDestroy()
    {
    }

    protected override void OnStarted()
    {
        TimelineController = Host.Below<TimelineController>();
        TimelineController.Alive?.EventCallback = Handler;
    }
}
