namespace Dravon;

/// <summary>Tells its building of an event when a timeline first switches it on.</summary>
public sealed class BuildingEventBeacon : Script
{
    public string EventID = "";

    protected override void OnStarted() => Host.Above<BuildingController>().Alive?.ProcessBuildingEvent(EventID);
}
