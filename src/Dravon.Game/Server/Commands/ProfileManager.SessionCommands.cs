/*
 * Opens the session with the server and handles the profile, its transfer and the analytics log.
 * Logging in or creating a profile yields the session id and the starting nonce, which later
 * commands depend on, because each body is stamped with the session when it is made. Handlers
 * passed to Send copy the answers into shared properties such as ServerConnectData, ProfilePeek
 * and TransferCode, where a newer answer replaces the older one. The small members at the end
 * supply the device data and the handlers that several commands share.
 */
using System.Text.Json;

namespace Dravon;

public sealed partial class ProfileManager
{
    public void RequestServerStatus(ServerResponseDel? del = null) =>
        Send(
            "Connect",
            new CardMessageMulti([ClientVersion, DeviceModel, Country]),
            del,
            line => ServerConnectData = line.Record<MetaConnectData>());

    /// <summary>The profile is named by the stamp of the body, so its id must have been loaded.</summary>
    public void RequestLogIn2(string gameCentreID, string provider, ServerResponseDel? del = null)
    {
        // The secret that proves the identity travels in the id list, next to the tweak version in
        // the numbers.
        var body = new CardMessageMulti(LoginTexts(gameCentreID, provider), [TweakVersion], [profileSecret]);
        Send("LogIn", body, del, line =>
        {
            // The answer holds two texts and a number by position: the session, the analytics id
            // and the nonce.
            var (strs, ints) = line.Lists();
            sessionID = strs[0];
            analID = strs[1];
            // Sets the message nonce to the one the server gave for this session.
            Transport.SetMsgNonce(ints[0]);
        });
    }

    /// <summary>The answer replaces the identity of this device.</summary>
    public void RequestCreateProfile2(string gameCentreID, string provider, ServerResponseDel? del = null)
    {
        // No secret is sent, since the answer is what brings one. The beta flag follows the tweak
        // version.
        var body = new CardMessageMulti(LoginTexts(gameCentreID, provider), [TweakVersion, DeviceSettings.BetaBuild]);
        Send("CreateProfile", body, del, line =>
        {
            // Four texts come back in the order profile, session, secret, analytics id; the
            // numbers are the nonce and the first launch mark.
            var (strs, ints) = line.Lists();
            (profileID, sessionID, profileSecret, analID) = (strs[0], strs[1], strs[2], strs[3]);
            Transport.SetMsgNonce(ints[0]);
            // Must come after the assignment above, because it stores the new id and secret from
            // those fields for later logins.
            Transport.SaveUID(profileID, profileSecret);
            // Only the value 1 logs a first launch.
            if (ints[1] == 1)
                AnalyticsDataManager.Instance.LogFirstLaunch();
        });
    }

    /// <summary>
    /// The first number of the answer becomes ProfilePermutation, which DebugRequestResetGameCentre
    /// sets back to Unknown.
    /// </summary>
    public void RequestQueryGameCentre2(string gameCentreID, string provider, ServerResponseDel? del = null) =>
        Send(
            "QueryGameCentre",
            new CardMessageMulti([gameCentreID, provider]),
            del,
            line => ProfilePermutation = line.Lists().Ints[0]);

    public void RequestServerTime(ServerResponseDel? del = null) => Send("Time", del);

    /// <summary>Fetches the profile record with all cards, troops, battle log and mission records.</summary>
    public void RequestProfile(ServerResponseDel? del = null) =>
        Send("Profile", OnSuccess(MetaConstsManager.ConcreteABTests, del));

    /// <summary>
    /// The name is encoded before it is sent, so a caller must pass it plain; an encoded one would
    /// be encoded twice.
    /// </summary>
    public void RequestProfileRename(string name, ServerResponseDel? del = null) =>
        Send("ProfileRename", new CardMessageMulti(MetaUTF8String.Encode(name)), del);

    public void RequestProfileRegisterFB(string fbID, ServerResponseDel? del = null) =>
        Send("RegisterFB", new CardMessageMulti(fbID), del);

    public void RequestGetCards(ServerResponseDel? del = null) => Send("GetCards", del);

