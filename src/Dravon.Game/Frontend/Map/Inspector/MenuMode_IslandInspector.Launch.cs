namespace Dravon;

// The two ways out: into the mission, or back.
public sealed partial class MenuMode_IslandInspector
{
    /// <summary>Tells the server that the player leaves without a fight; null if nobody waits for one.</summary>
    Action<ServerResponseDel?>? releaseEnemy;

    bool missionIsOff;

    public override void ProcessExit_Async(Action done) => MenuController.Instance.StartCoroutine(Exit_Async(done));

    public override void SaveForGood() => squadInfoPanel.SaveSeats(static _ => { });

    static MenuModes GetReturnMode() =>
        MenuController.GetHasPreviousMode(MenuModes.PvpBattleLog) ? MenuModes.PvpBattleLog
        : MissionManager.PvPEntryMode == MenuModes.MainMenu ? MenuModes.MainMenu
        : MenuModes.Archipelago;

    /// <summary>Whether the cartel has moved on, or felled the last boss, since the squad set out.</summary>
    static bool HasRaidChanged(MetaMissionData mission, MissionInstance prepared)
    {
        var stat = Profile.GetMissionStatOrBlank(mission.Hash);
        return stat.Stage != prepared.MissionStageIndex || mission.IsBossDefeated(stat);
    }

    void OnClickAttack(UIControl control)
    {
        if (selectionMode != SelectionMode.ChooseEntry)
            return;

        squadInfoPanel.LeaveEmptyBank();
        if (!squadInfoPanel.GetAreRequirementsMet())
        {
            ExplainRefusal();
            return;
        }

        if (SelectedPier.Alive is { } pier && (highlightPier = TutorialDialog.IsPierAllowed(pier.PierNumberUI)) >= 0)
            return;

        SetSelectionMode(SelectionMode.ChoosePath);
    }

    void ExplainRefusal()
    {
        const string Understood = "BARRACKREQUIREMENT_NotMet_Button";
        var fault = squadInfoPanel.GetBarrackHasExceededMaxRank() ? "SQUAD_Builder_MaxRankExceeded"
            : squadInfoPanel.GetBarrackIsEmpty() ? "SQUAD_Builder_Empty"
            : null;
        if (fault == null)
        {
            var demands = requirementSet.GetCurrentState_Barrack(squadInfoPanel.GetActiveBankBarrackCards());
            var texts = string.Join('\n', demands.Select(demand => demand.Text));
            MenuMode_Helpers.ShowMessage(
                "BARRACKREQUIREMENT_NotMet_Title", TextManager.Msg("BARRACKREQUIREMENT_NotMet_Body", ("<VALUE>", texts)),
                Understood, null, null);
            return;
        }

        // A rival has been paid for, so there the squad is mended on the spot.
        MenuMode_Helpers.ShowMessage(
            $"{fault}_Title", TextManager.Msg($"{fault}_Prompt"),
            IsPvP ? Understood : $"{fault}_ButtonTextActionSquad", IsPvP ? null : () => Leave(MenuModes.Squad), null);
    }

    /// <summary>After an error the player can try again, with the squad as it was left.</summary>
    ServerResponseDel OrBackToChoice(Action next) => error =>
    {
        if (!error)
        {
            next();
            return;
        }

        BackToChoice();
        ServerErrorHandler.ProcessServerError();
    };

    void BackToChoice()
    {
        selectionMode = SelectionMode.ChooseEntry;
        foreach (var control in (UIElement[])[buttonAttack.GetUIButton()!, buttonMap.GetUIButton()!, uiElementMapPin])
            control.SetDrawn(true);
        ShowEnemyButtons(true);
    }

    void Launch()
    {
        if (IsPvP)
            MenuMode_Helpers.StartProceedPVPMission(Tunables.MissionUID_pvpEnemy, OrBackToChoice(OnPvPStarted));
        else if (RBaseManager.Instance.AttackingRBase)
            MenuMode_Helpers.StartRBaseMission(
                (error, fail) => OrBackToChoice(fail ? OnRBaseTimedOut : StartMission)(error));
        else if (MissionManager.ActiveMissionInstance is { IsRaidType: true, MissionData: { } raid } prepared)
            LaunchRaid(raid, prepared);
        else
            LaunchPvE();
    }

    void OnPvPStarted()
    {
        // Time spent choosing beyond the allowance is taken off the attack.
        PVPManager.Instance.StartPVPAttackTimer(Math.Min(0, Tunables.PvpChooseAttackTime - SecondsChoosing));
        StartMission();
    }

