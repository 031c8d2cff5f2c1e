namespace Dravon;

/// <summary>Tells the weapon on the timeline's object to fire.</summary>
public sealed class TimelineEventHandlerSendFireMessage : TimelineEventGameBase
{
    public SendFireData FireData = new();

    public override void FireEvent(TimelineEventCallbackData record)
    {
        if (record.TimelineController != null)
            record.TimelineController.Host.Send("OnFireEvent", FireData);
        else
            Host.Send("OnFireEvent", record);
    }
}
