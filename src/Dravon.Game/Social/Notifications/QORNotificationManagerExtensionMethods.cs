/*
 * Decides when this player may be reminded at all and carries that decision to the server, the
 * push service and analytics. RegisterPushNotifications picks up consent given earlier;
 * ShowAskPermissionNativeDialog asks for it and, on a yes, runs RegisterNotificationFlow_Async;
 * SyncNotificationSettings later compares the stored flags with what the device allows. New flags
 * go out through RegisterServerNotificationFlags, which reports them to analytics once the server
 * has taken them. Two static fields, cleared when the game resets, keep the listener and the
 * language from being registered twice.
 */
using System.Text;

namespace Dravon;

/// <summary>Keeps the player's consent, the server's flags, local scheduling and the push service in line.</summary>
public static class QORNotificationManagerExtensionMethods
{
    /// <summary>The buttons of the dialog that asks for permission.</summary>
    public const int Declined = 1, Accepted = 2;

    /// <summary>
    /// How long RegisterOneSignalLanguage_Async waits for a user ID, measured on the unscaled
    /// clock.
    /// </summary>
    const float UserIDTimeoutSeconds = 30;

    /// <summary>
    /// The game language, not its code, that was last passed on. TryResyncOneSignalLanguage does
    /// nothing while it equals the current one.
    /// </summary>
    static string lastKnownOneSignalLanguage = "";
    /// <summary>
    /// Both RegisterPushNotifications and RegisterNotificationFlow_Async may run in one session, so
    /// ListenOnce needs this to subscribe a single time.
    /// </summary>
    static bool addedQORNotificationListener;

    /// <summary>
    /// Static fields outlive a reset of the game. Clearing them lets the next start add its
    /// listener and send its language again.
    /// </summary>
    static QORNotificationManagerExtensionMethods() =>
        GameLoop.OnReset(() => (lastKnownOneSignalLanguage, addedQORNotificationListener) = ("", false));

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>
    /// Each question has its own key, such as "AskedNotifDialog-3", so an answer to one leaves the
    /// others open.
    /// </summary>
    public static string GetNativeDialogAskIDKey(int dialogAskID) => $"AskedNotifDialog-{dialogAskID}";

    /// <summary>
    /// Looks at the player's consent within the game alone. What the device allows is a separate
    /// matter, asked through HasUserPermission.
    /// </summary>
    public static bool HasGameGivenNotificationPermission(this QORNotificationManager manager) =>
        PushNotifType.OfPlayer.HasFlag(PushNotifType.GamePermission);

    /// <summary>The player has neither agreed nor answered that question.</summary>
    public static bool CanShowAskPermissionNativeDialog(this QORNotificationManager manager, int dialogAskID) =>
        !manager.HasGameGivenNotificationPermission()
        && !PlayerPrefsHelper.ReadBool(GetNativeDialogAskIDKey(dialogAskID));

    /// <param name="done">
    /// Hears of an error, and of the button: <see cref="Declined"/> or <see cref="Accepted"/>.
    /// </param>
    public static void ShowAskPermissionNativeDialog(
        this QORNotificationManager manager, int dialogAskID, Action<bool, int>? done = null)
    {
        // The neutral answer is the back key's, which is no consent.
        var (no, yes) = (TextManager.Msg("NOTIFDIALOG_AskPerm_Btn1"), TextManager.Msg("NOTIFDIALOG_AskPerm_Btn2"));
        NativeDialog.MessageBox3(
            "AskNotifPerm", TextManager.Msg("NOTIFDIALOG_AskPerm_Title"), TextManager.Msg("NOTIFDIALOG_AskPerm_Body"),
            NativeDialog.IconType.Alert, no, no, yes, _ => Decline(), _ => Decline(), _ => Accept());

        // A refusal sends nothing to the server; it is only remembered, so that this question is
        // not put again.
        void Decline()
        {
            Log.Info("[QORNotificationManager] Permission Dialog : Btn1 : No, Thanks");
            Finish(error: false, Declined);
        }

        // Finish must wait for the outcome of the registration, because only a success may be
        // stored as an answer.
        void Accept()
        {
            Log.Info("[QORNotificationManager] Permission Dialog : Btn2 : Yes, Please");
            MenuMode_Helpers.SendBehindWait(
                error => Finish(error, Accepted),
                reply => MenuController.Instance.StartCoroutine(manager.RegisterNotificationFlow_Async(reply)));
        }

        void Finish(bool error, int button)
        {
            // After an error the key stays unwritten, so CanShowAskPermissionNativeDialog can let
            // the same question be asked again. A refusal comes with error false and is therefore
            // stored at once.
            if (error)
                ServerErrorHandler.ProcessServerError();
            else
                PlayerPrefsHelper.WriteBool(GetNativeDialogAskIDKey(dialogAskID), true);
            done?.Invoke(error, button);
        }
    }