    void OnRBaseTimedOut() => TellAndLeave("RBaseAttackTimeOut");

    void LaunchRaid(MetaMissionData raid, MissionInstance prepared) => MenuMode_Helpers.SendBehindWait(
        OrBackToChoice(() =>
        {
            if (HasRaidChanged(raid, prepared))
            {
                TellAndLeave("RaidMissionChange");
                return;
            }

            MissionManager.MeetBoss(prepared, raid.Stages[prepared.MissionStageIndex]);
            LaunchPvE();
        }),
        done => Profile.RequestMissionData([raid.Hash], done));

    void LaunchPvE() => MenuMode_Helpers.StartPVEMission(missionUID, OrBackToChoice(OnPvEAnswered));

    void OnPvEAnswered()
    {
        // A refusal is no error. It comes when the day's island has just closed; tests of a base ask nobody. And a new Town
        // Hut may have opened the next stage while the player looked at this one.
        if (MissionManager.ActiveMissionInstance is { IsBaseTestMission: false } mission
            && (Profile.ProceedPlayMission is not { GoodToGo: true }
                || Profile.GetMissionStatOrBlank(missionUID).Stage != mission.MissionStageIndex))
        {
            TellAndLeave("MissionClosed");
            return;
        }

        StartMission();
    }

    void StartMission() => MenuMode_Helpers.SendBehindWait(
        OrBackToChoice(() =>
        {
            ReturnToLadder();
            PVPManager.Instance.EnablePVPHeartbeat(false);
            GetIslandCards()?.SetAssetLOD(1);
            MissionManager.Instance.FinalizeMission();
            TutorialEventManager.Instance.CheckConsumeMissionTutorials();
            MenuController.TransitionToMode(MenuModes.Exit);
        }),
        done => PVPManager.Instance.TryUpdatePVPHeartbeat(Tunables.PveAttackTime, done));

    /// <summary>
    /// The map opens at the ladder again, unless the hand will lead there for another island, whose popup would lie under
    /// the ladder's. After any other raid, what the map still had to show is out of place.
    /// </summary>
    static void ReturnToLadder() => MenuMode_Archipelago.ReturnTo(
        MissionManager.Instance.FindMission(missionUID) is { IsModeLadder: true }
        && (UITutorialArrowHelpers.GetFocusOn_ArchipelagoMissions() ?? missionUID) == missionUID
            ? new Destination.Island(missionUID)
            : null);

    void TellAndLeave(string reason) => MenuMode_Helpers.ShowNotice(
        $"ISLANDINSPECTOR_{reason}_Title", $"ISLANDINSPECTOR_{reason}_Message", $"ISLANDINSPECTOR_{reason}_ButtonText",
        () => HandleClickMapButton(forceCloseGenericDialog: false));

    void OnAndroidBackButton()
    {
        if (selectionMode == SelectionMode.ViewPlayerBase)
            MenuController.TransitionToPreviousMode();
        else
            HandleClickMapButton(forceCloseGenericDialog: true);
    }

    void HandleClickMapButton(bool forceCloseGenericDialog)
    {
        if (forceCloseGenericDialog)
            ModalGenericDialog.ForceCloseDialog();

        Leave(GetReturnMode());
    }

    static void Leave(MenuModes destination)
    {
        ModalLeftStripDialog.AutoShowChatTab = ChatWindow.ActiveTab.None; // this is no way back to the chat
        MenuController.ResetModeStack();
        MenuController.TransitionToMode(destination);
    }

    /// <summary>The player has turned back, by whatever button.</summary>
    void CallOff()
    {
        missionIsOff = true;
        if (RBaseManager.Instance.AttackingRBase)
            releaseEnemy = Profile.RequestRBaseAttackExit;
        else if (PVPManager.Instance.PVPSessionValid)
            releaseEnemy = Profile.RequestPvPAttackExit;
        PVPManager.Instance.ClosePVPSession();
        RBaseManager.Instance.ClearRBaseAttack();
        MissionManager.Instance.ReleasePvPEntryMode();
    }

    Steps Exit_Async(Action done)
    {
        var seats = new ServerWait();
        squadInfoPanel.SaveSeats(seats.Done + MenuMode_Helpers.OrShowError(null));
        yield return seats;
        if (releaseEnemy != null)
        {
            var reply = new ServerWait();
            releaseEnemy(reply.Done);
            yield return reply;
            if (reply.Failed)
                ServerErrorHandler.ProcessServerError();
        }

        done();
    }
}
