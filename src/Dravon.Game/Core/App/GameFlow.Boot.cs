using LogInStatus = Dravon.ProfileManager.LogInStatus;

namespace Dravon;

public static partial class GameFlow
{
    /// <summary>The splash bar's share for each of the seven tasks that follow the content.</summary>
    const float ExtraRequestStep = 1f / 7;

    static ProfileManager Profile => ProfileManager.Instance;

    static SplashScreen Splash => SplashScreen.Instance;

    /// <summary>
    /// Takes the game from nothing, or from a restart, to a logged-in player with all content at hand.
    /// </summary>
    public static Steps Boot(int bootCount, bool wasForceRestart)
    {
        GameLoop.Hurried = true; // until the first level stands
        GameFlowController.ShowDefaultCamera(false);
        if (bootCount > 0)
        {
            StartStageTimer("BootUnload");
            yield return StartRoutine(MenuController.UnloadScenes(destroy: true));
        }

        Profile.SetBootFileGroups(["Boot1", "Boot2"]);
        Log.Info($"******** Enter Boot() - bootCount:{bootCount}");
        for (var bootLoop = 0; ; bootLoop++)
        {
            var pass = new BootPass(bootCount, bootLoop, wasForceRestart);
            Log.Info($"******** Boot Loop : bootCount : {bootCount} bootLoop : {bootLoop}");
            yield return StartRoutine(RunBootPass(pass));

            // Only a fault in one of its steps ends a pass without a word. An open question is answered first.
            while (!pass.Complete && !GameFlowController.ForceRestart)
            {
                ReportLoadFailure();
                yield return Wait.Frame;
            }

            yield return Core.WaitForEndOfFrames(2);
            if (!GameFlowController.ForceRestart)
            {
                Log.Info($"******** Boot Loop Complete : bootCount : {bootCount} bootLoop : {bootLoop}");
                break;
            }

            // Every pass begins with a splash screen of its own. The new session knows nothing of a mission that the
            // old one did not end: whoever still waits to report its end must find it gone.
            MissionManager.Instance.PreBoot();
            yield return StartRoutine(UnloadSplashScreen());
        }

        Log.Info($"******** Exit Boot() - bootCount:{bootCount}");
    }

    /// <summary>Shows the current server error, and ends when its dialog has asked for a restart.</summary>
    public static Steps ShowBootError()
    {
        GameFlowController.ForceRestart = false;
        return AwaitRestartAfterError();
    }

    /// <summary>Warns of a planned downtime, and ends when the player has read it.</summary>
    public static Steps ServerMaintainanceCheck()
    {
        if (Profile.ServerConnectData is not { ScheduleDown: true, DownDateTime: { } down, UpDateTime: { } up })
            yield break;

        var minutesLeft = Math.Max(0, (int)(down.Time - Profile.GetServerTime()).TotalMinutes);
        var body = TextManager.Msg(
            "SRVERR_BODY_PendingMaintainance", ("<TimeTillDown>", minutesLeft),
            ("<UpTime>", up.LocalTime.ToString("g", LanguageManager.GameCulture)));

        NativeDialog.MessageBox1(
            "serverError", TextManager.Msg("SRVERR_TITLE_PendingMaintainance"), body, NativeDialog.IconType.Alert,
            TextManager.Msg("SRVERR_BTN_PendingMaintainance"), null);
        yield return Wait.While(() => Window.Asking);
    }

    public static void RemapABTestMsgKeys()
    {
        if (Tunables.AbMsgKeys.Length > 0)
            TextManager.SetMsgKeyRemaps(Array.ConvertAll(Tunables.AbMsgKeys, key => key.Value));
    }

    public static void InitAdvertising() =>
        QORAdManager.Instance.Initialize(QORAdNetworks.VessaAds, Profile.InviteID ?? "");

    public static void PostIapInit() => QORNotificationManager.Instance.Alive?.RegisterPushNotifications();

    public static string[] GetRawAssetFallbacks() => Tunables.AssetFallbacks;

