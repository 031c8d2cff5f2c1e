namespace Dravon;

/// <summary>Keeps its object only on the graphics interface that it was made for.</summary>
public sealed class MetalEnable : Script
{
    public bool EnableForMetal;

    protected override void OnStarted() => Host.Active = EnableForMetal == DeviceSettings.IsMetalDevice();
}
