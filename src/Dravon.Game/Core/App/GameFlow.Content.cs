using ContentUpdateResult = Dravon.AssetManager.ContentUpdateResult;
using PatchApplyStatusCode = Dravon.AssetManager.PatchApplyStatusCode;

namespace Dravon;

public static partial class GameFlow
{
    const int PatchUnknown = -1, NoPatchDue = 0, PatchDue = 1;
    const float BytesInMegabyte = 1024 * 1024;

    /// <summary>The share of a patch's progress that is its download. Applying it is the rest.</summary>
    const float DownloadShare = 0.75f;

    /// <summary>The installed content is read through while the player is logged in.</summary>
    static Task<bool> contentIsSound = Task.FromResult(true);

    /// <summary>This start has installed some.</summary>
    static bool contentIsNew;

    static AssetManager Assets => AssetManager.Instance;

    /// <returns>1 if a patch is due, 0 if none is, -1 while the tunables cannot tell yet.</returns>
    public static int ValidPatchUpdatePath(string appID)
    {
        if (!MetaConstsManager.Loaded)
            return PatchUnknown;

        return DebugGlobal.Instance.PatchContent && FindDuePatch(appID) != null ? PatchDue : NoPatchDue;
    }

    public static string ResolvePatchFilterVersion() => AssetManager.PatchDataVersion.Version;

    /// <summary>Brings the installed content to the server's version, repairs it, and makes its assets known.</summary>
    /// <remarks>After a failure it never ends: its dialog can only quit.</remarks>
    public static Steps UpdatePatches(string appID, string[] assetFallbacks)
    {
        var platform = AssetManager.ResolveContentPlatform();
        for (var repaired = false; ; repaired = true)
        {
            yield return Wait.For(contentIsSound);
            if (FindDuePatch(appID) is var (oldVersion, newVersion))
            {
                yield return Wait.For(ApplyPatch(platform, oldVersion, newVersion));
                contentIsSound = Task.FromResult(true); // or it would not have been installed
            }

            var result = ContentUpdateResult.None;
            yield return StartRoutine(
                Assets.UpdatePatchContent([ContentPackage.BaseID], platform, latest => result = latest));
            if (Succeeded(result) && contentIsSound.Result)
                break;

            // The flag has everything installed anew: now if the server has it, or else at the next start.
            Assets.WritePatchFlagFile(AssetManager.ZeroVersion, "");
            if (repaired || FindDuePatch(appID) == null)
                yield return QuitAfter("GenericError");

            ShowPatchDialog("Damaged", "", () => { });
            yield return Wait.While(() => Window.Asking);
            Splash.SetValidContentUpdate(true);
        }

        Assets.RegisterAssetFallbacks(assetFallbacks);
    }

    /// <summary>Takes the content that came with the application.</summary>
    public static Steps UpdateContent(string[] assetFallbacks)
    {
        if (Assets.UseAssetBundles)
            yield return Wait.For(Install(done => Assets.UpdateContent([$"{ContentPackage.BaseID}|"], [], "", done)));
        Assets.RegisterAssetFallbacks(assetFallbacks);
    }

    /// <returns>Whether so many bytes may be fetched without asking the player.</returns>
    public static bool CarrierDataSizeCheck(int totalSize, int maxSize) =>
        totalSize < maxSize || !Machine.IsOnMobileData;

    /// <summary>
    /// For each step. Installed files can be deleted or damaged while the game runs; its screens would stay empty.
    /// </summary>
    public static void RepairLostContent()
    {
        if (!Packaged.InstalledIsDamaged || Window.Asking || GameFlowController.ForceRestart
            || !(MenuController.MenuRunning || LevelController.LevelRunning))
            return;

        Assets.WritePatchFlagFile(AssetManager.ZeroVersion, ""); // the boot installs everything anew
        ShowPatchDialog("Damaged", "", ServerErrorHandler.ForceRestart);
    }

    static Steps BringContentUpToDate()
    {
        var patchContent = DebugGlobal.Instance.PatchContent;
        StartStageTimer(patchContent ? "UpdatePatches" : "UpdateContent");
        contentIsNew = false;

        // During the login of a restart, the tunables were still those of the boot before.
        var appID = QORAnalyticsManager.BundleVersion;
        Splash.SetValidContentUpdate(ValidPatchUpdatePath(appID) == PatchDue);
        return patchContent ? UpdatePatches(appID, GetRawAssetFallbacks()) : UpdateContent(GetRawAssetFallbacks());
    }

    static Task<bool> VerifyContent()
    {
        var root = AssetManager.PatchedContentRoot(AssetManager.ResolveContentPlatform());
        return Task.Run(() =>
        {
            try
            {
                if (Directory.Exists(root))
                    AssetManager.VerifyPackages(root);
                return true;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Error(e.Message);
                return false;
            }
        });
    }

    static (string Old, string New)? FindDuePatch(string appID)
    {
        var versionMap = Assets.ResolvePatchVersionMap(appID.Replace(".", ""), Tunables.AppIDPatchVersionMap);
        var installed = Assets.ReadPatchDataVersion(AssetManager.ResolveContentPlatform());

        // After an interrupted patch the installed files are nobody's version.
        var interrupted = Assets.CheckPatchFlagFile();
        var (oldVersion, newVersion) =
            Assets.ResolvePatchUpdatePath(installed, ResolvePatchFilterVersion(), versionMap);
        if (newVersion.Length == 0 || (newVersion == installed && !interrupted))
            return null;

        return (interrupted ? AssetManager.ZeroVersion : oldVersion, newVersion);
    }

