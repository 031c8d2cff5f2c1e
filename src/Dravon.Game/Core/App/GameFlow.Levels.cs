namespace Dravon;

public static partial class GameFlow
{
    const int FrontEndShaderDetail = 1000, MissionShaderDetail = 300;

    /// <summary>Milliseconds of a step that may go to loading while the loading screen hides it.</summary>
    const float HiddenLoadBudget = 40;

    /// <summary>A level that is neither ready nor at work for so long has lost its set-up to a fault.</summary>
    const float LongestIdleness = 0.5f;

    /// <summary>Brings the level in behind the loading screen, and ends when it has said "OnSceneReady".</summary>
    public static Steps LoadLevel(string levelName)
    {
        var group = LevelData.Instance.GetSceneGroup(levelName);
        if (group == null)
        {
            Log.Error($"There is no level \"{levelName}\".");
            yield break;
        }

        if (!group.Loaded)
            yield return StartRoutine(LoadBehindLoadingScreen(levelName, group));
        GameLoop.Hurried = false;
        EventManager.BroadcastEvent("OnLevelLoadFinalised", LevelController.CachedInstance);
    }

    public static Steps UnloadLevel(string levelName)
    {
        LevelData.Instance.GetSceneGroup(levelName).Alive?.Unload(destroy: true);
        yield return Wait.EndOfFrame;
        yield return StartRoutine(Core.UnloadUnusedAssets());
    }

    public static void HideSplashScreen() => SplashScreen.CachedInstance.Alive?.Host.Active = false;

    public static Steps UnloadSplashScreen()
    {
        if (!Scene.IsLoaded(SplashScreen.SceneName))
            yield break;

        yield return Core.WaitForEndOfFrames(4);
        SceneHelper.UnloadScene(SplashScreen.SceneName);
    }

    /// <summary>
    /// A level's set-up has ended half-way. The player is told, and the dialog's button restarts the game.
    /// </summary>
    public static void ReportLoadFailure()
    {
        if (GameFlowController.ForceRestart || Window.Asking)
            return;

        Log.Error("The level could not be loaded.");
        ServerErrorHandler.ShowCustomPrompt("LOADERR_TITLE", "LOADERR_BODY", "LOADERR_BTN");
    }

    static Steps LoadBehindLoadingScreen(string levelName, SceneGroup group)
    {
        // It may come before the group knows that it is loaded.
        var sceneReady = false;
        void OnSceneReady(Component? source, EventArgs? args) => sceneReady = true;

        GameLoop.Hurried = true;
        var usualBudget = Packaged.LoadBudget;
        Packaged.LoadBudget = HiddenLoadBudget;
        EventManager.AddListener("OnSceneReady", OnSceneReady);
        try
        {
            yield return StartRoutine(ShowLoadingScreen(levelName));
            group.LoadAsync();
            while (!group.Loaded)
                yield return Wait.EndOfFrame;

            // A level that is left while it loads never becomes ready.
            for (var idleness = 0f; !sceneReady && !LevelController.LevelExiting;)
            {
                // However slow a step was, it counts as one.
                idleness = LevelIsBusy() ? 0 : idleness + MathF.Min(Clock.UnscaledDelta, 1f / Clock.Rate);
                if (idleness >= LongestIdleness && GameFlowController.ForceRestart)
                    break;
                if (idleness >= LongestIdleness)
                    ReportLoadFailure();
                yield return Wait.EndOfFrame;
            }

            // Its last picture stays until the level has something to show.
            yield return StartRoutine(LoadingScreen.Rest());
            TransitionManager.HoldPicture();
            PrepareRendering(levelName);
            LoadingScreen.Unload();
            yield return StartRoutine(Core.UnloadUnusedAssets());
        }
        finally
        {
            EventManager.RemoveListener("OnSceneReady", OnSceneReady);
            Packaged.LoadBudget = usualBudget;
        }
    }

    static Steps ShowLoadingScreen(string levelName)
    {
        yield return StartRoutine(LoadingScreen.Load(levelName));
        HideSplashScreen();
        yield return StartRoutine(UnloadSplashScreen());

        TransitionManager.GiveWay(); // what the last level's exit held
        yield return Core.WaitForEndOfFrames(2);
        if (LoadingScreen.ValidInstance())
            yield return StartRoutine(LoadingScreen.Instance.RunTitleAnimation());
    }

    static bool LevelIsBusy() => MenuIsBusy() || LevelController.CachedInstance.Alive?.ResourceBusy() == true;

    static void PrepareRendering(string levelName)
    {
        var shaders = ShaderManager.Instance;
        if (levelName == LevelData.FrontEnd)
        {
            // Or the first screen would find its own lighting on already, without the fog.
            RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(RenderSettingsComponent.Mode.None, true);
            Atmosphere.FogDensity = 0;
            shaders.SetGlobalMaximumLOD(FrontEndShaderDetail);
            HUDManager.Instance.Alive?.Disable3DHUDCamera();
        }
        else
        {
            shaders.SetGlobalMaximumLOD(MissionShaderDetail);
            HUDManager.Instance.Alive?.Enable3DHUDCamera();
        }

        shaders.WarmupShaderVariantCollection(levelName);
        GameFlowController.ShowDefaultCamera(true);
    }
}
