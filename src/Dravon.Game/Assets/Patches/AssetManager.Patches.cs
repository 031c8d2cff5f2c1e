namespace Dravon;

public sealed partial class AssetManager
{
    const float RetrySeconds = 5;

    public enum PatchApplyStatusCode
    {
        /// <summary>Only tells the progress.</summary>
        OK,
        Complete,
        VersionInfo,
        HeaderDownloaded,
        ErrorGeneric,
        ErrorNoDiscSpace,
    }

    /// <summary>
    /// Downloads and applies an update path, and tries again until it is done or the disk is full. Until then the
    /// installed content stays as it is. An empty new version means that there is no path: it completes at once.
    /// </summary>
    /// <param name="cdnChangeRetries">After so many failed attempts the next root is tried; 0 for never.</param>
    public Steps UpdatePatches_Async(
        IReadOnlyList<string> cdnRootURLs, string projectName, string platformName, string oldVersionID,
        string newVersionID, int cdnChangeRetries, Action<PatchApplyStatus> del)
    {
        InitPatchLog();
        if (newVersionID.Length == 0 || cdnRootURLs.Count == 0)
        {
            Report(newVersionID.Length == 0 ? PatchApplyStatusCode.Complete : PatchApplyStatusCode.ErrorGeneric);
            yield break;
        }

        var from = oldVersionID == ZeroVersion ? "" : oldVersionID;
        for (var failed = 0; ; failed++)
        {
            var root = cdnRootURLs[cdnChangeRetries < 1 ? 0 : failed / cdnChangeRetries % cdnRootURLs.Count];
            var work = new PatchWorkFolder(PatchedContentRoot(platformName), DeviceDataFolder() + "/PatchWork");
            var attempt = new PatchAttempt(this, work, root, failed, del);
            yield return Run(attempt.Run(projectName, platformName, from, newVersionID));

            if (attempt.Complete || attempt.DiscFull)
            {
                mountedBuilds = ""; // a repair brings the same build, but what is open are the files that it has replaced
                Report(attempt.Complete ? PatchApplyStatusCode.Complete : PatchApplyStatusCode.ErrorNoDiscSpace);
                yield break;
            }

            if (attempt.Failure != null)
                from = "";
            PatchLogError("[PATCH] Retry " + failed, logToAnalytics: true);
            del(new PatchApplyStatus { FailedAttempts = failed + 1 });
            yield return Wait.RealSeconds(RetrySeconds);
        }

        void Report(PatchApplyStatusCode code) =>
            del(new PatchApplyStatus { StatusCode = code, DownloadProgress = 1, ApplyProgress = 1 });
    }

    /// <summary>One report of a running patch.</summary>
    public sealed class PatchApplyStatus
    {
        public float DownloadProgress { get; init; }

        public float ApplyProgress { get; init; }

        public PatchApplyStatusCode StatusCode { get; init; }

        /// <summary>The patch waits at <c>HeaderDownloaded</c> until the receiver sets this.</summary>
        public bool ContinuePatch { get; set; }

        /// <summary>In bytes, with <c>HeaderDownloaded</c>.</summary>
        public int TotalDownloadSize { get; init; } = -1;

        /// <summary>With <c>VersionInfo</c>; empty for a full install.</summary>
        public string OldVersion { get; init; } = "";

        public string NewVersion { get; init; } = "";

        /// <summary>Above 0 the player should be told that the download is being tried again.</summary>
        public int FailedAttempts { get; init; }
    }
}
