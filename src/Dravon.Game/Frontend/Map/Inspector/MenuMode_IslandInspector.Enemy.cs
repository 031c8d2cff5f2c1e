namespace Dravon;

// What only raids on players and on resource bases have: another opponent for a price, and a countdown.
public sealed partial class MenuMode_IslandInspector
{
    const int FinalCountdownSeconds = 3, NothingShown = int.MinValue;

    readonly XUIPurchaseButton buttonNewEnemy = new();
    XUIButton buttonSpinRBase = null!;
    UIElement newEnemyBackground = null!;
    UITextBlock textblockTimeLeft = null!;
    TimelineController finalCountdownController = null!;
    bool pvpTimerValid;

    /// <summary>By <see cref="Clock.Real"/>: setting the machine's clock neither shortens the choice nor ends it.</summary>
    double switchEnemyTimeStart;

    CardsWatch pricedCards;
    int shownTimeLeft;

    /// <summary>Seconds; null for a base that cannot be spun at all.</summary>
    int? shownSpinWait;

    /// <summary>Whole seconds for which the island has been on show.</summary>
    int SecondsChoosing => (int)(Clock.Real - switchEnemyTimeStart);

    /// <summary>False once the squad sets out, and while another island or another screen comes.</summary>
    bool CanReplaceIsland => selectionMode == SelectionMode.ChooseEntry && IslandValid && !TransitionOutActive;

    void BindEnemyButtons()
    {
        buttonNewEnemy.Bind(uiScene.Need<UIButton>("Button: NewEnemy"), OnClickNewEnemy);
        buttons.Add(buttonNewEnemy.GetButton());
        newEnemyBackground = uiScene.Need<UIElement>("NewEnemyBackground");
        buttonSpinRBase = buttons.Bind(uiScene, "Button: SpinRBase", OnClickSpinRBase);
        textblockTimeLeft = uiScene.Need<UITextBlock>("TextBlock: TimeLeft");
        finalCountdownController = uiScene.Need<TimelineController>("Timeline:FinalCountdown");
    }

    void ShowEnemyButtons(bool shown)
    {
        newEnemyBackground.SetShown(shown && IsPvP);
        textblockTimeLeft.SetShown(shown && IsPvP);
        buttonSpinRBase.GetUIButton()!.SetShown(shown && RBaseManager.Instance.AttackingRBase);
        (pricedCards, shownSpinWait) = (default, NothingShown);
        if (shown)
            ResetEnemySwitchTimer(); // the launch still asks how long the choice took
    }

    void ResetEnemySwitchTimer()
    {
        (switchEnemyTimeStart, pvpTimerValid, shownTimeLeft) = (Clock.Real, true, NothingShown);
        Press.Renew(buttonNewEnemy.GetButton().GetUIButton()); // the island that it replaces has not been seen yet
        buttonNewEnemy.EnableButton(true, autoColourText: false);
    }

    void UpdateEnemyButtons()
    {
        if (RBaseManager.Instance.AttackingRBase)
            UpdateRBaseSpin();
        if (!IsPvP)
            return;

        // Whoever is choosing a squad, answering a question or in another window does not see it run out. What the launch
        // takes counts.
        var choosing = selectionMode == SelectionMode.ChooseEntry;
        if (Window.Asking || (choosing && (Window.InBackground || squadSelectPanel.IsOpen || UIRoot.IsModalActive())))
            switchEnemyTimeStart += Clock.UnscaledDelta;
        if (!choosing)
            return;

        UpdateNewEnemyCost();
        UpdateTimer();
    }

    void UpdateNewEnemyCost()
    {
        if (pricedCards.Changes())
            buttonNewEnemy.PopulateForCommodity(
                MenuMode_Helpers.GetPVPAttackCost(), TextManager.Msg("ISLANDINSPECTOR_NewEnemy"));
    }

    void UpdateTimer()
    {
        textblockTimeLeft.SetDrawn(pvpTimerValid);
        var remaining = Tunables.PvpChooseAttackTime - SecondsChoosing;
        if (!pvpTimerValid)
            return;

        if (remaining != shownTimeLeft)
            ShowTimeLeft(shownTimeLeft = remaining);

        if (remaining == 0)
            squadInfoPanel.LeaveEmptyBank();

        if (remaining == 0 && squadInfoPanel.GetAreRequirementsMet())
            SetSelectionMode(SelectionMode.ChoosePath);
        else if (remaining <= 0)
            HandleClickMapButton(forceCloseGenericDialog: true);
    }

