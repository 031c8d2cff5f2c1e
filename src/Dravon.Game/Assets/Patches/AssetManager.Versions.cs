using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Dravon;

public sealed partial class AssetManager
{
    public const string ProjectName = "Tolvek", PatchVersionFile = "PatchVersion.txt";

    /// <summary>The version of no content at all.</summary>
    public const string ZeroVersion = "0";

    const int DeleteAttempts = 50, DeleteSleepMs = 50;

    readonly List<string> patchLog = [];
    readonly List<string> patchVersionLog = [];

    /// <summary>Deletes all installed content.</summary>
    public static void CleanDataFolder() => DeleteDirectory(PackageBundlePathRoot(isRemote: true));

    /// <summary>Waits for files that another program still holds. What stays for all that is only logged.</summary>
    public static void DeleteDirectory(string path)
    {
        if (!Directory.Exists(path))
            return;

        foreach (var file in Directory.GetFiles(path, "*", SearchOption.AllDirectories))
            Insist("file", file, File.Delete);
        Insist("directory", path, folder => Directory.Delete(folder, recursive: true));

        static void Insist(string kind, string what, Action<string> delete)
        {
            for (var attempt = 0; attempt < DeleteAttempts; attempt++)
            {
                try
                {
                    if (Path.Exists(what))
                        delete(what);
                    return;
                }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException)
                {
                    Log.Error($"Delete {kind} exception : {e.Message}");
                    DeleteSleep();
                }
            }

            Log.Error($"Delete {kind} failed {what}");
        }
    }

#pragma warning disable RS0030 // patches delete on another thread, so the game goes on
    public static void DeleteSleep() => Thread.Sleep(DeleteSleepMs);
#pragma warning restore RS0030

    /// <returns>"0" if nothing is installed, or its version cannot be read.</returns>
    public string ReadPatchDataVersion(string platform)
    {
        try
        {
            var text = File.ReadAllText($"{PatchedContentRoot(platform)}/{PatchVersionFile}");
            var stored = QORJson.ToObject<PatchDataVersion>(text, QORJson.JsonLib.VessaJson)?.InstalledVersion;
            return string.IsNullOrEmpty(stored) ? ZeroVersion : stored;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            return ZeroVersion;
        }
    }

    /// <param name="appIDVersionMaps">Entries such as "1234|58000:58981"; "*" serves all ids without their own.</param>
    /// <returns>The parts behind the bar.</returns>
    public string[] ResolvePatchVersionMap(string appId, IEnumerable<string?>? appIDVersionMaps)
    {
        var byApp = (appIDVersionMaps ?? []).Select(entry => entry?.Split('|') ?? [])
            .Where(parts => parts.Length > 1)
            .ToLookup(parts => parts[0], parts => parts[1]);
        return [.. byApp[byApp.Contains(appId) ? appId : "*"]];
    }

    /// <returns>The delta from the installed version, or else the full install, or else two empty texts.</returns>
    public (string Old, string New) ResolvePatchUpdatePath(
        string installedVersion, string? filterVersion, IEnumerable<string> versionMap)
    {
        var paths = versionMap.Select(entry => entry.Split(':'))
            .Where(path => path.Length > 1 && (string.IsNullOrEmpty(filterVersion) || path[1] == filterVersion))
            .ToList();
        var found = paths.Find(path => path[0] == installedVersion) ?? paths.Find(path => path[0] == ZeroVersion);
        return found == null ? ("", "") : (found[0], found[1]);
    }

    /// <summary>While this file exists, a patch has begun and is not known to have ended.</summary>
    public string PatchFlagFilePath() => DeviceDataFolder() + "/PatchStatus.txt";

    public bool CheckPatchFlagFile() => File.Exists(PatchFlagFilePath());

    /// <summary>A disk that refuses is only logged: the patch will meet it too, and tell the player.</summary>
    public void WritePatchFlagFile(string oldVersionID, string newVersionID) =>
        RemoteFile.TryWrite(PatchFlagFilePath(), Encoding.UTF8.GetBytes($"{oldVersionID}:{newVersionID}"));

    public void DeletePatchFlagFile() => SafeFile.Insist(() => File.Delete(PatchFlagFilePath()));

    public void InitPatchLog()
    {
        patchLog.Clear();
        patchVersionLog.Clear();
    }

    public List<string> GetPatchLog() => patchLog;

    public List<string> GetPatchVersionLog() => patchVersionLog;

    public void PatchLogError(string err, bool logToAnalytics)
    {
        Log.Error(err);
        if (logToAnalytics)
            patchLog.Add(err);
    }

    public void PatchLogVersion(string ver) => patchVersionLog.Add(ver);

    /// <summary>Builds the manifest from the packages that patches have installed. It takes one step.</summary>
    /// <param name="del">Hears <c>ErrorFile</c> if none of them is there.</param>
    public Steps UpdatePatchContent(
        IReadOnlyList<string> localContent, string platform, Action<ContentUpdateResult> del)
    {
        if (!UseAssetBundles)
        {
            del(ContentUpdateResult.SuccessNothingToDo);
            yield break;
        }

        var packages = EnumerateDeployedContentPackages(localContent, PatchedContentRoot(platform));
        BuildManifest(packages);
        var missing = packages.Count == 0 && localContent.Count > 0;
        if (missing)
            Log.Error($"No content is installed in {PatchedContentRoot(platform)}.");
        del(missing ? ContentUpdateResult.ErrorFile : ContentUpdateResult.SuccessComplete);
    }

    internal static string PatchedContentRoot(string platform) => ResolveDataPathRoot() + platform;

    /// <summary>The file that names the installed version. It arrives as a patch's last file.</summary>
    public sealed class PatchDataVersion
    {
        /// <summary>A release that accepts only one version of the content names it here.</summary>
        public const string Version = "";

        [JsonPropertyName("version")]
        public string? InstalledVersion { get; set; }
    }
}
