namespace Dravon;

/// <summary>Lets the light on its object cast shadows only on a machine that can afford them.</summary>
public sealed class HardwareController : Script
{
    protected override void OnEnabled()
    {
        var light = Get<Light>();
        if (light == null)
            return;

        light.Shadows = DeviceSettings.PerfIsAtLeast(Hardware.iDevice.iPhone5);
        if (light.Shadows && LayerTable.Number("HUD") is >= 0 and var hud)
            light.Mask &= ~(1 << hud);
    }
}
