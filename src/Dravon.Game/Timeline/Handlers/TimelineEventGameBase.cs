namespace Dravon;

/// <summary>Something that happens when the timeline event on its object, or on one above it, is raised.</summary>
public class TimelineEventGameBase : Script
{
    public virtual void FireEvent(TimelineEventCallbackData record)
    {
    }
}
