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

    public const string GamePoints_Boot = "Boot", GamePoints_LoadingUI = "LoadingUI";
    public const string GamePoints_LoadingGame = "LoadingGame", GamePoints_PlayGame = "PlayGame";

    /// <summary>Records where in the game the player is.</summary>
    public void SetGamePoint(
        string gpName, string buildingType, int buildingLevel, int attackPathIndex, string missionId) =>
        Log.Note("gamePoint", gpName);

    public void PatchInfo(string id, string dat) => Log.Info($"[ANALYTICS] PatchInfo {id} {dat}");

    public void PlayerProfileChanging() => Log.Info("[ANALYTICS] profile changing");

    public Steps PlayerProfileChanged_Async(ServerResponseDel del)
    {
        del(false);
        yield break;
    }

    public void LogFirstLaunch() => Log.Info("[ANALYTICS] first_launch");

    public void SetUIGamePoint(MenuModes mode) => SetGamePoint($"uiMode_{mode.ContentName}", "", 0, 0, "");

    public void Generic(string name, string data) => Log.Info($"[ANALYTICS] {name} {data}");
}
