namespace Dravon;

/// <summary>Shakes the mission's camera.</summary>
public sealed class TimelineEventHandlerCameraShake : TimelineEventGameBase
{
    public float Duration = 1;
    public float Magnitude = 1.5f;

    public override void FireEvent(TimelineEventCallbackData record) =>
        CameraManager.SetShake(Duration, Magnitude);
}
