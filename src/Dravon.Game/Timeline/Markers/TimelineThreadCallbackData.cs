namespace QOR;

/// <summary>A thread that is about to be shown or hidden.</summary>
public sealed class TimelineThreadCallbackData(
    TimelineController timelineCtrl,
    TimelineThreadAnimation threadAnimation,
    TimelineThreadCallbackData.CallbackTypes callbackType)
    : TimelineCallbackData(timelineCtrl, threadAnimation)
{
    public enum CallbackTypes
    {
        OnEnable,
        OnDisable,
    }

    public CallbackTypes CallbackType => callbackType;
}
