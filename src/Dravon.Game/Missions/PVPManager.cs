namespace Dravon;

/// <summary>The search for another player's base, from the first look at it until the attack ends.</summary>
public sealed partial class PVPManager : ResourceControllerAuto<PVPManager>
{
    /// <summary>Null while no session is open.</summary>
    public PVPSessionContext? PVPSessionContext { get; private set; }

    public bool PVPSessionOpen => PVPSessionContext != null;

    public bool PVPSessionValid =>
        PVPSessionContext is { IslandCards: not null, ProfilePeek: not null, MissionDecks: not null };

    // Later: less the time that has passed since the attack began.
    public float GetPVPRemainingAttackTime() => MetaConstsManager.MetaConsts.PvpAttackTime;

    public void ClosePVPSession() => PVPSessionContext = null;

    public bool PVPHeartbeatEnabled { get; private set; }

    public void EnablePVPHeartbeat(bool state) => PVPHeartbeatEnabled = state;

    public void OnAppBoot() => (PVPHeartbeatEnabled, PVPSessionContext) = (false, null);
}
