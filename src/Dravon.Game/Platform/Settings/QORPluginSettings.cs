namespace QOR;

/// <summary>This release's ids at the services around the game. A service whose id is empty stays off.</summary>
public sealed class QORPluginSettings : DataAsset
{
    /// <summary>Where the push service hears of the player's language, without a slash at the end.</summary>
    public string PushServiceUrl = "";

    [Authored]
    string vessaAdsAndroidGameID = "";

    [Authored]
    string oneSignalAppID = "";

    [Authored]
    string oneSignalGoogleProjectNumber = "";

    [Authored]
    string oneSignalAppIDRetail = "";

    [Authored]
    string oneSignalGoogleProjectNumberRetail = "";

    static QORPluginSettings() => GameLoop.OnReset(() => Instance = null!);

    public static QORPluginSettings Instance
    {
        get => field = field.Alive
            ?? Packaged.Find<QORPluginSettings>(nameof(QORPluginSettings)).Alive
            ?? new QORPluginSettings();
        private set;
    }

    public static string VessaAdsAndroidGameID => Instance.vessaAdsAndroidGameID;

    public static string OneSignalAppID => Instance.oneSignalAppID;

    public static string OneSignalGoogleProjectNumber => Instance.oneSignalGoogleProjectNumber;

    public static string OneSignalAppIDRetail => Instance.oneSignalAppIDRetail;

    public static string OneSignalGoogleProjectNumberRetail => Instance.oneSignalGoogleProjectNumberRetail;
}