    /// <summary>At the start of the game.</summary>
    public static void RegisterPushNotifications(this QORNotificationManager manager)
    {
        // With nothing on offer, neither the push service nor the listener is started.
        if (PushNotifType.Offered == PushNotifType.None)
        {
            manager.EnableScheduling(false);
            return;
        }

        // Without consent the push service is not initialised here; that is left to
        // RegisterNotificationFlow_Async once the player agrees.
        if (manager.HasGameGivenNotificationPermission())
        {
            StartPushService();
            IntroducePlayer(manager);
            // These flags are the player's stored ones, so analytics is told directly and the
            // server is not asked.
            OnNotificationFlagsChanged(PushNotifType.OfPlayer);
        }

        ListenOnce(manager);
    }

    /// <summary>For a player who has just agreed.</summary>
    public static Steps RegisterNotificationFlow_Async(this QORNotificationManager manager, ServerResponseDel? done)
    {
        // Nothing to register counts as success: done hears false, meaning no error, and the
        // dialog's Finish then stores the question as answered.
        if (PushNotifType.Offered == PushNotifType.None)
        {
            manager.EnableScheduling(false);
            done?.Invoke(false);
            yield break;
        }

        // Comes before IntroducePlayer, which asks QOROneSignal.IsEnabled before it sends tags.
        StartPushService();
        var (flags, deviceAllows) = (PushNotifType.Defaults, manager.HasUserPermission());
        // The defaults are registered even if the device refuses. The server then gets them
        // without DevicePermission, scheduling is switched off, and neither tags nor language are
        // sent.
        if (deviceAllows)
        {
            flags |= PushNotifType.DevicePermission;
            IntroducePlayer(manager);
        }

        ListenOnce(manager);
        manager.EnableScheduling(deviceAllows);
        // The coroutine rests until the server's answer reaches reply.Done; Failed then holds the
        // error that is passed on.
        var reply = new ServerWait();
        manager.RegisterServerNotificationFlags(flags, reply.Done);
        yield return reply;
        done?.Invoke(reply.Failed);
    }

    /// <summary>
    /// Analytics hears of the flags only if the server took them, and before done is called, so the
    /// caller's follow-up comes last.
    /// </summary>
    public static void RegisterServerNotificationFlags(
        this QORNotificationManager manager, PushNotifType serverNotifFlags, ServerResponseDel? done) =>
        ProfileManager.Instance.RequestRegisterNotifications((int)serverNotifFlags, error =>
        {
            if (!error)
                OnNotificationFlagsChanged(serverNotifFlags);
            done?.Invoke(error);
        });

    /// <summary>Switches scheduling, and tells the server if what the device allows has changed.</summary>
    public static void SyncNotificationSettings(this QORNotificationManager manager, ServerResponseDel done)
    {
        // Both must agree: consent in the game is worth nothing if the device blocks
        // notifications, and the reverse.
        var allowed = manager.HasGameGivenNotificationPermission() && manager.HasUserPermission();
        // Only the DevicePermission bit is set or cleared; the player's other choices pass through
        // unchanged.
        var flags = allowed
            ? PushNotifType.OfPlayer | PushNotifType.DevicePermission
            : PushNotifType.OfPlayer & ~PushNotifType.DevicePermission;
        // Takes effect at once, whether or not the server can be reached afterwards.
        manager.EnableScheduling(allowed);
        // If that bit already had the right value there is nothing to tell, and done is called
        // before this method returns. If the player has switched notifications off on the device,
        // the flags differ and a request goes out.
        if (flags == PushNotifType.OfPlayer)
            done(false);
        else
            manager.RegisterServerNotificationFlags(flags, done);
    }

    /// <summary>
    /// Needs a living MenuController to run the coroutine; without one the call does nothing.
    /// </summary>
    public static void TrySyncNotificationSettings(this QORNotificationManager manager) =>
        MenuController.Instance.Alive?.StartCoroutine(manager.TrySyncNotificationSettings_Async());