    static Steps RunBootPass(BootPass pass)
    {
        yield return Wait.For(ShowLogo());
        yield return Wait.For(LogIn(pass));
        if (pass.Failed)
            yield break;

        var remoteLog = QORRemoteLog.Instance;
        yield return StartRoutine(remoteLog.InitStatic(QORRemoteLog.RlogStaticParams.From(Tunables)));
        yield return StartRoutine(remoteLog.InitDynamic(new(Profile.InviteID ?? "", Profile.Random)));
        ApplyTunables();

        StartStageTimer("SplashWait");
        yield return StartRoutine(ServerMaintainanceCheck());
        yield return Wait.For(BringContentUpToDate());
        while (!GlobalSceneData.GlobalScenesReady)
            yield return Wait.EndOfFrame;

        yield return Wait.For(RunBootTasks(pass));
        if (pass.Failed)
            yield break;

        // The bar takes a moment to fill up. Whoever had nothing to install will see the island next.
        if (!contentIsNew)
            yield return Wait.For(IslandManager.LoadHomeAssets());
        yield return Wait.While(Splash.ProgressBarBusy);
        yield return Flow.StartFlowStage(PlayTutorial(), "PlayTutorial");
        pass.Complete = true;
    }

    static Steps ShowLogo()
    {
        StartStageTimer("PreSplash");
        SetGamePoint(AnalyticsDataManager.GamePoints_Boot);
        EventManager.BroadcastEvent("OnBeginBootFlow");
        MenuController.OnBeginBootFlow();
        Flow.OnGameShellRestart();
        GameFlowController.InitInactivityTimeOut();
        TransitionManager.ForceStopTransition();

        yield return StartRoutine(SceneHelper.LoadSceneAdditive(SplashScreen.SceneName));
        yield return Wait.While(() => !Splash.LogoAnimComplete());
    }

    static Steps LogIn(BootPass pass)
    {
        StartStageTimer("LoadGlobalScenes");
        Splash.SetProgressBarStage(SplashScreen.ProgressStage.ServerData);
        Flow.BootCamera.Alive?.Host.Active = false;
        StartRoutine(GlobalSceneData.LoadGlobalScenes(Flow.GlobalScenesPrefab));
        contentIsSound = VerifyContent();

        // The game's own server starts beside it. The splash screen goes on moving until that listens.
        yield return Wait.While(ServerDataManager.ServerIsStarting);
        if (!pass.IsFirst)
            SafeKeeping.Revive();

        Log.Info($"[SDATA] - Begin server login {pass}");
        GameFlowController.OnBeginLoadServerData();
        Profile.ForceRestart();
        Profile.ResetBootFileGroups();
        ServerDataManager.Instance.ClearFileCounters();
        ServerErrorHandler.RegisterServerRetryHandler();
        yield return Wait.For(SafeKeeping.SecureIdentity());
        if (SafeKeeping.Trouble != null)
        {
            pass.Failed = true;
            yield return Wait.For(ShowBootError());
            yield break;
        }

        StartRoutine(Profile.WaitForInit());

        // While the server answers, there is time for what the island's first picture would wait for.
        if (pass.IsFirst && Packaged.Load<ShaderList>("shaders/IslandShaders") is var shaders && shaders != null)
            StartRoutine(Shader.WarmSlowly(shaders));

        StartStageTimer("WaitForProfile");
        var patchUpdateValidity = PatchUnknown;
        while (Profile.CurrentLogInStatus is LogInStatus.Stopped or LogInStatus.InProgress or LogInStatus.Complete)
        {
            GameFlowController.UpdateServerBootTime();
            if (patchUpdateValidity == PatchUnknown)
                patchUpdateValidity = ValidPatchUpdatePath(QORAnalyticsManager.BundleVersion);
            if (patchUpdateValidity == NoPatchDue)
                Splash.SetValidContentUpdate(false);
            yield return Wait.EndOfFrame;
        }

        if (Profile.CurrentLogInStatus == LogInStatus.Ended)
            yield break;

        if (Profile.CurrentLogInStatus == LogInStatus.UserCancel)
        {
            Log.Info($"[SDATA] - LOGIN : User Cancel?!? {pass}");
            Window.Quit();
            yield return ForEver();
        }

        pass.Failed = true;
        yield return Wait.EndOfFrame;
        Log.Info("[SDATA] - LOGIN : Error - waiting for retry");
        yield return Wait.For(ShowBootError());
    }

