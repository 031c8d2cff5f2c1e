namespace Dravon;

/// <summary>Plays the timeline on its object from the beginning whenever the object is switched on.</summary>
public sealed class TimelineRestartOnEnable : Script
{
    protected override void OnEnabled() => Get<TimelineController>().Alive?.Time = 0;
}
