namespace Dravon;

/// <summary>A stage that is also complete after a time, or at the end of the cutscene that the camera follows.</summary>
public sealed class ActionSceneTimer : ActionScene
{
    public float DurationSeconds;
    public bool FinishOnProxyCameraEnd;
    public float ProxyCameraEndNormalisedTime = 0.99f;

    TimelineController? tlc;
    float timer;
    bool triggered;

    protected override void OnStep()
    {
        if (triggered)
            return;

        if (FinishOnProxyCameraEnd && tlc == null && CameraProxy.GlobalActiveList is [var proxy, ..])
            tlc = proxy.Get<TimelineThread>().Alive?.GetTimelineController();

        triggered = tlc != null
            ? tlc.Time / tlc.EndTime > ProxyCameraEndNormalisedTime
            : (timer += Clock.Delta) >= DurationSeconds;
        if (triggered)
            OnComplete();
    }

    public override void PoolObject_OnDestroy()
    {
        base.PoolObject_OnDestroy();
        (tlc, timer, triggered) = (null, 0, false);
    }
}
