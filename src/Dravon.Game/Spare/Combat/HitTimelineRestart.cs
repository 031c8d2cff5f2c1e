namespace Dravon;

/// <summary>Plays the timeline on its object from the start at each hit.</summary>
public sealed class HitTimelineRestart : Script
{
    TimelineController? tlc;

    protected override void OnStarted() => tlc = Get<TimelineController>();

    [Callable]
    public void Hit(HitInfo hit) => tlc.Alive?.Time = 0;
}
