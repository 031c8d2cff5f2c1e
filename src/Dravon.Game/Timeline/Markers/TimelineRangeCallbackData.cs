/*
 * Carries range news to RangeCallback; the controller hands out the same instance again while
 * record and type stay unchanged.
 */
namespace QOR;

/// <summary>News of the range that is playing.</summary>
public sealed class TimelineRangeCallbackData(
    TimelineController timelineCtrl,
    TimelineThreadAnimation? threadAnimation,
    TimelineRangeCallbackData.CallbackTypes callbackType)
    : TimelineCallbackData(timelineCtrl, threadAnimation)
{
    public enum CallbackTypes
    {
        OnUpdate,
        /// <summary>
        /// Also sent when SetLocalTime picks a time outside the range.
        /// </summary>
        OnComplete,
    }

    public CallbackTypes CallbackType => callbackType;
}
