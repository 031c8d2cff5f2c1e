namespace Dravon;

/// <summary>The way from any attack button to the island: it checks the squad, and has the target prepared.</summary>
public static class SquadBuilderHelper
{
    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>Ignored while another attack is being prepared.</summary>
    /// <param name="rBaseFID">The resource base to attack.</param>
    /// <param name="remoteID">The player whose base is to be tried.</param>
    public static void TransitionToSquadBuilderOrStart(
        string missionUID, string rBaseFID = "", MetaID? remoteID = null, bool alreadyHavePVPEnemy = false)
    {
        var menu = MenuController.Instance;
        if (missionUID.Length > 0 && !menu.MissionStartInProgress)
            menu.StartCoroutine(
                TransitionToSquadBuilder_AsyncI(new(missionUID, rBaseFID, remoteID, alreadyHavePVPEnemy)));
    }

    /// <summary>Whether the player seats the squad. Until then the tutorial's squad goes.</summary>
    public static bool ShowSquadBuilder() => Profile.GetHQLevel() >= Tunables.MinLevelForSquadMode;

    public static bool CheckBarrackIsOkayForMission(string missionUID) =>
        BarrackCardDefinition.BuildBarrackList() is not [var (card, definition), ..]
        || CheckBarrackIsOkayForMission(missionUID, card, definition);

    /// <summary>
    /// The others pass the inspector. But the search for a rival is paid before that, and a test of an own resource base
    /// never comes there.
    /// </summary>
    /// <returns>False after the reason has been shown.</returns>
    public static bool CheckBarrackIsOkayForMission(
        string missionUID, MetaCard? barrackCard, BarrackCardDefinition? barrackCardDef)
    {
        if (!ShowSquadBuilder() || barrackCard == null || barrackCardDef == null
            || (missionUID != Tunables.MissionUID_rBaseTest && missionUID != Tunables.MissionUID_pvpEnemy))
            return true;

        var fault = BarrackCardDefinition.GetIsMaxRankExceeded(barrackCard, barrackCardDef) ? "MaxRankExceeded"
            : BarrackCardDefinition.GetIsEmpty(barrackCard, barrackCardDef) ? "Empty"
            : null;
        if (fault != null)
        {
            MenuMode_Helpers.ShowMessage(
                $"SQUAD_Builder_{fault}_Title", TextManager.Msg($"SQUAD_Builder_{fault}_Prompt"),
                $"SQUAD_Builder_{fault}_ButtonTextActionSquad", () => MenuController.TransitionToMode(MenuModes.Squad),
                null);
        }

        return fault == null;
    }

    /// <summary>The seats of all banks; <see cref="BarrackDraft.Nobody"/> for an empty one.</summary>
    public static List<MetaID> Seats(MetaCard barrack) =>
    [
        .. Enumerable.Range(0, SquadManager.BanksPerBarrack * SquadManager.CardsPerBank)
            .Select(seat => barrack.AssignedIIDs?.ElementAtOrDefault(seat))
            .Select(member => Profile.FindCard(member)?.IID ?? BarrackDraft.Nobody),
    ];

    /// <summary>While the tutorial asks for it, seats members until there are four.</summary>
    /// <param name="missionUID">
    /// If a lesson leads there, an empty boat is manned too: the hand insists on an attack that it could not make.
    /// </param>
    public static Steps AutoAddSquadMembers(MetaCard barracks, ServerResponseDel? del, string? missionUID = null)
    {
        var seats = Seats(barracks);
        var isLesson = missionUID != null && UITutorialArrowHelpers.GetFocusOn_ArchipelagoMissions() == missionUID;
        if (!Lesson.FillSquad.IsDue
            && !(isLesson && barracks.Value == 0 && seats.TrueForAll(seat => seat == BarrackDraft.Nobody)))
        {
            del?.Invoke(false);
            yield break;
        }

        var lacking = SquadManager.CardsPerBank - seats.Count(seat => seat != BarrackDraft.Nobody);
        var newcomers = Profile.SquadCards.Select(card => card.IID).Except(seats).Take(lacking).ToList();
        var reply = new ServerWait();
        if (newcomers.Count > 0)
        {
            newcomers.ForEach(member => seats[seats.IndexOf(BarrackDraft.Nobody)] = member);
            UIHelper.ShowServerWaitDialog();
            Profile.RequestAttachIIDs(barracks.IID, seats, reply.Done);
            yield return reply;
            UIHelper.DismissServerWaitDialog();
        }

        if (newcomers.Count >= lacking && !reply.Failed)
            Lesson.FillSquad.Learn();

        del?.Invoke(reply.Failed);
    }

    static Steps TransitionToSquadBuilder_AsyncI(Target target)
    {
        var (barrack, definition) = ShowSquadBuilder()
            ? BarrackCardDefinition.BuildBarrackList().FirstOrDefault()
            : (Profile.FindCard(SquadManager.DefaultBarracksID()), null);
        if (barrack == null)
        {
            Log.Error($"{target.MissionUID} cannot be attacked: the player has no barrack");
            yield break;
        }

        if (!CheckBarrackIsOkayForMission(target.MissionUID, barrack, definition))
            yield break;

        var menu = MenuController.Instance;
        var (error, fail) = (false, false);
        PVPManager.Instance.ClearErrors(); // whatever fails now has nothing to do with the last search for a rival
        menu.MissionStartInProgress = true;
        try
        {
            if (ShowSquadBuilder())
                yield return Wait.For(AutoAddSquadMembers(barrack, failed => error = failed, target.MissionUID));
            if (!error)
                yield return Wait.For(ProceedMission_Async(target, barrack.IID, (e, f) => (error, fail) = (e, f)));
        }
        finally
        {
            menu.MissionStartInProgress = false;
        }

        OnPrepared(target.MissionUID, error, fail);
    }