    void ShowTimeLeft(int seconds)
    {
        var final = seconds <= FinalCountdownSeconds;
        textblockTimeLeft.Text = TextManager.Msg("ISLANDINSPECTOR_PickEnemyTimer", ("<VALUE>", Math.Max(seconds, 0)));
        textblockTimeLeft.FontColour = final ? MenuMode_Helpers.ColourLoss : Colour.White;
        var range = final ? "Play" : "Rest";
        if (finalCountdownController.ActiveRange?.Identifier != range)
            finalCountdownController.PlayRange(range);
    }

    void UpdateRBaseSpin()
    {
        int? wait = RBaseManager.Instance.AttackingRBaseCard?.TimeStamps is [{ } stamp, ..]
            ? Math.Max(0, Tunables.RbaseSpinFrequency - (int)stamp.SpanFromServer().TotalSeconds)
            : null;
        if (wait == shownSpinWait)
            return;

        shownSpinWait = wait;
        buttonSpinRBase.EnableButton(wait == 0);
        buttonSpinRBase.SetText(wait is > 0 and var seconds
            ? TextManager.Msg("RBase_Spin_Wait", ("<TIME>", MenuMode_Helpers.FormatCountdown(seconds)))
            : TextManager.Msg("RBase_Spin"));
        buttonSpinRBase.GetUITextBlock().Alive?.FontColour = Colour.White; // the wait is there to be read
    }

    void OnClickNewEnemy(UIControl control)
    {
        if (!CanReplaceIsland || !IsPvP)
            return;

        buttonNewEnemy.EnableButton(false, autoColourText: false);
        MenuController.Instance.StartCoroutine(NewPVPEnemy_Async());
    }

    void OnClickSpinRBase(UIControl control)
    {
        if (!CanReplaceIsland)
            return;

        buttonSpinRBase.GetUIButton()!.SetDrawn(false);
        MenuController.Instance.StartCoroutine(SpinRBase_Async());
    }

    /// <returns>Holds until the clouds have closed.</returns>
    Wait CoverIsland()
    {
        (pvpTimerValid, IslandValid) = (false, false);
        UpdateBuildingStatDisplayOnSelection(null);
        UIHelper.ShowServerWaitDialog(0);
        return CloudWipeInvoke(inRange: true);
    }

    Steps NewPVPEnemy_Async()
    {
        var (pvp, search) = (PVPManager.Instance, new ServerWait());
        yield return CoverIsland();
        DeregisterPiers();
        IslandManager.Instance.DisableUIIsland();
        pvp.NewPVPEnemy(search.Done);
        yield return search;
        UIHelper.DismissServerWaitDialog();

        if (!search.Failed && pvp.PVPSessionValid)
        {
            CreateIsland(pvp.PVPSessionContext!.IslandCards!);
            playerInfoPanel.Show(null, pvp.PVPSessionContext.ProfilePeek!, -1);
        }
        else if (pvp.FailedToFindEnemy)
        {
            MenuMode_Helpers.ShowNotice(
                "PVP_Title_NoEnemy", "PVP_Body_NoEnemy", "PVP_Btn_NoEnemy", () => Leave(MenuModes.MainMenu));
        }
        else
        {
            LeaveAfterError();
        }
    }

    Steps SpinRBase_Async()
    {
        var bases = RBaseManager.Instance;
        (bool Error, bool Fail)? outcome = null;
        var clouds = CoverIsland();
        bases.SpinForRBaseEnemy((error, fail) => outcome = (error, fail));
        yield return clouds;
        yield return Wait.While(() => outcome == null);
        UIHelper.DismissServerWaitDialog();

        if (outcome is (false, false) && bases.RBaseIslandCards is { } island && bases.AttackingRBaseCard is { } card)
        {
            ReleaseIsland();
            MissionManager.Instance.RefreshMissionInstance(island, applyRouteFiltering: false);
            CreateIsland(island);
            playerInfoPanel.Show(card, -1);
            buttonSpinRBase.GetUIButton()!.SetDrawn(true);
        }
        else if (outcome is (false, true))
        {
            var why = bases.AttackingRBaseCard?.OwnRBase() == true ? "SpinFailNew" : "SpinFail";
            MenuMode_Helpers.ShowNotice($"RBase_Title_{why}", $"RBase_Body_{why}", $"RBase_Btn_{why}", () =>
            {
                bases.ClearRBaseAttack();
                Leave(MenuModes.Archipelago);
            });
        }
        else
        {
            LeaveAfterError();
        }
    }

    /// <summary>There is no island left to uncover.</summary>
    void LeaveAfterError()
    {
        HandleClickMapButton(forceCloseGenericDialog: false);
        ServerErrorHandler.ProcessServerError();
    }
}
