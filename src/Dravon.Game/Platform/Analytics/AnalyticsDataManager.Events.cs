/*
 * Builds the events for the server's log and sends them through the profile's request methods.
 * SA_SendGeneric, SA_SendArray and SA_SignalGeneric do the sending; each asks SA_Skip first and
 * leaves failures to OnLogged. Mission values go another way: SetMissionValue gathers them, and
 * GetMissionValues returns them as JSON for its caller to pass on. SetGamePoint keeps the last two
 * checkpoints, which the purchase events use.
 */
namespace Dravon;

// The events that go to the server's log.
public sealed partial class AnalyticsDataManager
{
    public const string GamePoints_Boot = "Boot", GamePoints_LoadingUI = "LoadingUI";
    public const string GamePoints_LoadingGame = "LoadingGame", GamePoints_PlayGame = "PlayGame";
    public const string GamePoints_InGame_CoverPoint = "InGame_Point", GamePoints_uiDialog_Shop = "uiDialog_Shop";

    readonly Dictionary<string, object> dicMission = [];
    /// <summary>
    /// Made at the first session start and reused, so the facts of the machine are gathered once.
    /// </summary>
    Dictionary<string, object>? sessionStartDic;
    string lastMissionEnd = "", lastGamePoint = "";

    /// <summary>The checkpoint before the current one: where a purchase came from.</summary>
    string lastGamePoint2 = "";

    /// <summary>What is known of the machine and the installation.</summary>
    public static Dictionary<string, object> GetCommonPayload() => new()
    {
        ["venID"] = Lower(Utils.DeviceUniqueIdentifier()),
        ["ostp"] = Lower(QORAnalyticsManager.GetOsType),
        ["osver"] = Lower(Machine.System),
        ["dvc"] = Lower(QORAnalyticsManager.DeviceType),
        ["swver"] = Lower(QORAnalyticsManager.BundleVersion),
        ["swbun"] = Lower(QORAnalyticsManager.BundleIdentifier),
        ["bldnum"] = Lower($"{GlobalVersion.Version}"),
        ["cntco"] = Lower(QORAnalyticsManager.GetCountry),
        ["insta"] =
            QORAnalyticsManager.ToISO8601(QORAnalyticsManager.FromEpochTime(QORAnalyticsManager.FirstInstallTime)),
        ["syslan"] = Lower(QORAnalyticsManager.GetSysLanguage),
        ["pflvl"] = DeviceSettings.DeviceCapsPerfLevel,
        ["memlvl"] = DeviceSettings.DeviceCapsMemLevel,
        ["swmem"] = Machine.MemoryMb,
    };

    /// <param name="bscst">The hit points of all the player's buildings.</param>
    public static void GetBaseVals(out float bscst, out float msc) => (bscst, msc) =
        (Profile.BuildingCards.Sum(card => BuildingCardDefinition.Definition(card)?.HitPoints ?? 0), 0);

    /// <summary>Records where in the game the player is.</summary>
    public void SetGamePoint(
        string gpName, string? buildingType, int buildingLevel, int attackPathIndex, string? missionId)
    {
        // A repeated checkpoint is dropped before it enters the history: "Boot", "PlayGame",
        // "PlayGame" leaves "Boot" as the one before. InGame_Point is exempt, since its building
        // and path may differ each time.
        if (gpName == lastGamePoint && gpName != GamePoints_InGame_CoverPoint)
            return;

        (lastGamePoint2, lastGamePoint) = (lastGamePoint, gpName);
        // Loaded is tested first, so that Tunables is read only when the constants are there.
        if (MetaConstsManager.Loaded && Tunables.FabricKeys)
            Util.Log.Note("gpName", gpName);

        // The history above is kept even if the event is not sent, so a purchase can still name
        // its checkpoint. With eventCpTutOnly set, only names that contain "tutorial" go out.
        if (SA_Skip(EventMask.PlayerReachesCheckpoint)
            || (eventCpTutOnly && !gpName.Contains("tutorial", StringComparison.OrdinalIgnoreCase)))
            return;

        SA_SendGeneric(EventMask.PlayerReachesCheckpoint, new()
        {
            ["gmpt"] = gpName,
            ["bldtyp"] = buildingType ?? "",
            ["bldlvl"] = buildingLevel,
            ["attkidx"] = attackPathIndex,
            ["fps"] = QORAnalyticsManager.AverageFPS,
        });
    }

