namespace QOR;

/// <summary>Raises the timeline's event callback when its thread starts, ends, is shown or is hidden.</summary>
public sealed class TimelineEvent : TimelineMarker
{
    Component? eventDataComponent;

    public enum EventTypes
    {
        OnEnable,
        OnDisable,
        OnStartTime,
        OnEndTime,
    }

    [Flags]
    public enum EventTypesMask
    {
        None = 0,
        OnEnable = 1,
        OnDisable = 2,
        OnStartTime = 4,
        OnEndTime = 8,
    }

    public EventTypesMask EventType { get; set; }

    /// <summary>The class of the component beside it that tells what the event means.</summary>
    public string EventDataComponentType
    {
        get;
        set => (field, eventDataComponent) = (value, null);
    } = "";

    public Component? EventDataComponent =>
        eventDataComponent = eventDataComponent.Alive ?? FindData(EventDataComponentType);

    /// <summary>An event callback that only lets the timeline go on.</summary>
    public static TimelineEventCallbackData.ReturnType EventCallback(TimelineEventCallbackData record) =>
        TimelineEventCallbackData.ReturnType.Continue;

    public bool HasEvent(EventTypes type) => HasEvent((EventTypesMask)(1 << (int)type));

    public bool HasEvent(EventTypesMask typeMask) => (EventType & typeMask) != 0;

    protected override void OnEnabled() => Get<TimelineThread>().Alive?.EventObject = this;
}