    static Steps ProceedMission_Async(Target target, MetaID barracksIID, RBaseManager.RBaseResponseDel del)
    {
        UIHelper.ShowServerWaitDialog();

        // Changes to the squad may still be on their way.
        while (ServerDataManager.Instance.RequestsInQueue > 0 || ServerErrorHandler.DialogOpen)
        {
            if (!ServerErrorHandler.DialogOpen && GameFlowController.ForceRestart)
            {
                del(true, false);
                yield break;
            }

            yield return Wait.Frame;
        }

        var reply = new ServerWait();
        if (target.MissionUID != Tunables.MissionUID_rBaseTest && Profile.FindCard(barracksIID) is { } barrack)
        {
            Profile.RequestUseBarracks2(barracksIID, BarrackCardDefinition.RaidingBank(barrack), reply.Done);
            yield return reply;
        }

        (bool Error, bool Fail)? outcome = reply.Failed ? (true, false) : null;
        if (outcome == null)
        {
            MissionManager.Instance.BarracksIID = barracksIID;
            Prepare(target, (error, fail) => outcome = (error, fail));
            yield return Wait.While(() => outcome == null);
        }

        UIHelper.DismissServerWaitDialog();
        del(outcome!.Value.Error, outcome.Value.Fail);
    }

    static void Prepare(Target target, RBaseManager.RBaseResponseDel del)
    {
        var (uid, pvp) = (target.MissionUID, PVPManager.Instance);
        ServerResponseDel done = error => del(error, false);
        if (uid == Tunables.MissionUID_pvpEnemy)
        {
            pvp.OpenPVPSession(Then(() =>
            {
                RestGoldNag();
                pvp.AlreadyHaveEnemy = target.AlreadyHavePVPEnemy; // opening the session has cleared it
                MenuMode_Helpers.ProceedPVPMission(done);
            }));
        }
        else if (uid == Tunables.MissionUID_rBaseEnemy)
        {
            PrepareResourceBase(target, del);
        }
        else if (uid == Tunables.MissionUID_remoteBaseTest)
        {
            Profile.RequestPeekProfile(
                target.RemoteID ?? MetaID.None, Then(() => MenuMode_Helpers.ProceedPVEMission(uid, done)));
        }
        else
        {
            RestGoldNag();
            MenuMode_Helpers.ProceedPVEMission(uid, done);
        }

        ServerResponseDel Then(Action next) => error =>
        {
            if (error)
                done(true);
            else
                next();
        };
    }

    static void PrepareResourceBase(Target target, RBaseManager.RBaseResponseDel del)
    {
        MetaCard? asItWas = null;
        asItWas = RBaseManager.Instance.AttackRBase(target.RBaseFID, ThemeManager.Instance.HintTheme(), (error, fail) =>
        {
            if (error || fail)
            {
                del(error, fail);
                return;
            }

            MenuMode_Helpers.ProceedPVEMission(target.MissionUID, failed =>
            {
                MissionManager.ActiveMissionInstance?.RBaseAttackCardClone = asItWas;
                del(failed, false);
            });
        });
    }

    static void RestGoldNag() => TutorialEventManager.Instance.MainMenuSinceGoldNag.Count = 0;

    static void OnPrepared(string missionUID, bool error, bool fail)
    {
        if (error && PVPManager.Instance.FailedToFindEnemy)
        {
            MenuMode_Helpers.ShowNotice("PVP_Title_NoEnemy", "PVP_Body_NoEnemy", "PVP_Btn_NoEnemy", OnNoEnemy);
        }
        else if (error)
        {
            ServerErrorHandler.ProcessServerError();
        }
        else if (fail)
        {
            var reason = ServerDataManager.Instance.GetErrorString() ?? "";
            var why = reason.Contains("regenerated", StringComparison.Ordinal) ? "FailAttackReGen" : "FailAttack";
            MenuMode_Helpers.ShowNotice($"RBASE_{why}_Title", $"RBASE_{why}_Body", $"RBase_{why}_Btn");
            ArchipelagoManager.Instance.OnArchipelagoChanged();
        }
        else if (MissionManager.ActiveMissionInstance is { IsRBaseTestMission: true })
        {
            MenuController.SetMode(MenuModes.Exit);
        }
        else
        {
            MenuMode_IslandInspector.SetMissionUID(missionUID);
            MenuController.TransitionToMode(MenuModes.IslandInspector);
        }
    }

    static void OnNoEnemy()
    {
        var origin = MissionManager.PvPEntryMode == MenuModes.MainMenu ? MenuModes.MainMenu : MenuModes.Archipelago;
        MissionManager.Instance.ReleasePvPEntryMode();
        if (MenuController.GetMode() != origin)
        {
            MenuController.ResetModeStack();
            MenuController.TransitionToMode(origin);
        }

        PVPManager.Instance.ClosePVPSession();
    }

    sealed record Target(string MissionUID, string RBaseFID, MetaID? RemoteID, bool AlreadyHavePVPEnemy);
}
