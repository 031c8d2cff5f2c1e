/*
 * Runs one visit to the screen: Begin clears the per-visit flags, hooks up the controls and starts
 * the coroutine that builds the island, Update polls the entered base, the footer and the pier
 * selection, and End unhooks what Begin set up. The map button, a confirmed spin and the loss of
 * the base share one way out, OnClickMapButton. Exit_Async then settles with the server, choosing
 * between sending edits, spinning the base away and plainly exiting it. A test attack takes
 * another path, ExitToMission_Async, which sends the edits itself before the squad builder opens.
 */
using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>The screen on which a captured resource base is arranged, tested or given up.</summary>
/// <remarks>The base has been entered before it begins. Edits are queued, and sent when it is left.</remarks>
public sealed partial class MenuMode_RBaseEditor : MenuMode_EditorBase
{
    const string PreferenceKeyMPV = "UIRBaseEditor_MapPinsVisible";
    const float FooterOffset = 320;

    /// <summary>
    /// Kept as a delegate so that it can serve both as a server callback and as a direct call with
    /// a finished result; false does nothing.
    /// </summary>
    static readonly ServerResponseDel ShowFailure = error =>
    {
        if (error)
            ServerErrorHandler.ProcessServerError();
    };

    readonly XUIButtonSet buttons = new();
    readonly SquadInfoPanel squadInfoPanel = new();

    /// <summary>The squad and the buttons make way for the context panel.</summary>
    readonly Slide footerSlide = new(FooterOffset, EaseType.CircEaseOut, EaseType.CircEaseOut);

    /// <summary>
    /// Both are null until Awake fills them in, whatever their types say.
    /// </summary>
    UIElement footer = null!;
    MapPinSwitch mapPins = null!;
    /// <summary>
    /// The pier whose route is shown: the one picked last, or pier 1 by default. It stays set when
    /// the player's selection is cleared.
    /// </summary>
    UIIndexer? selectedPier;
    /// <summary>
    /// islandReady holds back the transition in, the pier selection and the check for a lost base.
    /// spinRBaseOnExit carries the player's confirmation from SpinRBase to Exit_Async.
    /// </summary>
    bool islandReady, spinRBaseOnExit, madeSelection;

    /// <summary>The island is on show, and nothing on it is falling into place any more.</summary>
    bool presented;

    static RBaseManager Bases => RBaseManager.Instance;

    static LevelBuilder Builder => LevelBuilder.Instance;

