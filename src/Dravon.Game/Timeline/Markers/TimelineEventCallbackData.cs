namespace QOR;

/// <summary>One raised event.</summary>
public sealed class TimelineEventCallbackData(
    TimelineController timelineCtrl, TimelineThreadAnimation threadAnimation, TimelineEvent.EventTypes eventType)
    : TimelineCallbackData(timelineCtrl, threadAnimation)
{
    public enum ReturnType
    {
        Continue,

        /// <summary>Hold the timeline at this event and ask again in every step.</summary>
        Pause,

        /// <summary>The callback has set the time.</summary>
        TimeModified,

        Restart,
    }

    public TimelineEvent.EventTypes EventType => eventType;

    public TimelineEvent? TimelineEvent => TimelineThread.Alive?.EventObject;
}
