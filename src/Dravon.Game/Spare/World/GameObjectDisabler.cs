namespace Dravon;

/// <summary>Switches its object off on weak machines.</summary>
public sealed class GameObjectDisabler : Script
{
    public Hardware.iDevice DisableForHardwareBelow = Hardware.iDevice.iPad2;

    protected override void OnStarted()
    {
        if (DeviceSettings.PerfIsLessThan(DisableForHardwareBelow))
            Host.Active = false;
    }
}
