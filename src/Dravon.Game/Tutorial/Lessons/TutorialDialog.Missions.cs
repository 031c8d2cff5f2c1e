using static Dravon.UITutorialArrowHelpers;

namespace Dravon;

// The lessons that lead to a mission. Its win consumes them: see CheckConsumeMissionTutorials.
public partial class TutorialDialog
{
    const string BootCamp = "playBootCamp_1", AdvancedBootCamp = "playAdvBootCamp_1";

    /// <summary>The number of the pier that the mission's stage insists on, then the key of the reason.</summary>
    static string? ForcePierChat => MissionManager.ActiveMissionInstance?.StageData?.ForcePierChat;

    public static bool DoPlayMission2() =>
        Lessons.IsActiveEither("playMission2")
        && TellOnce("donePlayMission2", "PlayMission2Map", MenuMode_MainMenu.UpdateTutorialArrow);

    /// <summary>The player has found the good way over the second lesson's island.</summary>
    public static void DoPlayMission2ShuffleDone()
    {
        if (Lessons.IsActiveEither("playMission2") && !Lessons.CheckAndSetDone("doneShuffleTutorial"))
            Tell("PlayMission2Conversation");
    }

    public static bool DoPlayMission3_1() =>
        SendOut("playMission3_1", () => TellOnce("donePlayMission3", "PlayMission3", DoPlayMission3_End));

    public static bool DoPlayMissionD_1() =>
        SendOut("playMissionD_1", () => TellOnce("donePlayMissionD", "PlayMissionD", AskForNotificationsNatively));

    public static bool DoPlayMission4_1() => SendOut("playMission4_1", speak: null);

    public static bool DoPlayBootCamp_1()
    {
        if (Lessons.GetActive(BootCamp) is not { } step)
            return false;
        if (StageOnMap(step) is not { } stage)
            return GiveUp(BootCamp);

        var (marker, topic) = stage switch
        {
            0 => ("doneBootCamp1", "PlayBootCamp_1"),
            1 => ("doneBootCamp2", "PlayBootCampStage2_1"),
            _ => ("doneBootCamp3", "PlayBootCampStage3_1"),
        };
        return SendOut(BootCamp, () => TellOnce(marker, topic));
    }

    public static bool DoPlayAdvBootCamp_1() =>
        Lessons.GetActive(AdvancedBootCamp) is { } step
        && (WantsMission(step)
            ? SendOut(AdvancedBootCamp, () => TellOnce("donePlayAdvBootCamp", "PlayAdvBootCamp_1"))
            : GiveUp(AdvancedBootCamp));

    /// <param name="force">The player has asked about the Carrier, whether its lesson is due or not.</param>
    /// <returns>Whether the map should point at it.</returns>
    public static bool DoPVPShip(bool force)
    {
        var (due, mission) = (Lessons.IsActive("pvpShip"), GetFocusOn_ArchipelagoMissions());
        if (!due && !force)
            return false;

        Tell("PVPShip", () => Lessons.Consume("pvpShip"));
        if (force && mission != null)
            return false;

        BeginHint(TutorialType.PVPShip);
        return true;
    }

    /// <summary>Whether there is still something to learn on the step's mission, and it is on the map.</summary>
    /// <remarks>The advanced boot camp goes on for squads that are stronger than its pupils.</remarks>
    public static bool WantsMission(TutorialEventManager.TutorialData step) =>
        StageOnMap(step) is { } stage && (stage < 1 || step.FriendlyID != AdvancedBootCamp);

    /// <returns>-1 if the stage leaves the choice to the player.</returns>
    public static int GetForcedPier() => ForcePierChat is [>= '0' and <= '9' and var digit, ..] ? digit - '0' : -1;

    /// <returns>-1 if it is; otherwise the guide says why not, and this is the pier to take.</returns>
    public static int IsPierAllowed(int pierUIidx)
    {
        var forced = GetForcedPier();
        if (forced == -1 || forced == pierUIidx)
            return -1;

        OpenTutorialConversation(ForcePierChat![1..], initialDelay: 0.01f);
        return forced;
    }

    static void DoPlayMission3_End()
    {
        AskForNotificationsNatively();
        MenuMode_MainMenu.UpdateTutorialArrow();
    }

    static bool SendOut(string id, Action? speak)
    {
        if (!Lessons.IsActive(id))
            return false;

        speak?.Invoke();
        MenuMode_MainMenu.UpdateTutorialArrow();
        ModalBottomStripDialog.UpdateTutorialArrow();
        return true;
    }

    /// <returns>Null if the step's mission is not on the map.</returns>
    static int? StageOnMap(TutorialEventManager.TutorialData step) =>
        step.Target is { } id && MissionManager.Instance.IsMissionVisible(id)
            ? Profile.GetMissionStat(MissionManager.Instance.FindMission(id)!.Hash)?.Stage ?? 0
            : null;
}
