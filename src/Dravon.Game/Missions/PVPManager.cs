namespace Dravon;

/// <summary>Raids on other players, and the heartbeat that tells the server of them.</summary>
public sealed partial class PVPManager : MonoSingletonAuto<PVPManager>
{
    public void OnAppBoot()
    {
    }

    public bool PVPHeartbeatEnabled { get; private set; }

    public void EnablePVPHeartbeat(bool state) => PVPHeartbeatEnabled = state;

    /// <summary>Another player's base has been found, and not yet left.</summary>
    public bool PVPSessionOpen { get; private set; }
}
