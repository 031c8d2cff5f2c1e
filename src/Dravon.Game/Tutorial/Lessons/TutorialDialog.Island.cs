using static Dravon.UITutorialArrowHelpers;

namespace Dravon;

// The lessons on the home island. Each Do… that answers true has started, and no other is tried after it.
public partial class TutorialDialog
{
    const string BuildTurret = "buildTurretOnPath", BuildMine = "buildMine_1", BuildStorage = "buildStorage_1";
    const string UpgradeTurret = "upgradeTurret", UpgradeHQ = "upgradeHQ_1", Quests = "quests_1";
    const string SecondBuilder = "secondBuilder_1", EnterName = "enterName_1", PierLesson = "pierPVPUnlock";
    const string PierMarker = "donePierPVPUnlock";

    /// <summary>The lesson waits for a touch on the island, so the camera comes closer.</summary>
    public static bool IslandInteractionRequired() =>
        Lessons.GetActiveTutorialID() is BuildTurret or BuildMine or BuildStorage or UpgradeTurret or UpgradeHQ;

    public static bool DoBuildTurret() =>
        IsStillToBuild(BuildTurret) && TellOnce("doneBuildTurret", "BuildTurretOnPath");

    public static bool DoBuildMine_1() => IsStillToBuild(BuildMine) && TellOnce("doneBuildMine", "BuildMine");

    public static bool DoBuildStorage_1() =>
        IsStillToBuild(BuildStorage) && TellOnce("doneBuildStorage", "BuildStorage");

    public static bool DoUpgradeTurret() =>
        Lessons.IsActive(UpgradeTurret) && TellOnce("doneUpgradeTurret", "UpgradeTurret");

    public static bool DoSecondBuilder_1() =>
        Lessons.IsActive(SecondBuilder)
        && (Profile.NumBuilders() < 2 && UIBuildersDialog.IsNextAffordable
            ? TellOnce("doneSecondBuilder", "SecondBuilder", MenuMode_MainMenu.UpdateTutorialArrow)
            : GiveUp(SecondBuilder));

    public static bool DoUpgradeHQ_1() => CanDoUpgradeHQ(UpgradeHQ) && Tell(TutorialType.UpgradeHQ, "UpgradeHQ_1");

    /// <summary>The lesson waits until its quest is the current one and the upgrade can begin at once.</summary>
    public static bool CanDoUpgradeHQ(string tutID)
    {
        if (Lessons.GetActive(tutID)?.Target is not { } targetID || Profile.BuildersAvailable() < 1
            || CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(targetID) is not { } target)
            return false;
        if (Profile.CountResources(targetID, includeInProgress: true, includeBaseID: false) >= 1)
            return GiveUp(tutID);

        foreach (var card in Profile.BuildingCards)
        {
            if (BuildingCardDefinition.Definition(card) is not { } hut || hut.BaseID != target.BaseID)
                continue;
            if (hut.Level > 1 || (hut.Level == 1 && card.UnderConstruction()))
                return GiveUp(tutID);

            return Array.TrueForAll(hut.LevelUpCost, CanPay)
                && QuestManager.Instance.FindCurrentQuest()?.Criteria?.HasPrefix("hqLevel") == true;
        }

        return false;
    }

    /// <summary>The building of that step stands, is on its way, or cannot be paid for; or the builder cannot.</summary>
    /// <param name="tutID">Empty for the active step.</param>
    public static void BuildingFinished(string? tutID)
    {
        var id = string.IsNullOrEmpty(tutID) ? Lessons.GetActiveTutorialID() : tutID;
        if (id is not (BuildTurret or BuildMine or BuildStorage or UpgradeTurret or UpgradeHQ or SecondBuilder))
            return;

        Lessons.Consume(id);
        if (id != UpgradeTurret)
            EndHint();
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
        if (!Lessons.IsActive(EnterName))
            return false;
        if (Profile.GetName().Length > 0)
            return GiveUp(EnterName);

        UITutorialArrow.Remove();
        OpenTutorialDialogInput("TUTORIALDIALOG_EnterName", DoEnterNameEnd);
        return true;
    }

    public static bool DoQuests_1()
    {
        if (!Lessons.IsActive(Quests))
            return false;

        // The game has ended just as the first quest paid. The hand would point at one that cannot be collected yet.
        if (QuestManager.AnyCollected)
        {
            Lessons.Consume(Quests);
            UIQuestPanel.PopulateS();
            return false;
        }

        return Tell("Quests_1", DoQuestsE);
    }

