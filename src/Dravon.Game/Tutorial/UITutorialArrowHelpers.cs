using static Dravon.TutorialDialog;
using TutorialData = Dravon.TutorialEventManager.TutorialData;

namespace Dravon;

/// <summary>Starts the lesson or reminder that is due, and tells each screen where the arrow should point.</summary>
public static class UITutorialArrowHelpers
{
    /// <summary>The first that answers true has started; the others wait for the next visit.</summary>
    static readonly Func<bool>[] LaunchOrder =
    [
        DoBuildTurret, DoPlayMission2, DoEnterName_1, DoCollectLoot, DoPickSquadCard_1, DoUpgradeTurret,
        DoPlayMission3_1, DoSecondBuilder_1, DoBuildMine_1, DoBuildStorage_1, DoPlayMissionD_1, DoFreeGems,
        DoPlayBootCamp_1, DoQuests_1, DoPushRequests, DoUpgradeHQ_1, DoUpgradeSquad_1, DoPlayAdvBootCamp_1,
        DoUpgradeSquadB_1, DoPlayMission4_1, DoPromoteSquad, DoPierPVPUnlock, DoJoinCartel, DoRateGame, DoEquipSquad,
        DoCollectBarge, DoBargesFull,
    ];

    static readonly string[] FocusOrder =
    [
        "buildTurretOnPath", "enterName_1", "pickSquadCard_1", "upgradeTurret", "pierPVPUnlock", "playMission2_1",
        "playMission3_1", "secondBuilder_1", "buildMine_1", "buildStorage_1", "playMissionD_1", "playBootCamp_1",
        "upgradeSquad_1", "playAdvBootCamp_1", "upgradeSquadB_1", "playMission4_1", "promoteSquad_1",
    ];

    /// <summary>How the ids of the lessons begin that are given on the home island.</summary>
    static readonly string[] AtHome = ["build", "upgradeHQ", "upgradeTurret", "secondBuilder"];

    static UITutorialArrowHelpers() => GameLoop.OnReset(() => CurrentType = TutorialType.None);

    public enum TutorialType
    {
        None, Undefined, Quests, HeroPoints, PVPShip, JoinCartel, UpgradeHQ, FreeGacha, PickSquadCard, FreeGems,
        InboxRewards, CollectLoot, BargesFull, CollectBarge, SquadBuilder1, SquadBuilder2, SquadBuilder3, EquipSquad,
    }

    /// <summary>The hint that is being given. While there is one, no other starts.</summary>
    public static TutorialType CurrentType { get; private set; }

    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>For the lesson that gives it.</summary>
    public static void BeginHint(TutorialType hint) => CurrentType = hint;

    /// <summary>For a screen that shows what this hint was about. Any other stays.</summary>
    /// <returns>Whether it was being given.</returns>
    public static bool EndHint(TutorialType hint)
    {
        if (CurrentType != hint)
            return false;

        EndHint();
        return true;
    }

    /// <summary>The hint has been followed, and its arrow goes.</summary>
    public static void EndHint() => CurrentType = TutorialType.None;

    /// <summary>For a screen that is left: what only it can show must not hold back the lessons of the next.</summary>
    public static void EndHintsOfScreen()
    {
        if (CurrentType is TutorialType.BargesFull or TutorialType.CollectBarge or TutorialType.PVPShip)
            EndHint();
    }

