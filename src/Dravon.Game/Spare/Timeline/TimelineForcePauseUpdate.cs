namespace Dravon;

/// <summary>Lets timelines play on while the game is paused.</summary>
public sealed class TimelineForcePauseUpdate : Script
{
    public List<TimelineController?> TimelineList = [];

    protected override void OnStarted()
    {
        foreach (var timeline in TimelineList)
            timeline.Alive?.GetTimeModifierComponent().EnableRealtimeUpdate = true;
    }
}
