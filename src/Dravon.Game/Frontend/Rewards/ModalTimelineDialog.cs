namespace Dravon;

/// <summary>A dialog whose timeline plays "In" when it opens, plays "Out" on a tap, and then closes it.</summary>
public abstract class ModalTimelineDialog : ModalDialogBase
{
    TimelineController? timelineController;
    bool canDismiss;

    /// <summary>Starts the way out, once.</summary>
    public void ForceProgression()
    {
        if (canDismiss)
            timelineController.Alive?.PlayRange("Out");

        canDismiss = false;
    }

    protected void PlayIn(bool applyContentFade)
    {
        canDismiss = true;
        ShowDialog(true, applyContentFade, useDarkFader: true);
        timelineController.Alive?.Enabled = true;
        timelineController.Alive?.PlayRange("In", forceUpdate: true);
        UiDialogRoot.ForceUpdate();
    }

    protected override void BindElements()
    {
        BindButton("Button: Continue", _ => ForceProgression());
        timelineController = Host.Need<TimelineController>("TLC_RewardAnimation");
        timelineController.EventCallback = TimelineEventCallback;
        timelineController.Enabled = false;
    }

    protected override void OnAndroidBackButton() => ForceProgression();

    TimelineEventCallbackData.ReturnType TimelineEventCallback(TimelineEventCallbackData data)
    {
        if (data is { EventType: TimelineEvent.EventTypes.OnEnable, TimelineThread.Name: "Event:End" })
            DismissDialogI();

        return TimelineEventCallbackData.ReturnType.Continue;
    }
}
