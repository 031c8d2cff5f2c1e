using static Dravon.UITutorialArrowHelpers;

namespace Dravon;

// The lessons on the home island. Each Do… that answers true has started, and no other is tried after it.
public partial class TutorialDialog
{
    /// <summary>The lesson waits for a touch on the island, so the camera comes closer.</summary>
    public static bool IslandInteractionRequired() => Lesson.Current?.Target?.HasPrefix(CardTypes.Building) == true;

    public static bool DoBuildTurret() => IsStillToBuild(Lesson.BuildTurret) && TellOnce("BuildTurretOnPath");

    public static bool DoBuildMine_1() => IsStillToBuild(Lesson.BuildMine) && TellOnce("BuildMine");

    public static bool DoBuildStorage_1() => IsStillToBuild(Lesson.BuildStorage) && TellOnce("BuildStorage");

    public static bool DoUpgradeTurret() => Lesson.UpgradeTurret.IsDue && TellOnce("UpgradeTurret");

    public static bool DoSecondBuilder_1() =>
        Lesson.SecondBuilder.IsDue
        && (Profile.NumBuilders() < 2 && UIBuildersDialog.IsNextAffordable
            ? TellOnce("SecondBuilder", MenuMode_MainMenu.UpdateTutorialArrow)
            : GiveUp(Lesson.SecondBuilder));

    public static bool DoUpgradeHQ_1() => CanDoUpgradeHQ() && Tell(Lesson.UpgradeHQ, "UpgradeHQ_1");

    /// <summary>The lesson waits until its quest is the current one and the upgrade can begin at once.</summary>
    public static bool CanDoUpgradeHQ()
    {
        if (Lesson.UpgradeHQ is not { IsDue: true, Target: { } targetID } || Profile.BuildersAvailable() < 1
            || CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(targetID) is not { } target)
            return false;
        if (Profile.CountResources(targetID, includeInProgress: true, includeBaseID: false) >= 1)
            return GiveUp(Lesson.UpgradeHQ);

        foreach (var card in Profile.BuildingCards)
        {
            if (BuildingCardDefinition.Definition(card) is not { } hut || hut.BaseID != target.BaseID)
                continue;
            if (hut.Level > 1 || (hut.Level == 1 && card.UnderConstruction()))
                return GiveUp(Lesson.UpgradeHQ);

            return Array.TrueForAll(hut.LevelUpCost, CanPay)
                && QuestManager.Instance.FindCurrentQuest()?.Criteria?.HasPrefix("hqLevel") == true;
        }

        return false;
    }

    /// <summary>The lesson's building stands, is on its way, or cannot be paid for; or the builder cannot.</summary>
    public static void BuildingFinished(Lesson lesson)
    {
        lesson.Learn();
        MenuMode_MainMenu.TutorialRemoveTrackBuildingS();
        Deselect();
        LaunchNext();
    }

    /// <summary>A building whose panel has gone would stay marked for no reason.</summary>
    static void Deselect()
    {
        UIContextPanel.Hide(showBottomStrip: true, updateTutorial: true);
        if (!UIGame.IsPlacingBuilding)
            UIGame.Instance.Alive?.HideSelection(updateTutorial: false);
    }

    public static bool DoEnterName_1()
    {
        if (!Lesson.EnterName.IsDue)
            return false;
        if (Profile.GetName().Length > 0)
            return GiveUp(Lesson.EnterName);

        UITutorialArrow.Remove();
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
        Tell("Quests2", CheckForNext);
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
        return TellOnce("PierPVPUnlock", MenuMode_MainMenu.UpdateTutorialArrow);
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

        MenuMode_MainMenu.UpdateTutorialArrow();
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

    static bool IsStillToBuild(Lesson lesson) =>
        lesson is { IsDue: true, Target: { } building }
        && Profile.CountResources(building, includeInProgress: false, includeBaseID: true) == 0;

    static void LaunchNext()
    {
        LaunchTutorialInsteadOfMenuMode(MenuModes.MainMenu);
        ModalBottomStripDialog.UpdateTutorialArrow();
    }

    /// <summary>Without it the next lesson would wait until the player has left the island and come back.</summary>
    static void CheckForNext()
    {
        if (MenuController.GetMode() == MenuModes.MainMenu)
            MenuMode_MainMenu.CheckForLessons();
    }

    static void DoQuestsE()
    {
        Lesson.Quests.Give();
        UIQuestPanel.PopulateS();
        MenuMode_MainMenu.UpdateTutorialArrow();
    }

    static void DoEnterNameEnd() =>
        MenuMode_Helpers.AskServer(done => Profile.RequestProfileRename(Dialog!.InputText, done), () =>
        {
            Lesson.EnterName.Learn();
            CloseTutorialDialog(DoEnterNameEnd2);
        });

    static void DoEnterNameEnd2()
    {
        ModalBottomStripDialog.Enable();
        LaunchNext();
        MenuMode_MainMenu.UpdateTutorialArrow();
    }
}