    /// <summary>False if another captain has taken the base back while the game was minimised.</summary>
    static bool IslandOwned => Bases.EnteredRBaseCard?.OwnRBase() == true;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        BindScene();
        const XUIButton.StateType Look = XUIButton.StateType.AnimateImageBrightness;
        buttons.Add(new XUIButton(ButtonMap, _ => OnClickMapButton(), Look));
        buttons.Add(new XUIButton(ButtonAttack, _ => OnClickAttackButton(), Look));
        buttons.Add(new XUIButton(ButtonSpinRBase, _ => OnClickSpinRBase(), XUIButton.StateType.AnimateBorderColours, true));
        mapPins = new(UiElementMapPin!, buttons, PreferenceKeyMPV);
        footer = RbaseInfoRoot!.Host.Need<UIElement>("Grid: Footer");
    }

    /// <summary>
    /// The flags are cleared before anything else, so that a spin confirmed on an earlier visit
    /// cannot give up this base.
    /// </summary>
    public override void Begin(MenuController menu, int previousMode)
    {
        (islandReady, presented, spinRBaseOnExit) = (false, false, false);
        base.Begin(menu, previousMode);
        UIContextPanel.Hide(showBottomStrip: false);
        ReleasePierSelection();
        MapEditorManager.Instance.SetMapEditorEnabled(true);
        DravonGameController.Instance.SetMode(DravonGameController.GameMode.Editor);

        // End must hand the screen back with this same handler.
        TakeOverScreen(OnClickMapButton);
        buttons.InstallEventHandlers();
        ShowLayoutEditor(false);
        ShowRBaseEditor(true);
        ShowProduction();
        mapPins.ShowAsLeft();
        squadInfoPanel.Bind(EditorUIRoot!);
        // With an empty barrack list the default entry has no card, and the panel is given null.
        squadInfoPanel.Show(BarrackCardDefinition.BuildBarrackList().FirstOrDefault().Card?.IID);
        MenuController.ForceUIRootUpdate(ModeScene);

        Bases.ForceBindRBaseTheme();
        // ConsumeCapture runs at once, as an argument, while the island is built over later steps.
        // Update therefore has to cope with an island that is not there yet.
        menu.StartCoroutine(CreateIslandAndShow_Async(showUpgrades: ConsumeCapture()));
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        if (!Bases.EnteredRBase)
            return;

        Bases.UpdateEnteredRBase(force: false, ShowFailure);
        // A missing card counts as not owned. The transition test keeps this from asking again in
        // each step while the screen is already leaving, and an open dialog is left to finish
        // first.
        if (islandReady && !IslandOwned && !TransitionOutActive && !UIRoot.IsModalActive())
            OnClickMapButton();
        // Footer and context panel must be in opposite states, so equal ones start a slide. If the
        // panel opens while the footer shows, true == true sends the footer out.
        if (footerSlide.IsShowing == UIContextPanel.IsShowing())
            footerSlide.Begin(!footerSlide.IsShowing);
        footerSlide.Advance(footer);

        if (islandReady)
            UpdatePierSelection();
        // The order matters: the moved building's locations are only looked at once a move is
        // reported.
        if (IslandManager.Instance.BuildingMoved() && mapPins.MapPinsVisible && MoveTouchedRoute())
            SelectRoute();
    }

    public override void End(MenuController menu, int nextMode)
    {
        ReleasePierSelection();
        HandBackScreen(OnClickMapButton);
        squadInfoPanel.CleanUp();
        buttons.RemoveEventHandlers();
    }

    public override void ProcessExit_Async(Action done) => MenuController.Instance.StartCoroutine(Exit_Async(done));

    public override bool ModeUsesBottomStrip() => false;

    public void OnPathReshuffle() => mapPins.RenewPins();

    protected override bool CanBeginTransitionIn() => islandReady;

    static void OnClickMapButton()
    {
        MenuController.ResetModeStack();
        MenuController.TransitionToMode(MenuModes.Archipelago);
    }

    static void OnClickAttackButton() =>
        MenuController.Instance.StartCoroutine(ExitToMission_Async(MetaConstsManager.MetaConsts.MissionUID_rBaseTest));

    /// <summary>
    /// Heartbeat first, then the queued edits, and only then the squad builder. A failure of either
    /// shows the error and leaves the player on this screen.
    /// </summary>
    static Steps ExitToMission_Async(string missionUID)
    {
        UIHelper.ShowServerWaitDialog();
        var sent = new ServerWait();
        PVPManager.Instance.TryUpdatePVPHeartbeat(MetaConstsManager.MetaConsts.PveAttackTime, sent.Done);
        yield return sent;

        // The variable now holds a new wait, so the checks below read the outcome of the last
        // request made: the heartbeat if that failed, otherwise the edits.
        if (!sent.Failed)
            yield return Wait.For(FlushEdits(layout: 0, sent = new ServerWait()));

        UIHelper.DismissServerWaitDialog();
        ShowFailure(sent.Failed);
        if (sent.Failed)
            yield break;

        // The raid is built from the peek, which still shows the base as it was entered.
        ProfileManager.Instance.ProfilePeek!.Cards = [.. Bases.RBaseIslandCards!.AllCards()];
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(missionUID);
    }

    /// <summary>
    /// Both ends of the move count, since a building can open the route by leaving it or block it
    /// by arriving. Without a route the answer is false.
    /// </summary>
    static bool MoveTouchedRoute()
    {
        var (start, end) = IslandManager.Instance.MovedBuildingLocations;
        var card = Bases.RBaseIslandCards?.Card(IslandManager.Instance.MovedBuildingID);
        var definition = BuildingCardDefinition.Definition(card);
        return Builder.Route is { } route
            && (route.IsBuildingLocationOnRoute(start, card, definition) || route.IsBuildingLocationOnRoute(end, card, definition));
    }

    /// <summary>
    /// Only the last production rate is shown. No cards or no rates give a null commodity, which
    /// hides the border. MathF.Round takes halves to the even number, so 2.5 becomes 2.
    /// </summary>
    void ShowProduction()
    {
        var (commodity, rate) = (Bases.RBaseIslandCards?.ProductionRates() ?? []).LastOrDefault();
        RbaseInfoRoot!.Host.Need<UIElement>("Border: Production").SetShown(commodity != null);
        if (commodity != null)
            CommodityProduction!.SetGain(new(commodity, (int)MathF.Round(rate)));
    }

    void ReleasePierSelection() => (selectedPier, madeSelection) = (null, false);

    /// <summary>The first pier's route counts until the player picks one. Only a picked pier of their own flashes.</summary>
    void UpdatePierSelection()
    {
        var (picked, before) = (UIGame.Instance.SelectedPier, selectedPier);
        if (picked != null)
            (selectedPier, madeSelection) = (picked, true);
        else if (selectedPier == null)
            selectedPier = Array.Find(QuadrantRoot!.AllBelow<UIIndexer>(), pier => pier.PierNumberUI == 1);

        // Comparing with the pier from before the choice catches a new pick and the first default
        // alike, so the route is selected once per change and not in each step.
        if (selectedPier != before)
        {
            before.Alive?.Flash(false);
            SelectRoute();
        }

        // On an owned base the default pier stays dark until a pick; on one that is not owned it
        // flashes as well. Ownership can change between steps, so this is set anew each time.
        selectedPier.Alive?.Flash(madeSelection || !IslandOwned);
    }

    void SelectRoute()
    {
        if (selectedPier == null)
            return;

        Builder.Route?.SelectPierRoute(selectedPier.PierID, Bases.RBaseIslandCards);
        if (presented)
            mapPins.RenewPins();
    }

    void OnClickSpinRBase() => MenuMode_Helpers.AskToConfirm(
        "RBase_OwnerSpin_Title", "RBase_OwnerSpin_Message", "RBase_OwnerSpin_ButtonText", "RBase_OwnerSpin_ButtonText2",
        SpinRBase, grave: true);

    /// <summary>
    /// Nothing is sent here. The flag must be set before leaving, because Exit_Async reads it to
    /// choose the spin.
    /// </summary>
    void SpinRBase()
    {
        spinRBaseOnExit = true;
        OnClickMapButton();
    }

    Steps Exit_Async(Action done)
    {
        var (edits, left) = (new ServerWait(), new ServerWait());
        // Edits to a base that is being given up, or is already lost, are not sent.
        if (!spinRBaseOnExit && IslandOwned)
            yield return Wait.For(FlushEdits(layout: 0, edits));

        if (spinRBaseOnExit)
            Bases.SpinAndExitRBase(left.Done);
        else if (MissionManager.ActiveMissionInstance == null)
            Bases.ExitRBase(left.Done);
        else
            left.Done(false); // a test attack needs the base, and comes back to it

        // After a failure the queue may stand still, so the exit is sent but not waited for.
        if (!edits.Failed)
            yield return left;

        // One report covers both requests, and done is called after a failure too, so that the
        // exit always completes.
        ShowFailure(edits.Failed || left.Failed);
        done();
    }
}
