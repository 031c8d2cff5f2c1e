namespace Dravon;

/// <summary>
/// Hands the events of the first timeline at or below it to the handlers on and below each event's marker.
/// </summary>
public sealed class TimelineEventHandlerGeneric : Script, IPoolRecycleable
{
    public TimelineController? TimelineController { get; private set; }

    public TimelineEventCallbackData.ReturnType EventCallback(TimelineEventCallbackData record)
    {
        foreach (var handler in record.TimelineEvent.Alive?.Host.AllBelow<TimelineEventGameBase>() ?? [])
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
        TimelineController.Alive?.EventCallback = EventCallback;
    }
}
