namespace Dravon;

/// <summary>Keeps the player's session, and decides which events of it the server's log hears of.</summary>
public sealed partial class AnalyticsDataManager : MonoSingletonAuto<AnalyticsDataManager>
{
    /// <summary>The kinds of events. Each number is also the event's bit in the masks of the tunables.</summary>
    public enum EventMask
    {
        PlayerStartSession,
        PlayerFinishesSession,
        PlayerStartsMission,
        PlayerCompletesMission,
        PlayerReceivesItem,
        PlayerReceivesXp,
        PlayerReceivesIntel,
        PlayerWatchesAd,
        IapAction,
        PlayerPurchasesItem,
        PurchasedItemPayment,
        PlayerInitiatesBuildAction,
        PlayerJoinsLeavesClan,
        PlayerRequestsTroops,
        PlayerDonatesTroops,
        MarmiteTest,
        OfferMadeToPlayer,
        PlayerUpgradesItem,
        PlayerClaimsEventReward,
        PlayerClaimsQuestReward,
        PlayerReachesCheckpoint,
        PlayerConnectsToGame,
        HeartBeat,
        ChatAdAction,
        PatchInfo,
        Generic,
        PlayerVisitsStore = 32,
    }

    bool useServerTime;

    /// <summary>Empty while there is no player.</summary>
    string profileIdCurrent = "";

    DateTime sessionStartTime;
    bool sessionEndIgnore, sessionPaused, sessionPauseSkipNextUpdate, sessionStarted;

    /// <summary>Null until a session has found out whether its player is among the sampled.</summary>
    long? eventInhibitMask;

    bool eventCpTutOnly;

    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    static bool ProfileValid =>
        ProfileManager.ValidInstance && ServerDataManager.ValidInstance && Profile.SafeToRequest();

    /// <summary>The machine's time until the first login has ended, the server's from then on.</summary>
    public DateTime GetServerTime()
    {
        useServerTime = useServerTime || ProfileValid;
        return useServerTime ? Profile.GetServerTime() : Clock.UtcNow;
    }

    public Steps PlayerProfileChanged_Async(ServerResponseDel del)
    {
        profileIdCurrent = "";
        if (ProfileValid)
        {
            profileIdCurrent = Profile.InviteID ?? "";
            UpdatePlayerId(profileIdCurrent);
            OnSessionStart(ampStart: true);
        }

        del(false);
        yield break;
    }

    public void PlayerProfileChanging()
    {
        if (profileIdCurrent.Length == 0)
            return;

        OnSessionEnd(ampEnd: true);
        profileIdCurrent = "";
        UpdatePlayerId("");
    }

    /// <summary>For the time in which a store covers the game: that pause is no end of the session.</summary>
    public void IgnoreSessionEnd(bool flag) => sessionEndIgnore = flag;

    /// <summary>A fight that stands still is part of its session, so nothing is recorded.</summary>
    public void PauseGame(bool pause)
    {
    }

    /// <summary>Nobody wants to hear of such an event, so its values need not be gathered.</summary>
    public bool SA_Skip(EventMask kind) =>
        !ProfileValid || ((eventInhibitMask ?? Tunables.EventInhibitMask) >> (int)kind & 1) != 0;

    protected override void OnStarted() => sessionStartTime = Clock.UtcNow;

    protected override void OnAppPause(bool paused)
    {
        if (sessionEndIgnore || sessionPaused)
            return;

        sessionPaused = sessionPauseSkipNextUpdate = true;
        OnSessionEnd(ampEnd: false);
    }

    protected override void OnStep()
    {
        ServiceSession.EndTime = GetServerTime();
        if (sessionPauseSkipNextUpdate)
        {
            sessionPauseSkipNextUpdate = false;
        }
        else if (sessionPaused)
        {
            sessionPaused = false;
            OnSessionStart(ampStart: false);
        }

        QORAnalyticsManager.UpdateAverageFPS();
    }

    /// <param name="ampStart">The outside service's session begins too.</param>
    void OnSessionStart(bool ampStart)
    {
        if (profileIdCurrent.Length == 0 || !ProfileValid || sessionStarted)
            return;

        try
        {
            sessionStarted = true;
            if (ampStart)
                LogSessionAccount();

            sessionStartTime = GetServerTime();
            var sampled = Profile.Random < Tunables.EventThrottle;
            eventInhibitMask = sampled ? ~Tunables.EventThrottleMask : Tunables.EventInhibitMask;
            eventCpTutOnly = Tunables.EventCpTutOnly;
            SendSessionStart();
            if (ampStart)
                AmpSessionStart();
        }
        catch (Exception e) // it asks the system about the machine, and no answer is worth a failed boot
        {
            Util.Log.Error($"PlayerStartsSession() : {e}");
        }
    }

    void OnSessionEnd(bool ampEnd)
    {
        if (profileIdCurrent.Length == 0 || !ProfileValid || !sessionStarted)
            return;

        sessionStarted = false;
        if (ampEnd)
            AmpSessionEnd();
    }
}
