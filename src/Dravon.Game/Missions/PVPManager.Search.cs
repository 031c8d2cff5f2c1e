namespace Dravon;

// Finding an opponent, and keeping them reserved until the attack.
public sealed partial class PVPManager
{
    /// <summary>The next search takes the profile that is loaded, as for a revenge.</summary>
    public bool AlreadyHaveEnemy { get; set; }

    public bool FailedToFindEnemy { get; private set; }

    public void ClearErrors() => FailedToFindEnemy = false;

    public void OpenPVPSession(ServerResponseDel del)
    {
        MissionManager.Instance.ClearMissionInstance();
        (AlreadyHaveEnemy, PVPSessionContext) = (false, new());
        del(false);
    }

    // Later: asks the server for an opponent, and fills the session with their island.
    public void NewPVPEnemy(ServerResponseDel del) => del(FailedToFindEnemy = true);

    // Later: tells the server that the player stays for so many more seconds, if the last notice would run out.
    public void TryUpdatePVPHeartbeat(int seconds, ServerResponseDel del) => del(false);

    public void StartPVPAttackTimer(int offsetSeconds)
    {
        // Later: the attack's time runs from now, moved by the offset.
    }
}