    static Steps ApplyPatch(string platform, string oldVersion, string newVersion)
    {
        var startTime = Clock.UtcNow;
        AnalyticsDataManager.Instance.PatchInfo("begin", "");
        Splash.SetProgressBarStage(SplashScreen.ProgressStage.PatchUpdate);
        yield return Core.WaitForEndOfFrames(2);

        Assets.WritePatchFlagFile(oldVersion, newVersion);
        var cdnRootURLs = Array.ConvertAll(Tunables.CdnRootURLArray, root => root.Replace("@", ""));
        var watch = new PatchWatch();
        yield return StartRoutine(Assets.UpdatePatches_Async(
            cdnRootURLs, AssetManager.ProjectName, platform, oldVersion, newVersion,
            Tunables.CdnSwitchRetryCount, watch.Report));
        yield return Core.WaitForEndOfFrames(30);

        if (watch.Outcome != PatchApplyStatusCode.Complete)
        {
            ReportPatch("error", [watch.Outcome.ToString(), .. Assets.GetPatchLog()]);
            var diskIsFull = watch.Outcome == PatchApplyStatusCode.ErrorNoDiscSpace;
            yield return QuitAfter(diskIsFull ? "NoDiscSpace" : "GenericError");
        }

        ReportPatch("end", [(Clock.UtcNow - startTime).ToString(), .. Assets.GetPatchLog()]);
        ReportPatch("version", [.. Assets.GetPatchVersionLog()]);
        Assets.DeletePatchFlagFile();
        contentIsNew = true;
        Splash.SetPatchProgress(DownloadShare, 1 - DownloadShare);
    }

    /// <summary>Without the packages' manifest every asset would be missing, so a failure stops the boot.</summary>
    static Steps Install(Func<Action<ContentUpdateResult>, Steps> installer)
    {
        var result = ContentUpdateResult.None;
        yield return StartRoutine(installer(latest => result = latest));
        if (Succeeded(result))
            yield break;

        // The flag makes the next start install everything anew.
        Assets.WritePatchFlagFile(AssetManager.ZeroVersion, "");
        yield return QuitAfter("GenericError");
    }

    static bool Succeeded(ContentUpdateResult result) =>
        result is ContentUpdateResult.SuccessComplete or ContentUpdateResult.SuccessNothingToDo;

    static void ReportPatch(string id, List<string> lines) =>
        AnalyticsDataManager.Instance.PatchInfo(id, QORJson.ToJson(lines, QORJson.JsonLib.MapperJson));

    static Wait QuitAfter(string problem)
    {
        ShowPatchDialog(problem, "", Window.Quit);
        return ForEver();
    }

    static void ShowPatchDialog(string problem, string dataSize, Action pressed) => NativeDialog.MessageBox1(
        "patcherr",
        TextManager.Msg($"PATCHERR_TITLE_{problem}"),
        TextManager.Msg($"PATCHERR_BODY_{problem}", ("<DATASIZE>", dataSize)),
        NativeDialog.IconType.Alert,
        TextManager.Msg($"PATCHERR_BTN_{problem}"),
        _ => pressed());

    /// <summary>Hears the patcher's reports, and passes them on to the player.</summary>
    sealed class PatchWatch
    {
        bool carrierCheck, retrying;

        /// <summary>A patcher that ends without a last word has failed.</summary>
        public PatchApplyStatusCode Outcome { get; private set; } = PatchApplyStatusCode.ErrorGeneric;

        public void Report(AssetManager.PatchApplyStatus status)
        {
            switch (status.StatusCode)
            {
                case PatchApplyStatusCode.VersionInfo:
                    Assets.PatchLogVersion($"{status.OldVersion}:{status.NewVersion}");
                    Splash.SetPatchVersions(status.OldVersion, status.NewVersion);
                    break;
                case PatchApplyStatusCode.HeaderDownloaded:
                    AskBeforeLargeDownload(status);
                    break;
                case PatchApplyStatusCode.Complete or PatchApplyStatusCode.ErrorGeneric
                    or PatchApplyStatusCode.ErrorNoDiscSpace:
                    Outcome = status.StatusCode;
                    break;
            }

            if (status.FailedAttempts > 0 != retrying)
            {
                retrying = !retrying;
                Splash.ShowStageText(retrying ? "SPLASH_Retrying" : "SPLASH_PatchUpdate");
            }

            Splash.SetPatchProgress(
                status.DownloadProgress * DownloadShare, status.ApplyProgress * (1 - DownloadShare));
        }

        void AskBeforeLargeDownload(AssetManager.PatchApplyStatus status)
        {
            var limit = (int)(Tunables.CarrierDataCheckLimitMb * BytesInMegabyte);
            status.ContinuePatch = carrierCheck || CarrierDataSizeCheck(status.TotalDownloadSize, limit);
            carrierCheck = true;
            if (status.ContinuePatch)
                return;

            var size = LanguageManager.FormatFPNumber1DPForGameCulture(status.TotalDownloadSize / BytesInMegabyte);
            ShowPatchDialog("SizeCheck", size, () => status.ContinuePatch = true);
        }
    }
}
