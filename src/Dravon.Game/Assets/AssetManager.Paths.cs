/*
 * Works out where content lies, as file paths and as URLs. The paths start from one choice in
 * PackageBundlePathRoot: installed content sits in StreamingAssets under Files.Data, packaged
 * content in Files.Packaged. The URL and bundle file methods build on that choice, so a change
 * there moves them too. The platform folder depends on ContentPlatform, not on the machine that
 * runs the program.
 */
namespace Dravon;

public sealed partial class AssetManager
{
    public const string StandaloneOSXFolder = "OSX", StandaloneWindowsFolder = "Windows", IOSFolder = "ios";
    public const string AndroidFolder = "android", WP8Folder = "WP8", WSAFolder = "WSA";

    /// <summary>One build of the content serves every desktop, under the name that its patches have.</summary>
    public const RuntimePlatform ContentPlatform = RuntimePlatform.Android;

    const string PackageMark = "!/assets";

    /// <summary>
    /// The indexer throws for a platform without an entry, so the one named by ContentPlatform must
    /// stay in this table.
    /// </summary>
    static readonly Dictionary<RuntimePlatform, string> RuntimePlatformToAssetFolder = new()
    {
        [RuntimePlatform.OSXEditor] = StandaloneOSXFolder,
        [RuntimePlatform.OSXPlayer] = StandaloneOSXFolder,
        [RuntimePlatform.OSXDashboardPlayer] = StandaloneOSXFolder,
        [RuntimePlatform.WindowsEditor] = StandaloneWindowsFolder,
        [RuntimePlatform.WindowsPlayer] = StandaloneWindowsFolder,
        [RuntimePlatform.IPhonePlayer] = IOSFolder,
        [RuntimePlatform.Android] = AndroidFolder,
        [RuntimePlatform.WSAPlayer] = WSAFolder,
    };

    public static string DeviceDataFolder() => Files.Data;

    /// <summary>
    /// Unlike the other roots this ends in a slash, so a relative path can be appended directly.
    /// </summary>
    public static string ResolveDataPathRoot() => PackageBundlePathRoot(isRemote: true) + "/";

    /// <param name="isRemote">True for installed content, false for the application's own package.</param>
    public static string PackageBundlePathRoot(bool isRemote) =>
        isRemote ? Files.Data + "/StreamingAssets" : Files.Packaged;

    public static string PackageBundlePath(bool isRemote) => PackageBundlePathRoot(isRemote);

    public static string PackageBundleURLRoot(bool isRemote)
    {
        if (isRemote)
            return "file:///" + PackageBundlePathRoot(isRemote);

        Log.Info("[..PATH..] " + Files.Packaged);
        return "jar:file://" + Files.Packaged + PackageMark;
    }

    public static string PackageBundleURL(bool isRemote) => PackageBundleURLRoot(isRemote);

    /// <summary>
    /// Gives "android" on every machine, because the key is a constant.
    /// </summary>
    public static string PackagePlatformSuffix() => RuntimePlatformToAssetFolder[ContentPlatform];

    public static string ResolveContentPlatform() => PackagePlatformSuffix();

    /// <summary>What package descriptions call a platform.</summary>
    public static string RuntimePlatformToBuiltPlatform(RuntimePlatform platform) => platform switch
    {
        RuntimePlatform.OSXEditor or RuntimePlatform.OSXPlayer => "StandaloneOSX",
        RuntimePlatform.WindowsEditor or RuntimePlatform.WindowsPlayer => "StandaloneWindows",
        RuntimePlatform.IPhonePlayer => "iPhone",
        RuntimePlatform.Android => "Android",
        RuntimePlatform.WSAPlayer => "WSAPlayer",
        _ => "??????",
    };

    public static string FixPath(string path) => path.Replace('\\', '/');

    /// <summary>The application is one archive or folder with no further one inside it.</summary>
    public string GetArchivePath() => "";

    /// <summary>
    /// Adds no extension and cleans no slashes: true, "Assets" and "Common/CommonComponents" give
    /// Files.Data followed by "/StreamingAssets/Assets/Common/CommonComponents".
    /// </summary>
    internal static string BundleFilePath(bool deployed, string packageRoot, string bundlePath) =>
        $"{PackageBundlePathRoot(deployed)}/{packageRoot}/{bundlePath}";
}
