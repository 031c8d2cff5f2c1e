namespace Dravon;

/// <summary>The shell of the game: it boots, then goes from the front end to a mission and back for ever.</summary>
/// <remarks>
/// A forced restart ends the running stage, and the shell boots again with the services it has. The boot and its
/// stages are in Boot, Content and Tutorial; how a level comes and goes is in Levels.
/// </remarks>
public static partial class GameFlow
{
    static Utils.DebugTimeSpan? stageTimer, firstBootToUITimer;
    static int gameCycleCount, shellCycleCount;

    static GameFlow() => GameLoop.OnReset(() =>
    {
        stageTimer = firstBootToUITimer = null;
        gameCycleCount = shellCycleCount = 0;
    });

    static GameFlowController Flow => GameFlowController.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>The missions that have ended without a restart, those of the first play apart.</summary>
    public static int GameCycleCount() => gameCycleCount;

    /// <summary>The restarts so far.</summary>
    public static int ShellCycleCount() => shellCycleCount;

    /// <summary>Runs it on the flow controller, which outlives every level.</summary>
    public static Routine StartRoutine(Steps routine) => Flow.Run(routine);

    public static Steps GameShell()
    {
        Log.Info($"appId:{QORAnalyticsManager.BundleVersion}");
        yield return StartRoutine(DownloadObb.DownloadObb_Async());
        if (DeviceSettings.PerfIsLessThan(Hardware.iDevice.iPad3))
            GlobalStringCache.Enable();

        for (var bootCount = 0; ; bootCount++)
        {
            shellCycleCount = bootCount;
            var wasForceRestart = GameFlowController.ForceRestart;
            StartStageTimer("PreBoot");
            StartFirstBootToUITimer(bootCount);
            UIMaterialManager.ReleaseAllMaterials();
            Flow.OnGameShellRestart();
            MissionManager.Instance.PreBoot();
            RBaseManager.Instance.OnAppBoot();
            PVPManager.Instance.OnAppBoot();

            yield return Flow.StartFlowStage(Boot(bootCount, wasForceRestart), "Boot");
            MissionManager.Instance.OnBoot();
            yield return Wait.For(PlayUntilRestart());
            AnalyticsDataManager.Instance.PlayerProfileChanging();
        }
    }

    public static Steps RunFrontend()
    {
        IslandPhysicsManager.Instance.DisablePhysics();
        SetGamePoint(AnalyticsDataManager.GamePoints_LoadingUI);
        yield return StartRoutine(LoadLevel(LevelData.FrontEnd));

        if (GameFlowController.ForceRestart)
        {
            // The restart may have come before there was a menu to hear of it.
            MenuController.PanicExit();
        }
        else if (MenuController.ValidInstance())
        {
            MenuController.Activate(true);
            if (MenuController.GetMode() == MenuController.MenuModes.NoMode)
                yield return StartRoutine(MenuController.SetFrontendInitialMode());

            LogFirstBootToUITimer();
            while (MenuController.MenuRunning)
                yield return Wait.EndOfFrame;
        }

        while (MenuIsBusy())
            yield return Wait.EndOfFrame;

        IslandPhysicsManager.Instance.EnablePhysics();
        yield return StartRoutine(UnloadLevel(LevelData.FrontEnd));
    }

    /// <summary>Plays the level that the flow controller names.</summary>
    public static Steps RunLevel(bool canShowAds)
    {
        Prefs.Save();
        var (zone, adAvailable) = (Tunables.FuseZone_exitLevel, false);
        if (canShowAds && Tunables.EnableInterstitialSpotExitLevel
            && OfferManager.Instance.CanShowInterstitials(Tunables.InterstitialProxyAd_ExitLevel))
        {
            QORAdManager.OnInterstitialAvailable = available => adAvailable = available;
            QORAdManager.Instance.IsInterstitialAvailable(zone);
        }

        var levelName = GameFlowController.LevelToLoad;
        SetGamePoint(AnalyticsDataManager.GamePoints_LoadingGame);
        yield return StartRoutine(LoadLevel(levelName));

        QORAdManager.OnInterstitialAvailable = null;
        SetGamePoint(AnalyticsDataManager.GamePoints_PlayGame);
        while (LevelController.LevelRunning)
            yield return Wait.Frame;

        if (adAvailable)
            QORAdManager.Instance.CacheInterstitialAd(zone);
        yield return StartRoutine(UnloadLevel(levelName));
        if (adAvailable)
            yield return Wait.For(QORAdManager.Instance.ShowInterstitialAndWait(zone));
    }

    /// <summary>A new phase of the boot begins. A crash report names the last one.</summary>
    public static void StartStageTimer(string stageName)
    {
        if (stageTimer != null && Machine.Developer)
            Log.Info($"{stageTimer.Info}{stageTimer.Elapsed.TotalMilliseconds:0} ms");
        stageTimer = new($"[SDATA] {stageName} ");
        Log.Note("phase", stageName);
    }

    public static void StartFirstBootToUITimer(int bootCount) =>
        firstBootToUITimer = bootCount == 0 ? new("[SDATA] First boot to UI") : null;

    public static void LogFirstBootToUITimer()
    {
        if (firstBootToUITimer != null)
            Log.Info($"{firstBootToUITimer.Info} {firstBootToUITimer.Elapsed.TotalMilliseconds:0} ms");
        stageTimer = firstBootToUITimer = null;
    }

    static Steps PlayUntilRestart()
    {
        while (true)
        {
            yield return Flow.StartFlowStage(RunFrontend(), "FrontEnd");
            if (GameFlowController.ForceRestart)
                yield break;

            yield return Flow.StartFlowStage(RunLevel(canShowAds: true), "MainGame");
            if (GameFlowController.ForceRestart)
                yield break;

            gameCycleCount++;
        }
    }

    static bool MenuIsBusy() => MenuController.CachedInstance.Alive?.ResourceBusy() == true;

    static void SetGamePoint(string point) => AnalyticsDataManager.Instance.SetGamePoint(point, "", 0, 0, "");
}
