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
        if (!Lesson.UpgradeHQ.IsDue)
            return false;
        if (Profile.GetHQLevel() >= BuildingOf(Lesson.UpgradeHQ)?.Level)
            return GiveUp(Lesson.UpgradeHQ);

        if (Profile.BuildersAvailable() < 1 || IsSettled(Lesson.UpgradeHQ)
            || QuestManager.Instance.FindCurrentQuest()?.Criteria?.HasPrefix("hqLevel") != true)
            return false;

        Lesson.UpgradeHQ.Give();
        return TellOnce("UpgradeHQ_1");
    }

    public static BuildingCardDefinition? BuildingOf(Lesson lesson) =>
        CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(lesson.Target);

    /// <summary>What the player has of that kind, at any level.</summary>
    public static MetaCard? Standing(BuildingCardDefinition wanted) => Array.FindLast(
        Profile.BuildingCards, card => BuildingCardDefinition.Definition(card)?.BaseID == wanted.BaseID);

    /// <summary>The player has what the lesson is about, or cannot have it now.</summary>
    public static bool IsSettled(Lesson lesson) => IsDone(lesson) || IsOutOfReach(lesson);

    /// <summary>For a lesson that the hand has led to and that is settled.</summary>
    public static void Leave(Lesson lesson)
    {
        if (IsDone(lesson))
            lesson.Learn();
        else
            lesson.PutOff();
        Deselect();
    }

    /// <summary>It cannot be paid or has no place yet, or what is to be raised still has to be built.</summary>
    public static bool IsOutOfReach(Lesson lesson)
    {
        if (IsDone(lesson))
            return false;
        if (lesson == Lesson.SecondBuilder)
            return !UIBuildersDialog.IsNextAffordable;
        if (BuildingOf(lesson) is not { } wanted)
            return false;
        if (Standing(wanted) is not { } card)
            return wanted.PrevLevelDefinition() is not { Level: 0 } offer || UIBuildPanel.Obstacle(offer) != null
                || !MenuMode_MainMenu.IsBuildingAffordable(offer);

        return card.UnderConstruction()
            ? card.GetFinishCost() > 0
            : !MenuMode_MainMenu.IsBuildingAffordable(BuildingCardDefinition.Definition(card));
    }

    /// <summary>The lesson's building stands or is on its way, or the builder has come.</summary>
    static bool IsDone(Lesson lesson)
    {
        if (lesson == Lesson.SecondBuilder)
            return Profile.NumBuilders() > 1;
        if (BuildingOf(lesson) is not { } wanted || Standing(wanted) is not { } card)
            return false;

        // The hand leads to a free end too: otherwise the player would wait, with nothing that tells them of it.
        var isOnItsWay = card.UnderConstruction() && card.GetFinishCost() > 0;
        return BuildingCardDefinition.Definition(card)!.Level + (isOnItsWay ? 1 : 0) >= wanted.Level;
    }

    /// <summary>A building whose panel has gone would stay marked for no reason.</summary>
    static void Deselect()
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
    static bool TellOnce(string topic, Action? onFinish = null)
    {
        if (!Lessons.CheckAndSetDone(topic) && !Lessons.HasTold(topic))
        {
            return Tell(topic, () =>
            {
                Lessons.NoteTold(topic);
                onFinish?.Invoke();
            });
        }

        return LeaveToHand();
    }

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
    static bool SendToIsland(Lesson lesson, string topic) => lesson.IsDue
        && (IsDone(lesson) ? Settle(lesson)
            : BuildingOf(lesson) is { } wanted && Standing(wanted)?.UnderConstruction() == true ? LeaveToHand()
            : TellOnce(topic));

    /// <summary>The panel of its building would stay open, and the hand waits for that to close.</summary>
    static bool Settle(Lesson lesson)
    {
        if (UIContextPanel.IsShowing())
            Deselect();
        return GiveUp(lesson);
    }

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
