namespace Dravon;

public sealed partial class GameFlowController
{
    public enum InactivityTimeOutResult
    {
        NoRestart,

        /// <summary>The player is told, then the game restarts.</summary>
        NotifyRestart,

        /// <summary>The time ran out while the game was minimised: it restarts without a word.</summary>
        SilentRestart,
    }

    DateTime lastActivityTimeStamp;
    InactivityTimeOutResult forceTimeoutResult;

    public static void InitInactivityTimeOut()
    {
        if (!ValidInstance(canCreate: true))
            return;

        ResetInactivityTimeOut();
        Instance.forceTimeoutResult = InactivityTimeOutResult.NoRestart;
    }

    /// <summary>The player has done something.</summary>
    public static void ResetInactivityTimeOut() => CachedInstance.Alive?.lastActivityTimeStamp = Clock.UtcNow;

    /// <summary>Asked in every step by menu and level. It also notes touches as activity.</summary>
    /// <param name="seconds">0 or less switches the time-out off.</param>
    public static InactivityTimeOutResult TestInactivityTimeOut(int seconds)
    {
        var flow = CachedInstance;
        if (seconds <= 0 || flow == null)
            return InactivityTimeOutResult.NoRestart;

        var touched = InputManager.TouchCount >= 1;
        if (touched && MetaConstsManager.MetaConsts.InactivityTouchFirst)
            ResetInactivityTimeOut();
        if (flow.forceTimeoutResult != InactivityTimeOutResult.NoRestart)
            return flow.forceTimeoutResult;

        // Unless touches come first, one that arrives after the time has run out is too late.
        var idle = Clock.UtcNow - flow.lastActivityTimeStamp;
        if (touched)
            ResetInactivityTimeOut();

        // A transition or a request of the menu is never cut off.
        return idle > TimeSpan.FromSeconds(seconds) && MenuController.CachedInstance.Alive?.ResourceBusy() != true
            ? InactivityTimeOutResult.NotifyRestart
            : InactivityTimeOutResult.NoRestart;
    }

    protected override void OnAppPause(bool paused)
    {
        if (paused || !MetaConstsManager.Loaded)
            return;

        var seconds = MetaConstsManager.MetaConsts.InactivityTimeOutSeconds;
        if (TestInactivityTimeOut(seconds) != InactivityTimeOutResult.NoRestart)
            forceTimeoutResult = InactivityTimeOutResult.SilentRestart;
    }
}
