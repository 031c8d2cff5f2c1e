namespace Dravon;

// The first screen, and the ways out.
public sealed partial class MenuController
{
    bool panicExit;

    /// <summary>The game is restarting: whatever the menus are doing is to be dropped.</summary>
    public bool IsPanicExit => panicExit;

    /// <summary>The front end is left for a new boot, not for a mission: the server may be gone.</summary>
    internal bool IsRestarting => panicExit || GameFlowController.ForceRestart;

    /// <summary>For the shell, once the level has loaded and no screen shows yet.</summary>
    public static Steps SetFrontendInitialMode()
    {
        MenuModes? next = null;
        var mission = MissionManager.PreviousMissionInstance;
        if (mission?.RBaseAttackCardClone is { } attacked && RBaseManager.CapturedRBase(attacked))
        {
            (bool Error, bool Fail)? entry = null;
            RBaseManager.Instance.EnterRBase(attacked.FID, "", (error, fail) => entry = (error, fail));
            yield return Wait.While(() => entry == null && !GameFlowController.ForceRestart);
            if (entry is not { Error: false } entered)
            {
                ServerErrorHandler.ProcessServerError();
                yield break;
            }

            next = AfterMission(entered.Fail ? MenuModes.Archipelago : MenuModes.RBaseEditor);
        }
        else if (mission != null && mission.IsRBaseTestMission)
        {
            RBaseManager.Instance.ReEnterRBase();
            next = AfterMission(MenuModes.RBaseEditor);
        }
        else if (mission != null && Lesson.PromoteSquad.IsLearnt)
        {
            var fromHome = MissionManager.PvPEntryMode == MenuModes.MainMenu;
            next = AfterMission(fromHome ? MenuModes.MainMenu : MenuModes.Archipelago);
        }

        TutorialEventManager.Instance.CheckConsumeMissionTutorials(); // or the hand would lead to a lesson that is won
        MenuMode_MainMenu.ClearOldTutorial();
        if (next is { } after and not MenuModes.MainMenu)
            History.Add(new(after));
        if (HasNewOffer())
        {
            // It only comes in between: its way back leads to where the raid does.
            History.Add(new(MenuModes.Offer));
            next = AfterMission(MenuModes.Offer);
        }

        if (next is { } mode && HasMode(mode))
            yield return Wait.For(Instance.LoadScenesAndChangeMode(MenuModes.NoMode, mode));
        else
            SetMode(MenuModes.MainMenu);
    }

    /// <param name="destroy">False only hides the menu scenes, so that the next visit finds them.</param>
    public static Steps UnloadScenes(bool destroy)
    {
        if (MenuControllerScenes.ValidInstance() && ValidInstance())
            yield return Wait.For(MenuControllerScenes.Instance.Unload_Async(destroy));

        if (!destroy)
            yield break;

        LevelData.Instance.Alive?.GetSceneGroup(MenuMode_Boot.SceneryGroup).Alive?.Unload(destroy: true);
        UIManager.Instance.UnloadAllRegisteredAtlasAssets();
    }

    public static void ForceRestart()
    {
        if (Live == null)
            return;

        Audio.StopAll(fade: 0.2f);
        GameFlowController.ForceRestart = true;
        SetMode(MenuModes.Exit);
    }

    public static void PanicExit()
    {
        Live.Alive?.panicExit = true;
        SetMode(MenuModes.Exit);
    }

    public void ClearPanicExit() => panicExit = false;

    static bool HasNewOffer()
    {
        var offers = OfferManager.Instance;
        return offers.GetOffer(offers.ActiveOffer()) is { OldSystemProxy: true } offer
            && !offers.OfferHasBeenViewed(offer);
    }

    static MenuModes AfterMission(MenuModes next)
    {
        MissionManager.Instance.ReleasePvPEntryMode();
        return next;
    }
}
