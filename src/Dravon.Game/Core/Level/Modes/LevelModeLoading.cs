/*
 * Carries a level from its attached scene group to the Playing mode in one routine. Begin starts
 * LoadLevel, which steps LoadAndBuild by hand so that it can stop between two steps once the level
 * is abandoned. LoadAndBuild loads scenes, textures, weapons and characters, builds the island,
 * and waits for the OnLevelLoadFinalised event. StartPlaying then wakes the level and switches the
 * mode, and EndLoading follows from the finally block on success, abort or fault alike.
 */
namespace Dravon;

/// <summary>Loads what the mission needs, builds its island, and starts the play.</summary>
public sealed class LevelModeLoading : LevelMode
{
    /// <summary>
    /// LoadLevel clears it before it starts to listen, so an event from an earlier load does not
    /// count.
    /// </summary>
    bool levelLoadFinalised;

    /// <summary>The level was ended, or the game restarts, before the loading was through.</summary>
    static bool Abandoned =>
        GameFlowController.ForceRestart || LevelController.CurrentMode != LevelController.Mode.Loading;

    static LevelBuilder Builder => LevelBuilder.Instance;

    public override void Begin(int previousMode)
    {
        if (LevelController.AttachedSceneGroup is var group && group != null)
            StartCoroutine(LoadLevel(group));
    }

    /// <summary>Draws once what breaking scenery will show, so that its first appearance does not stall.</summary>
    public static void WarmupDestructibles()
    {
        // Only a part without a parent adds its next stage; a nested one adds just its effects.
        var stages = EngineObject.InMemory<DamageLevel>()
            .SelectMany(level => new[] { AtRoot(level) ? level.NextDamageLevel : null, level.DestroyedEffect });
        var groups = EngineObject.InMemory<DestructibleGroup>().SelectMany(group =>
            new[] { AtRoot(group) ? group.NextDamageLevel : null, group.DestroyedEffect, group.HalflifeEffect });

        // Missing stages and effects yield no renderers, and Distinct passes a material shared by
        // many pieces only once.
        var materials = stages.Concat(groups)
            .SelectMany(shown => shown.Alive?.AllBelow<Renderer>() ?? [])
            .SelectMany(renderer => renderer.SharedMaterials);
        Shader.Warm(materials.Distinct());

        static bool AtRoot(Component part) => part.Transform.Parent == null;
    }

    Steps LoadLevel(SceneGroup group)
    {
        levelLoadFinalised = false;
        EventManager.AddListener("OnLevelLoadFinalised", OnLevelLoadFinalised);
        MissionManager.ShowDebugMenu = true;
        try
        {
            // Whatever were made after the exit's flush would live on in the front end.
            using var steps = LoadAndBuild(group, Level.LevelMissionInstance);
            // Abandoned is tested before MoveNext, so no further step begins after an abort,
            // though the wait already handed out ends first.
            while (!Abandoned && steps.MoveNext())
                yield return steps.Current;
            // The loop also ends when all steps are done; only this test tells the two cases
            // apart.
            if (Abandoned)
                yield break;

            StartPlaying(Level.LevelMissionInstance);
            yield return Core.WaitForEndOfFrames(2);
            MissionManager.AnalyticsFps = QORAnalyticsManager.AverageFPS;
        }
        finally
        {
            // Removed on every way out, or the handler would stay registered after the load.
            EventManager.RemoveListener("OnLevelLoadFinalised", OnLevelLoadFinalised);
            // EndLoading works on the level controller, so it is skipped when that is gone or the
            // game is quitting.
            if (!GameLoop.Quitting && LevelController.ValidInstance())
                EndLoading();
        }
    }

    void OnLevelLoadFinalised(Component? source, EventArgs? args) => levelLoadFinalised = true;

