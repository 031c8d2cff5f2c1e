namespace Dravon;

/// <summary>Starts the timelines below it out of step with each other.</summary>
public sealed class CityMapCarsController : Script
{
    public float MaxTimeOffset = 20;

    protected override void OnStarted()
    {
        foreach (var timeline in Host.AllBelow<TimelineController>())
            timeline.Time = Rng.Value * MaxTimeOffset;
    }
}
