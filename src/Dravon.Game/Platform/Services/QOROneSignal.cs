namespace Dravon;

/// <summary>Starts the push client once, and keeps every call from it while push is switched off.</summary>
public sealed class QOROneSignal : MonoSingletonAuto<QOROneSignal>
{
    bool initialised;
    bool isEnabled;

    /// <summary>Push is on and its client was started.</summary>
    public static bool IsEnabled => Instance.isEnabled && Client.Started;

    public static string AppID { get => Instance.appID; set => Instance.appID = value; }

    public static PushClient Client => Instance.Host.GetOrAdd<PushClient>();

    string appID = "";

    /// <summary>Only the first call can start the client; later ones only switch it on or off.</summary>
    public static void Init(bool autoRegister, bool enabled, Action<PushClient.OpenedResult>? handler)
    {
        var first = !Instance.initialised;
        (Instance.initialised, Instance.isEnabled) = (true, enabled);
        if (!first || !enabled)
            return;

        AppID = Prefer(QORPluginSettings.OneSignalAppIDRetail, QORPluginSettings.OneSignalAppID);
        var project = Prefer(
            QORPluginSettings.OneSignalGoogleProjectNumberRetail, QORPluginSettings.OneSignalGoogleProjectNumber);
        Dictionary<string, bool> settings =
            new() { ["kOSSettingsAutoPrompt"] = autoRegister, ["kOSSettingsInAppLaunchURL"] = true };
        Client.Start(AppID, project, settings, handler);

        static string Prefer(string retail, string plain) => retail.Length > 0 ? retail : plain;
    }

    public static void SendTags(IReadOnlyDictionary<string, string> tags)
    {
        if (!MayCall(nameof(SendTags)))
            return;

        foreach (var (name, value) in tags)
            Client.SendTag(name, value);
    }

    public static void SendTag(string name, string value)
    {
        if (MayCall(nameof(SendTag)))
            Client.SendTag(name, value);
    }

    /// <param name="callback">Gets the player's id and the push token; at once and empty while push is off.</param>
    public static void IdsAvailable(Action<string, string> callback)
    {
        if (MayCall(nameof(IdsAvailable)))
            Client.IdsAvailable(callback);
        else
            callback("", "");
    }

    public static void RegisterForPushNotifications()
    {
        if (IsEnabled)
            Client.Register();
    }

    /// <summary>A handler for <see cref="Init"/> that only logs.</summary>
    public static void HandleNotificationOpened(PushClient.OpenedResult result)
    {
        Log.Info("[QOROneSignal] HandleNotificationOpened CALLED");
        if (result.Payload == null)
            return;

        var type = result.Payload.AdditionalData?.GetValueOrDefault("TYPE") ?? "remote";
        var context = result.Payload.AdditionalData?.GetValueOrDefault("CO") ?? "MISC";
        Log.Info($"[QOROneSignal] NotificationOpened RESULT (Type={type}, Context={context}");
    }

    static bool MayCall(string operation)
    {
        if (!IsEnabled)
            Log.Warn($"QOROneSignal : {operation} called before Init");
        return IsEnabled;
    }
}