    Steps LoadAndBuild(SceneGroup group, MissionInstance? mission)
    {
        yield return Wait.EndOfFrame;
        EventManager.BroadcastEvent("OnLevelLoadBegin");
        yield return Wait.EndOfFrame;

        // The exit can only unload what has finished loading, so this wait is never cut short.
        group.LoadAsync();
        yield return Wait.While(() => !group.Loaded);

        // Since the mission was chosen, the front end may have made a model of the home island.
        mission?.IslandCards?.RestoreLook();
        DravonSettings.Instance.Initialise();
        DravonSettings.Instance.IslandNamePrev = DravonSettings.Instance.IslandName;
        yield return Wait.For(Builder.LoadIslandClanTextures(mission?.ClanIndex ?? 0));
        yield return Wait.EndOfFrame;
        yield return Wait.For(Builder.LoadPlayerClanTextures());
        yield return Wait.EndOfFrame;
        if (mission?.IslandCards != null)
            yield return Wait.For(Builder.LoadIslandAssets(mission.IslandCards, isEditorLevel: false));
        yield return Wait.EndOfFrame;

        yield return Wait.For(WeaponManager.Instance.LoadLevelWeaponsAsync());
        // The projectile loader reports through a callback; yielding the object that owns Done
        // turns that into a wait.
        var projectiles = new ServerWait();
        ProjectileManager.Instance.LoadProjectiles(
            WeaponManager.Instance.EnumerateLevelProjectiles(), projectiles.Done);
        yield return projectiles;
        yield return Wait.For(GameAssetManager.LoadLevelCharactersAsync());

        AnimResourceHolder.Instance.Alive?.WarmUpAnimControllers();
        HUDManager_Brell.Instance.Alive?.WarmUpHUDFonts();
        yield return Wait.EndOfFrame;

        // Without island cards or a map root no island is built, and the render settings stay as
        // they are.
        if (mission?.IslandCards != null && Level.MapRoot is var mapRoot && mapRoot != null)
        {
            yield return Wait.For(Builder.BuildLevel(
                mapRoot, mission.IslandCards, inEditMode: false, showPlacementResourceLabels: false));
            Builder.InstallIslandClanEmblems(mapRoot);
            RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(
                Builder.GetRequiredRenderSettingsMode(), modeEditor: false);
        }

        // The flag was cleared before loading began, so a listener may answer from within this
        // broadcast and the loop below ends at once.
        EventManager.BroadcastEvent("OnSceneReady", Level);
        while (GameFlowController.ValidInstance() && !levelLoadFinalised)
            yield return Wait.EndOfFrame;
    }

    static void StartPlaying(MissionInstance? mission)
    {
        EventManager.BroadcastEvent("OnLevelReady", Level);
        // Culling needs a current route as well as the cards; a route without buildings registers
        // an empty list.
        if (mission?.IslandCards != null && Builder.Route is { CurrentRoute: { } current } route)
        {
            CullingManager.Instance.Alive?.RegisterBuildings(
                route.GetBuildingsOnRoute() ?? [], current.Route, mission.IslandCards);
            CullingManager.Instance.Alive?.RegisterExtraRoots(Builder.ExtraRoots());
        }

        // Undoes the disabling done by the boot mode; the children must be on before AwakeLevel
        // runs.
        LevelController.EnableChildren(true);
        LevelController.EnableLoadDisabledChildren(true);
        Quality.LodBias = DeviceSettings.GetGameLODBias();
        LevelController.AwakeLevel();

        // A listener may have ended the level already.
        if (!Abandoned)
            LevelController.SetMode(LevelController.Mode.Playing);
        GameFlowController.ShowDefaultCamera(false);
    }

    /// <summary>However the loading has ended, the player is not left behind the loading screen's last picture.</summary>
    static void EndLoading()
    {
        TransitionManager.GiveWay();
        // Playing or an exit has already moved the mode on. If it is still Loading, the load broke
        // off: a restart leaves by PanicExit, while an exception in the builder, for example, is
        // reported as a load failure.
        if (LevelController.CurrentMode != LevelController.Mode.Loading)
            return;

        if (GameFlowController.ForceRestart)
            LevelController.PanicExit();
        else
            GameFlow.ReportLoadFailure();
    }
}
