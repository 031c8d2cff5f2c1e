namespace Dravon;

/// <summary>What analytics reports of the device and the frame rate.</summary>
public sealed class AnalyticsDataManager : MonoSingletonAuto<AnalyticsDataManager>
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

    public void LogFirstLaunch() => Log.Info("[ANALYTICS] first_launch");
}
