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

    readonly Dictionary<string, object> dicMission = [];

    /// <summary>Nobody wants to hear of such an event, so its values need not be gathered.</summary>
    public bool SA_Skip(EventMask kind) =>
        ProfileManager.Instance.CurrentLogInStatus != ProfileManager.LogInStatus.Ended
        || (MetaConstsManager.MetaConsts.EventInhibitMask >> (int)kind & 1) != 0;

    public void ClearMissionValues() => dicMission.Clear();

    /// <summary>A collection becomes one text, with commas.</summary>
    public void SetMissionValue(string key, object value) =>
        dicMission[key] = value is System.Collections.ICollection items
            ? string.Join(',', items.Cast<object>().Select(item => item.ToString()).Where(text => text != ""))
            : value;

    /// <summary>The values as they go with a mission's start or end. They are forgotten then.</summary>
    public string GetMissionValues(EventMask kind)
    {
        // Later: the end of a mission adds the device's volume, and is remembered for the session's last event.
        var values = SA_Skip(kind) ? "" : Json.Write(dicMission);
        dicMission.Clear();
        return values;
    }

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
