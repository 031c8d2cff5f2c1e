namespace Dravon;

/// <summary>Takes the level down behind its last picture, and leaves nothing of it for the front end to find.</summary>
public sealed class LevelModeExit : LevelMode
{
    const float SecondsBeforeSpinner = 3;

    /// <summary>For routines that wait for what the fight can no longer bring them.</summary>
    const float MostSecondsForRoutines = 3;

    Routine? exit;

    public override void Begin(int previousMode) => exit = StartCoroutine(ExitLevel(Level));

    public override void End(int nextMode) => HUDManager.Show(ResultHud, bShow: false, bForceShow: true);

    Steps ExitLevel(LevelController level)
    {
        try
        {
            yield return Wait.For(CoverScreen());
            LevelController.EnableChildren(false);
            yield return Wait.EndOfFrame;

            yield return Wait.For(AwaitEndMissionReply(level));
            CameraManager.SetMode(CameraManager.CameraMode.None);
            Flush();

            // What the others make before they end goes with the second flush.
            yield return Wait.For(AwaitOtherRoutines(level));
            Flush();

            // The lightings outlive the level, and with them its sun and its clouds.
            RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(RenderSettingsComponent.Mode.None, false);
            HUDManager.Hide(ResultHud);
            EventManager.BroadcastEvent("OnStartLevelExit", level);
            LevelController.AttachedSceneGroup.Alive?.Unload(destroy: true);
            GameFlowController.ShowDefaultCamera(true);
            yield return Wait.EndOfFrame;

            yield return StartCoroutine(GameAssetManager.Instance.TryUnloadLevelAssets());
            EventManager.BroadcastEvent("OnLevelExit", level);
            Audio.Group(LevelAudio.InGameSounds).Stop();
            DravonGameController.Instance.SetActiveBuilding(null);
            DravonGameController.Instance.SetMode(DravonGameController.GameMode.Editor);
            DravonHUDController.SetMode(DravonHUDController.HUDMode.Editor);
            SquadController.Instance.DestroySquad();
            EnemyManager.ClearEnemyList();
        }
        finally
        {
            // Also after a fault: the shell would wait behind that picture for ever.
            if (level != null)
                LevelController.SetComplete();
            GameFlowController.ShowDefaultCamera(true);
        }
    }

    static Steps CoverScreen()
    {
        Clock.Scale = 1;
        LevelAudio.ResetWithAmbience();

        TransitionManager.HoldPicture();
        while (!TransitionManager.TransitionComplete())
            yield return Wait.EndOfFrame;
    }

    static Steps AwaitEndMissionReply(LevelController level)
    {
        var activityView = false;
        while (!level.ExitResponseValid && !GameFlowController.ForceRestart)
        {
            if (!activityView && level.ExitTimer > SecondsBeforeSpinner)
            {
                activityView = true;
                ActivityIndicatorView.StartActivityIndicator(0.5f, 0.9f);
            }

            yield return Wait.EndOfFrame;
        }

        ActivityIndicatorView.StopActivityIndicator();
    }

    /// <summary>Scenes that still load cannot be unloaded, so the routine that loads them has all the time it needs.</summary>
    Steps AwaitOtherRoutines(LevelController level)
    {
        for (var waited = 0f; level.RunningCoroutines() > 1;)
        {
            yield return Wait.Frame;
            var loading = LevelController.AttachedSceneGroup.Alive is { Loaded: false };
            if (loading || (waited += Clock.UnscaledDelta) < MostSecondsForRoutines)
                continue;

            Log.Warn("The level is left although some of its routines still wait.");
            level.GetCoroutineManager().StopAllBut(exit!);
        }
    }

    /// <summary>
    /// Both in one step: releasing only forgets the idle objects, it is the flush that destroys them.
    /// </summary>
    static void Flush()
    {
        SceneManager.FlushPartitions();
        SceneManager.ObjectPools?.ReleaseAllPools();
    }
}