    /// <summary>
    /// The parameter hides the field of the same name: this is the profile to look at, not the
    /// player's own.
    /// </summary>
    public void RequestPeekProfile(MetaID profileID, ServerResponseDel? del = null) =>
        Send("ProfilePeek", new CardMessageMulti(profileID), del, TakePeek);

    /// <summary>
    /// Reads the whole answer as a generic response and keeps only its texts, replacing the earlier
    /// ClientData.
    /// </summary>
    public void RequestGetClientData(ServerResponseDel? del = null) =>
        Send("GetClientData2Q", del, line => ClientData = WireJson.Read<CardMessageResponseGeneric>(line).Strs);

    /// <summary>Replaces the whole list.</summary>
    public void RequestSetClientData(string[] data, ServerResponseDel? del = null) =>
        Send("SetClientData2Q", new CardMessageMulti(data), del);

    public void RequestRedeemInvite(string inviteCode, ServerResponseDel? del = null) =>
        Send("RedeemInvite", new CardMessageMulti(inviteCode), del);

    public void RequestGenerateCode(ServerResponseDel? del = null) => Send("GenerateCode", del, TakeTransferCode);

    /// <summary>Leaves the cards of the peek packed.</summary>
    public void RequestVerifyCode(string code, string gameCentreID, string provider, ServerResponseDel? del = null) =>
        Send(
            "VerifyCode",
            new CardMessageMulti([code, gameCentreID, provider]),
            del,
            line => ProfilePeek = line.Record<MetaProfilePeek>());

    /// <summary>
    /// Sends the same three texts as RequestVerifyCode, but the answer is a transfer code and lands
    /// in TransferCode.
    /// </summary>
    public void RequestTransferProfile(
        string code, string gameCentreID, string provider, ServerResponseDel? del = null) =>
        Send("TransferProfile", new CardMessageMulti([code, gameCentreID, provider]), del, TakeTransferCode);

    public void RequestRegisterNotifications(int notifFlags, ServerResponseDel? del = null) =>
        Send("RegisterNotifications", new CardMessageMulti(notifFlags), del);

    /// <summary>
    /// The type of the ban comes before its duration, and the empty text list only selects the
    /// overload.
    /// </summary>
    public void RequestBanProfile(MetaID uid, int banType, int duration, ServerResponseDel? del = null) =>
        Send("BanProfile2", new CardMessageMulti([], [banType, duration], [uid]), del);

    /// <summary>
    /// The start of a session goes out under its own command name, and every other event under the
    /// second one. The body is the same: the event as a number and its JSON.
    /// </summary>
    public void RequestLogGeneric(
        AnalyticsDataManager.EventMask eventID, string jsonData, ServerResponseDel? del = null) =>
        Send(
            eventID == AnalyticsDataManager.EventMask.PlayerStartSession ? "Log" : "LogQ",
            new CardMessageMulti((int)eventID, jsonData),
            del);

    /// <summary>
    /// Sends the number of the event alone, without JSON.
    /// </summary>
    public void RequestLogValue(AnalyticsDataManager.EventMask eventID, ServerResponseDel? del = null) =>
        Send("LogValue", new CardMessageMulti((int)eventID), del);

    static string DeviceModel => QORAnalyticsManager.GetDeviceModel;

    static string Country => QORAnalyticsManager.GetCountry;

    static int TweakVersion => MetaConstsManager.MetaConsts.TweakVersion;

    /// <summary>The second is the name of a new player, which is given later.</summary>
    static string[] LoginTexts(string account, string provider) =>
        [ClientVersion, "", DeviceModel, Country, account, provider];

    /// <summary>
    /// Shared by the commands that show another player's island.
    /// </summary>
    void TakePeek(JsonElement line)
    {
        var peek = line.Record<MetaProfilePeek>();
        // Unpacked before the property is set, so that a reader does not meet a peek with packed
        // cards from here. If reading or unpacking throws, the previous peek stays.
        peek.UnpackCards();
        ProfilePeek = peek;
    }

    /// <summary>
    /// Shared by generating a code and transferring a profile, so the later answer wins.
    /// </summary>
    void TakeTransferCode(JsonElement line) => TransferCode = line.Record<MetaTransferCode>();
}