    static void ApplyTunables()
    {
        StartStageTimer("PostBootAwake");
        DeviceSettings.ApplyTweakSheetProperties();
        if (!Tunables.FabricLogs)
            Log.Line -= GameFlowController.OnHandleLogCallback;
        AssetManager.Instance.SetLoadPolicy(Tunables.LoadPolicy);
        MenuController.SpinnerVisDelay = Tunables.UiSpinnerVisDelay;
        RemapABTestMsgKeys();
    }

    /// <summary>The seven tasks that fill the rest of the splash bar.</summary>
    static Steps RunBootTasks(BootPass pass)
    {
        StartStageTimer("LoadCommonComponents");
        yield return Wait.For(Flow.LoadCommonComponents());
        Splash.StepServerExtraProgress(ExtraRequestStep);

        Action<ServerResponseDel>[] requests =
        [
            done => MissionManager.Instance.OnBoot_Async(done),
            done => IslandManager.Instance.ValidateIslandCards(pass.WasForceRestart, pass.BootCount, done),
            done => SquadManager.Instance.ValidateBarracksCards(done),
            done =>
            {
                InitAdvertisingAndOffers();
                StartStageTimer("GlobalPostAndSync");
                Profile.RequestGlobalPost(done);
            },
        ];
        foreach (var request in requests)
        {
            var answer = Ask(request);
            yield return answer;
            if (answer.Failed)
            {
                pass.Failed = true;
                yield return Wait.For(AwaitRestartAfterError());
                yield break;
            }

            Splash.StepServerExtraProgress(ExtraRequestStep);
        }

        StartStageTimer("MopNProp");
        QORVessaSocialHelper.Instance.Alive?.SetLeaderboardRemaps(Tunables.SocialLeaderboards);
        QORVessaSocialHelper.Instance.Alive?.SetAchievementRemaps(Tunables.SocialAchievements);
        yield return Ask(done => StartRoutine(AnalyticsDataManager.Instance.PlayerProfileChanged_Async(done)));
        Splash.StepServerExtraProgress(ExtraRequestStep);

        InitPurchases();
        Splash.StepServerExtraProgress(ExtraRequestStep);
        DebugGlobal.PropDebugTweaks();
    }

    static void InitAdvertisingAndOffers()
    {
        StartStageTimer("InitAdvertisingAndOffers");
        EventManager.BroadcastEvent("OnBootResourcesLoaded");
        Log.Note("player", Profile.InviteID ?? "");
        Log.Info($"SystemInfo.deviceModel: {Machine.Model}");
        if (!Tunables.EnableSdkAds)
            return;

        if (Machine.Model.Contains("Amazon"))
            Log.Info("Amazon device detected, skipping advertising init...");
        else
            InitAdvertising();
    }

    static void InitPurchases()
    {
        // A report that the last boot did not get through is made again.
        if (IAPManager.Instance.InitialProductAddCompleted)
        {
            IAPManager.Instance.StartRestoreApple(null);
            return;
        }

        IAPManager.Instance.Init(
            PurchaseManager.Instance.PurchaseEventHandler, OfferManager.Instance.GetIAPIDs(), null, null,
            PostIapInit, null, PostIapInit, null);
    }

    static Steps AwaitRestartAfterError()
    {
        // Some errors have no dialog, and so no button that would ask for the restart.
        if (!ServerErrorHandler.ProcessServerError() && !ServerErrorHandler.DialogOpen)
            ServerErrorHandler.ForceRestart();
        while (!GameFlowController.ForceRestart)
            yield return Wait.EndOfFrame;
    }

    static ServerWait Ask(Action<ServerResponseDel> request)
    {
        var answer = new ServerWait();
        request(answer.Done);
        return answer;
    }

    /// <summary>For a boot that must not go on while the program ends.</summary>
    static Wait ForEver() => Wait.While(() => true);

    /// <summary>
    /// One attempt to boot. One that fails, or during which a restart is forced, is followed by the next.
    /// </summary>
    sealed class BootPass(int bootCount, int bootLoop, bool wasForceRestart)
    {
        public int BootCount => bootCount;

        public bool IsFirst => bootCount == 0 && bootLoop == 0;

        public bool WasForceRestart => wasForceRestart;

        public bool Failed { get; set; }

        public bool Complete { get; set; }

        public override string ToString() => $"(bootCount : {bootCount} bootLoop : {bootLoop})";
    }
}