    static Steps TrySyncNotificationSettings_Async(this QORNotificationManager manager)
    {
        // SyncNotificationSettings may call reply.Done before the yield is reached, so the wait
        // has to exist first and accept an early answer.
        var reply = new ServerWait();
        manager.SyncNotificationSettings(reply.Done);
        yield return reply;
        // The language is also checked when no flags had to be sent, since that case reports no
        // failure.
        if (reply.Failed)
            ServerErrorHandler.ProcessServerError();
        else
            manager.TryResyncOneSignalLanguage();
    }

    static void StartPushService() =>
        QOROneSignal.Init(autoRegister: true, Tunables.EnableOneSignal, OnOneSignalNotificationOpened);

    /// <summary>
    /// Tags depend on the push service being enabled, while the language step makes its own checks
    /// and may be called regardless.
    /// </summary>
    static void IntroducePlayer(QORNotificationManager manager)
    {
        if (QOROneSignal.IsEnabled)
            QOROneSignal.SendTags(GenerateGameThriveTags());
        manager.TryResyncOneSignalLanguage();
    }

    static Dictionary<string, string> GenerateGameThriveTags()
    {
        Dictionary<string, string> tags = [];
        // A player without an invite ID gets no such tag, rather than an empty one.
        if (ProfileManager.Instance.InviteID is { Length: > 0 } inviteID)
            tags["InviteID"] = inviteID;
        tags["VIPMember"] = "1";
        return tags;
    }

    static void ListenOnce(QORNotificationManager manager)
    {
        if (!addedQORNotificationListener)
            manager.AddNotificationListener(OnQORNotificationOpened);
        addedQORNotificationListener = true;
    }

    static void TryResyncOneSignalLanguage(this QORNotificationManager manager)
    {
        // Loaded is tested first because the two switches after it are read from the loaded
        // constants.
        if (!MetaConstsManager.Loaded || !Tunables.SyncOneSignalLang || !Tunables.EnableOneSignal
            || QOROneSignal.AppID.Length == 0 || LanguageManager.GameLanguage == lastKnownOneSignalLanguage)
            return;

        Log.Info("[QORNotificationManager] About to resync OneSignal language code.");
        // Noted before the coroutine starts, so a second call during the wait for the user ID does
        // not start another for the same language.
        lastKnownOneSignalLanguage = LanguageManager.GameLanguage;
        manager.Run(RegisterOneSignalLanguage_Async(LanguageManager.GetLanguageCode(lastKnownOneSignalLanguage)));
    }

    static Steps RegisterOneSignalLanguage_Async(string langCode)
    {
        // Translates the game's codes into those sent to the push service: "zh-TW" becomes
        // "zh-Hant", while a code that is not listed, such as "de", goes out as it is.
        var language = langCode switch { "zh-TW" => "zh-Hant", "zh-CN" => "zh-Hans", "pt-br" => "pt", _ => langCode };
        string? userID = null;
        // The callback may answer later. Null means no answer yet, and an empty ID is an answer
        // too, which ends the wait early; the two are told apart in the log.
        QOROneSignal.IdsAvailable((id, _) => userID = id);
        var deadline = Clock.UnscaledNow + UserIDTimeoutSeconds;
        yield return Wait.While(() => userID == null && Clock.UnscaledNow <= deadline);
        if (string.IsNullOrEmpty(userID))
        {
            Log.Info(userID == null
                ? "[QORNotificationManager] Timed out getting OneSignal UserID"
                : "[QORNotificationManager] No OneSignal UserID available.");
            yield break;
        }

        // Without a configured address the language is not sent.
        if (QORPluginSettings.Instance.PushServiceUrl is not { Length: > 0 } service)
            yield break;

        // With two dollar signs only double braces insert a value, so the single ones stay part of
        // the JSON.
        var body = $$"""{"app_id":"{{QOROneSignal.AppID}}", "language":"{{language}}"}""";
        // The ID becomes one segment of the path and is escaped for it. The call is disposed when
        // the coroutine ends, so it must be yielded here and not handed out.
        using var call = WebCall.Send(
            HttpMethod.Put, $"{service}/api/v1/players/{Uri.EscapeDataString(userID)}", Encoding.UTF8.GetBytes(body),
            "application/json");
        yield return call;
    }

    static void OnNotificationFlagsChanged(PushNotifType notifFlags) =>
        AnalyticsDataManager.Instance.UpdateNotifyFlags((int)notifFlags);

    // A notification only brings the player back: whatever it told of is there to be seen.
    static void OnOneSignalNotificationOpened(PushClient.OpenedResult result)
    {
    }

    static void OnQORNotificationOpened(QORNotification notification)
    {
    }
}