    /// <summary>The first quest has paid.</summary>
    public static void DoQuests2()
    {
        Tell("Quests2", CheckForNext);
        EndHint();
        Lessons.Consume(Quests);
    }

    /// <summary>
    /// A Town Hut that is finished early or before the player's eyes makes the lesson due, but its hand waits for this.
    /// </summary>
    public static bool HasSpokenOfPiers => Lessons.CheckDone(PierMarker);

    public static bool DoPierPVPUnlock()
    {
        if (!Lessons.IsActive(PierLesson))
            return false;

        if (!HasSpokenOfPiers)
            Deselect(); // the panel of the Town Hut that has just been raised lies over the pier
        return TellOnce(PierMarker, "PierPVPUnlock", MenuMode_MainMenu.UpdateTutorialArrow);
    }

    /// <summary>The paths of all piers are shown.</summary>
    public static void DoPierPVPUnlock2()
    {
        if (Lessons.GetActiveTutorialID() == PierLesson)
            TellOnce("donePierPVPShowAll", "PierPVPUnlock2");
    }

    /// <summary>A path has been shuffled.</summary>
    public static void DoPierPVPUnlock3()
    {
        if (Lessons.GetActiveTutorialID() != PierLesson)
            return;

        Tell("PierPVPUnlock3");
        Lessons.Consume(PierLesson);
        Lessons.SetActiveTutorialID(null);
    }

    /// <returns>True: the lesson has started.</returns>
    static bool Tell(string topic, Action? onFinish = null, float delay = UsualDelay)
    {
        OpenTutorialConversation($"TUTORIALDIALOG_{topic}", onFinish, delay);
        return true;
    }

    static bool Tell(TutorialType hint, string topic, Action? onFinish = null)
    {
        BeginHint(hint);
        return Tell(topic, onFinish);
    }

    /// <summary>
    /// The guide says it once. Only who left the game before the last page hears it again at the next start. After that
    /// the lesson is the hand's.
    /// </summary>
    static bool TellOnce(string marker, string topic, Action? onFinish = null)
    {
        if (!Lessons.CheckAndSetDone(marker) && !PlayerPrefsHelper.ReadBool(marker))
        {
            return Tell(topic, () =>
            {
                PlayerPrefsHelper.WriteBool(marker, true);
                onFinish?.Invoke();
            });
        }

        MenuMode_MainMenu.UpdateTutorialArrow();
        UITutorialArrow.SetFadeInTimer(1); // by then the signs of the island are up, and it covers none
        return true;
    }

    /// <returns>False: the step has nothing left to teach, and the next may start.</returns>
    static bool GiveUp(params string[] ids)
    {
        Array.ForEach(ids, Lessons.Consume);
        return false;
    }

    static bool CanPay(CommodityAmount cost) => Profile.Commodity(cost.Commodity) >= cost.Amount;

    static bool IsStillToBuild(string id) =>
        Lessons.GetActive(id)?.Target is { } building
        && Profile.CountResources(building, includeInProgress: false, includeBaseID: true) == 0;

    static void LaunchNext()
    {
        LaunchTutorialInsteadOfMenuMode(MenuModes.MainMenu);
        ModalBottomStripDialog.UpdateTutorialArrow();
    }

    /// <summary>Without it the next lesson would wait until the player has left the island and come back.</summary>
    static void CheckForNext()
    {
        if (MenuController.GetMode() != MenuModes.MainMenu)
            return;

        MenuMode_MainMenu.CheckForNewTutorial(MenuModes.MainMenu);
        MenuMode_MainMenu.UpdateTutorialArrow();
        ModalBottomStripDialog.UpdateTutorialArrow();
    }

    static void DoQuestsE()
    {
        BeginHint(TutorialType.Quests);
        UIQuestPanel.PopulateS();
        MenuMode_MainMenu.UpdateTutorialArrow();
    }

    static void DoEnterNameEnd() =>
        MenuMode_Helpers.AskServer(done => Profile.RequestProfileRename(Dialog!.InputText, done), () =>
        {
            Lessons.Consume(EnterName);
            CloseTutorialDialog(DoEnterNameEnd2);
        });

    static void DoEnterNameEnd2()
    {
        ModalBottomStripDialog.Enable();
        LaunchNext();
        MenuMode_MainMenu.UpdateTutorialArrow();
    }
}