    public void SetUIGamePoint(MenuModes mode) => SetGamePoint($"uiMode_{mode.ContentName}", "", 0, 0, "");

    public void ClearMissionValues() => dicMission.Clear();

    /// <summary>A collection becomes one text, with commas.</summary>
    public void SetMissionValue(string key, object value) =>
        dicMission[key] = value is System.Collections.ICollection items
            ? string.Join(',', items.Cast<object>().Select(item => $"{item}").Where(text => text.Length > 0))
            : value;

    /// <summary>The values as they go with a mission's start or end. They are forgotten then.</summary>
    public string GetMissionValues(EventMask kind)
    {
        // Stays empty if the kind is skipped.
        var values = "";
        if (!SA_Skip(kind))
        {
            if (kind == EventMask.PlayerCompletesMission)
                dicMission["sysVol"] = DeviceSettings.AudioVolume();
            // Kept for MarmiteTest, which sends it as "lmsind" after the mission's values are
            // gone. A mission without "msnend" leaves the former reason in place.
            if (dicMission.TryGetValue("msnend", out var reason))
                lastMissionEnd = $"{reason}";
            values = Json.Write(dicMission);
        }

        // Also done for a skipped kind, or one mission's values would turn up in the next.
        dicMission.Clear();
        return values;
    }

    public void SA_Iap(Dictionary<string, object> payload) => SA_SendGeneric(EventMask.IapAction, payload);

    /// <summary>The player's answer to "Do you like the game?".</summary>
    public void MarmiteTest(bool lovedIt, string? feedbackText)
    {
        var text = feedbackText ?? "";
        // The feedback is cut to FeedbackLen characters. The clamp keeps the range within the
        // text, which would otherwise throw: a limit of 100 on 20 characters takes all 20, a
        // negative one takes none.
        SA_SendGeneric(EventMask.MarmiteTest, new()
        {
            ["loviind"] = lovedIt,
            ["lmsind"] = lastMissionEnd,
            ["fb"] = text[..Math.Clamp(Tunables.FeedbackLen, 0, text.Length)],
        });
    }

    public void PatchInfo(string id, string data) =>
        SA_SendGeneric(EventMask.PatchInfo, new() { ["id"] = id, ["dat"] = data });

    public void Generic(params string?[]? texts)
    {
        // The pattern turns away both null and an empty array; a null among the texts is sent as
        // the empty text.
        if (texts is [_, ..])
            SA_SendArray(EventMask.Generic, Array.ConvertAll(texts, text => text ?? ""));
    }

    public void SA_VisitShop() => SA_SignalGeneric(EventMask.PlayerVisitsStore);

    static string Lower(string text) => text.ToLowerInvariant();

    static void OnLogged(bool error)
    {
        if (error)
            ServerErrorHandler.ProcessServerError();
    }

    void SendSessionStart()
    {
        // SA_SendGeneric would ask this again, but asking here saves adding up the hit points of
        // all buildings for nothing.
        if (SA_Skip(EventMask.PlayerStartSession))
            return;

        GetBaseVals(out var bscst, out var msc);
        // These entries are overwritten at each start, because language, buildings and volume can
        // change between sessions. Sharing the dictionary does no harm to an earlier event, whose
        // text was written when it was sent.
        var payload = sessionStartDic ??= GetCommonPayload();
        payload["gmlg"] = LanguageManager.GameLanguage;
        payload["bscst"] = bscst;
        payload["msc"] = msc;
        payload["sysVol"] = DeviceSettings.AudioVolume();
        SA_SendGeneric(EventMask.PlayerStartSession, payload);
    }

    /// <summary>
    /// The payload becomes text during this call, so the caller may change the dictionary
    /// afterwards.
    /// </summary>
    void SA_SendGeneric(EventMask kind, Dictionary<string, object> payload)
    {
        if (!SA_Skip(kind))
            Profile.RequestLogGeneric(kind, Json.Write(payload), OnLogged);
    }

    void SA_SendArray(EventMask kind, string[] texts)
    {
        if (!SA_Skip(kind))
            Profile.RequestLogGeneric(kind, Json.Write(texts), OnLogged);
    }

    /// <summary>
    /// For events whose kind says everything; no payload goes along.
    /// </summary>
    void SA_SignalGeneric(EventMask kind)
    {
        if (!SA_Skip(kind))
            Profile.RequestLogValue(kind, OnLogged);
    }
}