    /// <summary>Lessons start on the home island only; reminders also on the map.</summary>
    /// <returns>Always false: the screen opens either way.</returns>
    public static bool LaunchTutorialInsteadOfMenuMode(MenuModes mode)
    {
        if (!Lessons.DebugNewTutorial || MapEditorManager.Instance.IsRevealingSegment)
            return false;

        if (UIBuildDialog.IsShowing())
            UIBuildDialog.Hide();

        Lessons.CheckConsumeMissionTutorials();
        if (mode == MenuModes.MainMenu && Array.Exists(LaunchOrder, start => start()))
            return false;

        CheckTutorialNags();
        Lessons.SavePrefs();
        return false;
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

    /// <summary>The step that the home island points for. It becomes the active one.</summary>
    public static TutorialData? GetFocusOn_MainMenu()
    {
        var step = IsFreeGemsActive() ? Lessons.GetActive("freeGems") : null;
        if (step == null && CurrentType == TutorialType.CollectLoot && Lessons.GetActive("collectLoot") is { } loot)
            return loot;

        // The grown Town Hut makes the next lesson active, and its own has yet to end.
        step ??= (CurrentType == TutorialType.UpgradeHQ ? Lessons.GetActive("upgradeHQ_1") : null)
            ?? FocusOrder.Select(Lessons.GetActive).FirstOrDefault(
                active => active != null && (active.FriendlyID != "pierPVPUnlock" || TutorialDialog.HasSpokenOfPiers));
        if (step != null || CurrentType is not (TutorialType.HeroPoints or TutorialType.PickSquadCard))
            Lessons.SetActiveTutorialID(step?.FriendlyID);
        return step;
    }

    /// <summary>The mission that a lesson wants played. A lesson whose mission has no more to teach is over.</summary>
    public static string? GetFocusOn_ArchipelagoMissions()
    {
        if (Lessons.GetActiveTutorialMission() is not { Target: { } mission } step)
            return null;
        if (WantsMission(step))
            return mission;

        Lessons.Consume(step.FriendlyID);
        Lessons.SetActiveTutorialID(null);
        return null;
    }

    /// <summary>The mission whose plot the map points at, or the Carrier's.</summary>
    public static string? GetFocusOn_Archipelago(bool forcePVPShip) =>
        GetFocusOn_ArchipelagoMissions()
        ?? (forcePVPShip || CurrentType == TutorialType.PVPShip ? Tunables.MissionUID_pvpEnemy : null);

    /// <summary>Starts the lesson on the Carrier if it is due, and the map has nothing else to show.</summary>
    /// <remarks>Under a popup the guide's pages could not be turned, and the map is asked from other screens too.</remarks>
    public static void CheckForCarrierLesson()
    {
        if (MenuController.GetMode() == MenuModes.Archipelago && CurrentType != TutorialType.PVPShip
            && !MenuMode_Archipelago.ShowsIsland && GetFocusOn_ArchipelagoMissions() == null)
            DoPVPShip(force: false);
    }

    /// <summary>The lesson whose mission the player is to raid.</summary>
    public static HandReason MissionLesson => Lessons.GetActiveTutorialMission()?.FriendlyID;

    /// <summary>The screen that the lesson leads to.</summary>
    public static MenuModes GetFocusOn_BottomStripMode() => GetFocusOn_BottomStripMode(out _);

    /// <inheritdoc cref="GetFocusOn_BottomStripMode()"/>
    public static MenuModes GetFocusOn_BottomStripMode(out HandReason reason)
    {
        reason = CurrentType;
        if (CurrentType == TutorialType.FreeGacha)
            return MenuModes.Gacha;
        if (CurrentType == TutorialType.EquipSquad)
            return MenuModes.Squad;

        reason = "freeGems";
        if (IsFreeGemsActive())
            return MenuModes.MainMenu;

        if (GetFocusOn_Squad() is { } squadLesson)
        {
            reason = squadLesson.FriendlyID;
            return MenuModes.Squad;
        }

        var id = Lessons.GetActiveTutorialID();
        if ((id.Length == 0 || id.HasPrefix("play")) && GetFocusOn_ArchipelagoMissions() != null)
        {
            reason = MissionLesson;
            return MenuModes.Archipelago;
        }

        reason = id;
        return Array.Exists(AtHome, start => id.HasPrefix(start)) ? MenuModes.MainMenu : MenuModes.NoMode;
    }

    /// <summary>The step that a member's screen points for.</summary>
    public static TutorialData? GetFocusOn_SquadMember() =>
        Lessons.GetActiveEither("upgradeSquad") ?? Lessons.GetActive("playAdvBootCamp_1")
        ?? Lessons.GetActive("upgradeSquadB_1") ?? Lessons.GetActive("playMission4_1")
        ?? Lessons.GetActiveEither("promoteSquad");

    /// <summary>The step that leads to a member. None while a raid comes first: the hand would lead in circles.</summary>
    /// <remarks>Raids elsewhere count as lessons too, so the squad's can be due in the middle of the boot camp.</remarks>
    public static TutorialData? GetFocusOn_Squad() =>
        GetFocusOn_SquadMember() is { } step && !step.FriendlyID.HasPrefix("play") && !Lessons.IsActive("playBootCamp_1")
            ? step
            : null;

    public static bool GetFocusOn_Tutorial_TextInput() => Lessons.IsActive("selectHomeState");

    static bool Nag(TutorialEventManager.NagCounter counter, int interval, Func<bool> remind)
    {
        if (counter.Count <= interval || !remind())
            return false;

        counter.Count = Lessons.MissionsSinceAnyNag.Count = 0;
        return true;
    }
}
