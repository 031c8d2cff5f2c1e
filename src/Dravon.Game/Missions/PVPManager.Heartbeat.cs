namespace Dravon;

// The server is told now and then that the player is here, so that nobody raids the island meanwhile.
public sealed partial class PVPManager
{
    /// <summary>By <see cref="Clock.Real"/>. The first is due at once.</summary>
    double heartbeatTimePrevious = double.NegativeInfinity;

    /// <summary>By the calendar, which also moves while the machine sleeps: much may have happened by then.</summary>
    DateTime heartbeatDate;

    bool heartbeatRequestInFlight;

    public bool PVPHeartbeatEnabled { get; private set; }

    bool CanSendHeartbeat => !heartbeatRequestInFlight
        && !GameFlowController.ForceRestart && !GameFlowController.PendingRestart && !ServerErrorHandler.DialogOpen;

    double HeartbeatDue => heartbeatTimePrevious + Tunables.PvpHeartbeatTime;

    public void EnablePVPHeartbeat(bool state) => PVPHeartbeatEnabled = state;

    /// <summary>Sends one now, unless the last will hold for so many more seconds.</summary>
    public void TryUpdatePVPHeartbeat(int seconds, ServerResponseDel del)
    {
        if (CanSendHeartbeat && Clock.Real + seconds >= HeartbeatDue)
            SendHeartbeat(del);
        else
            del(false);
    }

    protected override void OnStep()
    {
        base.OnStep();
        UpdatePVPHeartbeat();
    }

    void UpdatePVPHeartbeat()
    {
        var sleptOver = Clock.UtcNow >= heartbeatDate.AddSeconds(Tunables.PvpHeartbeatTime);
        if (PVPHeartbeatEnabled && (sleptOver || Clock.Real >= HeartbeatDue) && CanSendHeartbeat
            && ServerDataManager.Instance.RequestsInQueue == 0)
            SendHeartbeat(MenuMode_Helpers.OrShowError(null));
    }

    void SendHeartbeat(ServerResponseDel del)
    {
        (heartbeatTimePrevious, heartbeatDate, heartbeatRequestInFlight) = (Clock.Real, Clock.UtcNow, true);
        Profile.RequestPvPHeartBeat(error =>
        {
            heartbeatRequestInFlight = false;
            del(error);
        });
    }

    void ResetHeartbeat() =>
        (PVPHeartbeatEnabled, heartbeatRequestInFlight, heartbeatTimePrevious) = (false, false, double.NegativeInfinity);
}
