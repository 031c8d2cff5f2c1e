using static Dravon.TutorialDialog;

namespace Dravon;

/// <summary>Has the guides start the lesson or reminder that is due, and knows the mission that a lesson is about.</summary>
public static class UITutorialArrowHelpers
{
    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>Lessons start on the home island only; reminders also on the map.</summary>
    public static void LaunchTutorialInsteadOfMenuMode(MenuModes mode)
    {
        if (!Lessons.DebugNewTutorial || MapEditorManager.Instance.IsRevealingSegment)
            return;

        if (UIBuildDialog.IsShowing())
            UIBuildDialog.Hide();

        Lessons.CheckConsumeMissionTutorials();
        if (mode == MenuModes.MainMenu && Lesson.StartNext())
            return;

        CheckTutorialNags();
        Lessons.SavePrefs();
    }

    /// <summary>Counts a visit, and gives at most one reminder.</summary>
    public static bool CheckTutorialNags()
    {
        if (ProfileManager.Instance.GetHeroXPLevel() >= Tunables.DisableNagsHeroLevel || !Lessons.Hints)
            return false;

        foreach (var counter in Lessons.NagCounters)
            counter.Count++;

        return Lessons.MissionsSinceAnyNag.Count > Tunables.MinAnyNagInterval
            && (Nag(Lessons.MissionsSinceGachaNag, Tunables.MinGachaNagInterval, DoGachaNag)
                || Nag(Lessons.MissionsSinceSquadLevelNag, Tunables.MinSquadLevelNagInterval, DoSquadLevelNag)
                || Nag(Lessons.MissionsSinceSquadPromoteNag, Tunables.MinSquadPromoteNagInterval, DoSquadPromoteNag)
                || Nag(Lessons.MissionsSinceHeroPointsNag, Tunables.MinHeroPointsNagInterval, DoHeroPointsNag)
                || Nag(Lessons.MainMenuSinceGoldNag, Tunables.MinGoldNagInterval, DoGoldNag)
                || Nag(Lessons.MainMenuSinceEmptyPathNag, Tunables.MinEmptyPathNagInterval, DoEmptyPathNag)
                || Nag(Lessons.MissionsSinceInboxNag, Tunables.MinInboxNagInterval, DoInboxNag));
    }

    /// <summary>The mission that a lesson wants played.</summary>
    public static string? GetFocusOn_ArchipelagoMissions() => Lesson.DueMission?.Target;

    /// <summary>The mission whose plot the map points at, or the Carrier's.</summary>
    public static string? GetFocusOn_Archipelago() =>
        GetFocusOn_ArchipelagoMissions() ?? (Lesson.PvPShip.IsCurrent ? Tunables.MissionUID_pvpEnemy : null);

    /// <summary>Starts the lesson on the Carrier if it is due, and the map has nothing else to show.</summary>
    /// <remarks>Under a popup the guide's pages could not be turned, and the map is asked from other screens too.</remarks>
    public static void CheckForCarrierLesson()
    {
        if (MenuController.GetMode() == MenuModes.Archipelago && !Lesson.PvPShip.IsCurrent
            && !MenuMode_Archipelago.ShowsIsland && GetFocusOn_ArchipelagoMissions() == null)
            DoPVPShip(force: false);
    }

    static bool Nag(TutorialEventManager.NagCounter counter, int interval, Func<bool> remind)
    {
        if (counter.Count <= interval || !remind())
            return false;

        counter.Count = Lessons.MissionsSinceAnyNag.Count = 0;
        return true;
    }
}
