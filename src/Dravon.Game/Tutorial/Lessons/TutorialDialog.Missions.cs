namespace Dravon;

// The lessons that lead to a mission. Its win consumes them: see CheckConsumeMissionTutorials.
public partial class TutorialDialog
{
    /// <summary>The number of the pier that the mission's stage insists on, then the key of the reason.</summary>
    static string? ForcePierChat => MissionManager.ActiveMissionInstance?.StageData?.ForcePierChat;

    public static bool DoPlayMission2() => SendOut(Lesson.PlayMission2, "PlayMission2Map");

    /// <summary>The player has found the good way over the second lesson's island.</summary>
    public static void DoPlayMission2ShuffleDone()
    {
        if (Lesson.PlayMission2.IsDue && !Lessons.CheckAndSetDone("PlayMission2Conversation"))
            Tell("PlayMission2Conversation");
    }

    public static bool DoPlayMission3_1() => SendOut(Lesson.PlayMission3, "PlayMission3", AskForNotificationsNatively);

    public static bool DoPlayMissionD_1() => SendOut(Lesson.PlayMissionD, "PlayMissionD", AskForNotificationsNatively);

    public static bool DoPlayMission4_1() => Lesson.PlayMission4.IsDue;

    public static bool DoPlayBootCamp_1() => SendOut(Lesson.PlayBootCamp, Lesson.PlayBootCamp.Stage switch
    {
        0 => "PlayBootCamp_1",
        1 => "PlayBootCampStage2_1",
        _ => "PlayBootCampStage3_1",
    });

    public static bool DoPlayAdvBootCamp_1() => SendOut(Lesson.PlayAdvBootCamp, "PlayAdvBootCamp_1");

    /// <param name="force">The player has asked about the Carrier, whether its lesson is due or not.</param>
    /// <returns>Whether the map should point at it.</returns>
    public static bool DoPVPShip(bool force)
    {
        if (!Lesson.PvPShip.IsDue && !force)
            return false;

        Tell("PVPShip", () => Lessons.Consume(Lesson.PvPShip.ID)); // the hand goes on until the player leaves the map
        if (force && Lesson.Current != null)
            return false; // the hand stays with what it shows

        Lesson.PvPShip.Give();
        return true;
    }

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

    static bool SendOut(Lesson lesson, string topic, Action? onFinish = null) =>
        lesson.IsDue && TellOnce(topic, onFinish);
}
