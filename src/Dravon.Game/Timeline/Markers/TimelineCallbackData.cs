namespace QOR;

/// <summary>What every callback of a timeline is told.</summary>
public abstract class TimelineCallbackData(TimelineController timelineCtrl, TimelineThreadAnimation? threadAnimation)
{
    public TimelineController TimelineController => timelineCtrl;

    /// <summary>Null for a jump.</summary>
    public TimelineThreadAnimation? TimelineThreadAnimation => threadAnimation;

    public TimelineThread? TimelineThread => threadAnimation?.ThreadComponent;
}
