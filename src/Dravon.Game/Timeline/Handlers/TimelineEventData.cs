namespace Dravon;

/// <summary>Names a timeline event for the code that listens, such as "OnTransitionInEnd".</summary>
public sealed class TimelineEventData : Script
{
    public string EventID = "";
}
