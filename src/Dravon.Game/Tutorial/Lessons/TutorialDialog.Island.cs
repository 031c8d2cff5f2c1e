namespace Dravon;

// The lessons on the home island. Each Do… that answers true has started, and no other is tried after it.
public partial class TutorialDialog
{
    /// <summary>The lesson waits for a touch on the island, so the camera comes closer.</summary>
    public static bool IslandInteractionRequired() => Lesson.Current?.Target?.HasPrefix(CardTypes.Building) == true;

    public static bool DoBuildTurret() => SendToIsland(Lesson.BuildTurret, "BuildTurretOnPath");

    public static bool DoBuildMine_1() => SendToIsland(Lesson.BuildMine, "BuildMine");

    public static bool DoBuildStorage_1() => SendToIsland(Lesson.BuildStorage, "BuildStorage");

    public static bool DoUpgradeTurret() => SendToIsland(Lesson.UpgradeTurret, "UpgradeTurret");

    public static bool DoSecondBuilder_1() => SendToIsland(Lesson.SecondBuilder, "SecondBuilder");

    /// <summary>The lesson waits until its quest is the current one and the upgrade can begin at once.</summary>
    public static bool DoUpgradeHQ_1()
    {
        if (!Lesson.UpgradeHQ.IsDue || Profile.BuildersAvailable() < 1
            || QuestManager.Instance.FindCurrentQuest()?.Criteria?.HasPrefix("hqLevel") != true)
            return false;

        Lesson.UpgradeHQ.Give();
        return TellOnce("UpgradeHQ_1");
    }

    /// <summary>A building whose panel has gone would stay marked for no reason.</summary>
    public static void Deselect()
    {
        UIContextPanel.Hide(showBottomStrip: true);
        if (!UIGame.IsPlacingBuilding)
            UIGame.Instance.Alive?.HideSelection();
    }

    public static bool DoEnterName_1()
    {
        if (!Lesson.EnterName.IsDue)
            return false;
        if (Profile.GetName().Length > 0)
            return GiveUp(Lesson.EnterName);

        OpenTutorialDialogInput("TUTORIALDIALOG_EnterName", DoEnterNameEnd);
        return true;
    }

    public static bool DoQuests_1()
    {
        if (!Lesson.Quests.IsDue)
            return false;

        // The game has ended just as the first quest paid. The hand would point at one that cannot be collected yet.
        if (QuestManager.AnyCollected)
        {
            Lesson.Quests.Learn();
            UIQuestPanel.PopulateS();
            return false;
        }

        return Tell("Quests_1", DoQuestsE);
    }

    /// <summary>The first quest has paid.</summary>
    public static void DoQuests2()
    {
        Tell("Quests2");
        Lesson.Quests.Learn();
    }

    /// <summary>
    /// A Town Hut that is finished early or before the player's eyes makes the lesson due, but its hand waits for this.
    /// </summary>
    public static bool DoPierPVPUnlock()
    {
        if (!Lesson.PierPvPUnlock.IsDue)
            return false;

        Lesson.PierPvPUnlock.Give();
        Deselect(); // the panel of the Town Hut that has just been raised lies over the pier
        return TellOnce("PierPVPUnlock");
    }

    /// <summary>The paths of all piers are shown.</summary>
    public static void DoPierPVPUnlock2()
    {
        if (Lesson.PierPvPUnlock.IsCurrent)
            TellOnce("PierPVPUnlock2");
    }

    /// <summary>A path has been shuffled.</summary>
    public static void DoPierPVPUnlock3()
    {
        if (!Lesson.PierPvPUnlock.IsCurrent)
            return;

        Tell("PierPVPUnlock3");
        Lesson.PierPvPUnlock.Learn();
    }

    /// <returns>True: the lesson has started.</returns>
    static bool Tell(string topic, Action? onFinish = null, float delay = UsualDelay)
    {
        OpenTutorialConversation($"TUTORIALDIALOG_{topic}", onFinish, delay);
        return true;
    }

    static bool Tell(Lesson lesson, string topic, Action? onFinish = null)
    {
        lesson.Give();
        return Tell(topic, onFinish);
    }

    /// <summary>
    /// The guide says it once. Only who left the game before the last page hears it again at the next start. After that
    /// the lesson is the hand's.
    /// </summary>
    static bool TellOnce(string topic, Action? onFinish = null) => ExplainOnce(topic, onFinish) || LeaveToHand();

    /// <returns>False if the player knows it.</returns>
    static bool ExplainOnce(string topic, Action? onFinish = null) =>
        !Lessons.CheckAndSetDone(topic) && !Lessons.HasTold(topic) && Tell(topic, () =>
        {
            Lessons.NoteTold(topic);
            onFinish?.Invoke();
        });

    static bool LeaveToHand()
    {
        UITutorialArrow.SetFadeInTimer(1); // by then the signs of the island are up, and it covers none
        return true;
    }

    /// <returns>False: the lesson has nothing left to teach, and the next may start.</returns>
    static bool GiveUp(Lesson lesson)
    {
        lesson.Learn();
        return false;
    }

    static bool CanPay(CommodityAmount cost) => Profile.Commodity(cost.Commodity) >= cost.Amount;

    /// <summary>Nobody is asked for what is under construction already: the hand leads to its free end.</summary>
    static bool SendToIsland(Lesson lesson, string topic) =>
        lesson.IsDue && (lesson.Standing?.UnderConstruction() == true ? LeaveToHand() : TellOnce(topic));

    static void DoQuestsE()
    {
        Lesson.Quests.Give();
        UIQuestPanel.PopulateS();
    }

    static void DoEnterNameEnd() =>
        MenuMode_Helpers.AskServer(done => Profile.RequestProfileRename(Dialog!.InputText, done), () =>
        {
            if (Profile.GetName().Length == 0)
                return; // it was refused

            Lesson.EnterName.Learn();
            CloseTutorialDialog(ModalBottomStripDialog.Enable);
        });
}
