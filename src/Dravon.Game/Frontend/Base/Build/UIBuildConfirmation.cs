/*
 * Runs the confirm and cancel buttons for a building that so far exists only as a fake card and a
 * preview in its grid cell. A confirm goes through the checks, and where needed a dialog, to
 * DoBuild, which asks the server; on success BecomeReal ties the preview to the bought card. A
 * cancel destroys the preview and restores the ground. Both ways end in Dismiss, which clears
 * Instance, the handlers and the fake card and unlocks the selection. The placeholder is looked up
 * afresh at each step, since it can vanish while a dialog or request is open.
 */
namespace Dravon;

/// <summary>The two buttons over a building that is not bought yet. Whatever takes them away cancels it.</summary>
public sealed class UIBuildConfirmation : Script
{
    const float FadeSeconds = 0.33f;

    readonly XUIButtonSet buttons = new();

    XUIButton buttonOK = null!, buttonCancel = null!;
    /// <summary>
    /// True from sending the request until its answer. Meanwhile further confirms and the back
    /// button are ignored.
    /// </summary>
    bool processingBuildRequest;

    /// <summary>
    /// Set when the buttons are enabled and cleared by Dismiss, not by the end of the fade. The
    /// static methods therefore do nothing once the placement is settled, though the buttons may
    /// still be visible.
    /// </summary>
    static UIBuildConfirmation? Instance { get; set; }

    static ProfileManager Profile => ProfileManager.Instance;

    /// <summary>The card of the building that is being placed; null while none is.</summary>
    static MetaCard? Placeholder => Profile.GetCards().Find(card => card.IsFakeCard());

    protected override void OnCreated()
    {
        const XUIButton.StateType Look = XUIButton.StateType.AnimateMultiImageBrightness;
        buttonOK = buttons.Bind(Host, "Button:OK", _ => OnBuildConfirm(), Look);
        // A tap on OK while SetOKButtonState has it disabled explains that there is no room,
        // instead of doing nothing.
        buttonOK.SetDisabledEventHandler(UIBuildDialogBase.TellNoRoom);
        buttonCancel = buttons.Bind(Host, "Button:Cancel", _ => OnBuildCancel(), Look);
    }

    protected override void OnEnabled()
    {
        processingBuildRequest = false;
        buttons.InstallEventHandlers();
        Host.GetOrAdd<UIFader>().BeginFade(EasingFunctions.EaseType.BackEaseOut, 0, 1, FadeSeconds, delay: 0, refresh: true);
        Instance = this;
        // Popped before it is pushed, so that enabling again does not leave the same handler on
        // the stack twice.
        MenuController.Instance.PopBackButtonDelegate(OnAndroidBackButton);
        MenuController.Instance.PushBackButtonDelegate(OnAndroidBackButton);
    }

    protected override void OnDisabled()
    {
        // One that was only fading out has nothing to do with a building placed since.
        if (!GameLoop.Quitting && Instance == this)
            OnBuildCancel();
    }

    public static bool IsShowing() => Instance != null;

    public static UIButton? GetOKButton() => Instance.Alive?.buttonOK.GetUIButton();

    public static UIButton? GetCancelButton() => Instance.Alive?.buttonCancel.GetUIButton();

    public static void SetOKButtonState(bool enabled) => Instance.Alive?.buttonOK.EnableButton(enabled);

    /// <summary>Takes away the building that waits to be confirmed, if there is one.</summary>
    public static void CancelPlacement() => Instance.Alive?.OnBuildCancel();

    static void OnAndroidBackButton()
    {
        if (Instance.Alive?.processingBuildRequest == false)
            CancelPlacement();
    }

    /// <summary>
    /// Returns silently while a request runs, when no placeholder is left, or while the building
    /// still carries a BuildingRelocator.
    /// </summary>
    void OnBuildConfirm()
    {
        if (processingBuildRequest || BuildingCardDefinition.Definition(Placeholder) is not { } building
            || LevelBuilder.Instance.GetGridCell(Placeholder!).Alive?.BuildingObj.Alive?.Get<BuildingRelocator>() != null)
            return;

        // Builders are checked before anything else: with none free, CanBuild is not even asked,
        // and the player hears of the builders before any lack of funds.
        switch (Profile.BuildersAvailable() < 1 ? ResourceErrorType.InsufficientBuilders : building.CanBuild())
        {
            // Has to stand before the plain None case, which would otherwise match first and spend
            // gems without the check. A cost without gems, or with 0 of them, falls through to
            // that case.
            case ResourceErrorType.None when building.GetBuildCost().Find(IsGems) is { Amount: > 0 } gems:
                XUIPurchaseButton.CheckPurchaseIsValid(gems, buttonOK.GetUIButton()!, _ => DoBuild());
                break;
            case ResourceErrorType.None:
                DoBuild();
                break;
            case ResourceErrorType.InsufficientBuilders:
                // Goes back through OnBuildConfirm rather than straight to DoBuild, because with a
                // builder found the funds are still unchecked.
                UIBuildersDialog.Show(insufficientBuilders: true, _ => OnBuildConfirm(), _ => OnBuildCancel());
                break;
            case ResourceErrorType.InsufficientFunds:
                Audio.Post("Hud/InsufficientFunds");
                ModalPurchaseResourceDialog.OfferShortfall(building.GetBuildCost, _ => DoBuild(), _ => OnBuildCancel());
                break;
            case var why:
                Log.Error($"CANNOT BUILD : {why}");
                break;
        }
    }

    static bool IsGems(CommodityAmount cost) => cost.Commodity == Commodities.Gem;

    /// <summary>
    /// Looks everything up again, because a dialog may have been open since the checks and the
    /// placement cancelled behind it.
    /// </summary>
    void DoBuild()
    {
        if (Placeholder is not { } placeholder || BuildingCardDefinition.Definition(placeholder) is not { } building
            || LevelBuilder.Instance.GetGridCell(placeholder).Alive is not { } cell)
            return;

        // The selection stays locked until the building is real: after a failure it can still be moved or cancelled.
        processingBuildRequest = true;
        UIHelper.ShowServerWaitDialog();
        // Has to precede the request, as the answer searches NewCards for the building that was
        // bought.
        Profile.SnapshotCards();
        Profile.RequestStartBuilding(building.BaseID!, cell.Column, cell.Row, angle: 0, error =>
        {
            processingBuildRequest = false;
            UIHelper.DismissServerWaitDialog();
            // An answer without a new building card is treated like an error. The placeholder and
            // the buttons stay, so the player can try again or cancel.
            if (error || Profile.NewCards.Find(card => card.Type == CardTypes.Building) is not { } bought)
                ServerErrorHandler.ProcessServerError();
            else if (cell != null && cell.BuildingObj != null)
                BecomeReal(bought, cell, building);
        });
    }

    void BecomeReal(MetaCard card, GridCell cell, BuildingCardDefinition definition)
    {
        var (view, building) = (UIGame.Instance, cell.BuildingObj!);
        view.ShowLayout(false, fade: true);
        // Clears Instance, so that disabling the buttons from here on no longer counts as a
        // cancel. It also removes the fake card before the real one is selected.
        Dismiss();
        Destroy(building.Get<UICanvasDrawer>());

        cell.BuildingController.Alive?.LinkToCard(card);
        building.Get<ResourceItem>().Alive?.LinkToCard(card);
        cell.RefreshGroundUnderBuilding(card.GridA, buildingToBeRemoved: false);
        // Read before the height is baked, because the building is afterwards moved back by this
        // preview offset: at (0, 2, 0) over ground at (0, 2, 0) it ends at (0, 0, 0).
        var previewed = cell.GetGroundLocalPosition();
        cell.BakeGroundHeight();
        building.Transform.LocalPosition -= previewed;
        UIGame.BeginConstruction(cell, card);

        // Walls come in rows: the next one is wanted more than this one's panel.
        view.UpdateSelectedCard(card);
        if (definition.BuildingSubType == BuildingCardDefinition.BuildingSubTypeWall)
            return;

        view.ShowLayout(true, fade: true);
        UIContextPanel.Show();
    }

    /// <summary>
    /// Without a placeholder or its cell only Dismiss runs, so a repeated cancel does no harm to
    /// the island.
    /// </summary>
    void OnBuildCancel()
    {
        if (Placeholder is { } placeholder && LevelBuilder.Instance.GetGridCell(placeholder).Alive is { } cell)
        {
            var island = MapEditorManager.Instance.EditorIslandCards(refresh: true);
            List<GridCell> footprint = [];
            // Called for the footprint that it fills in; the verdict is ignored. The list is
            // gathered while the building still stands, and afterwards tells which cells to
            // restore.
            cell.IsLayoutValid(cell, island, footprint);
            UIGame.Instance.Alive?.HideSelection();
            cell.DestroyBuilding(island, fx: false);
            // Sets each covered cell's temporary height to its own ground height, which undoes the
            // levelling shown under the preview.
            foreach (var covered in footprint)
                covered.SetGroundHeightTemporary(covered.GetGroundHeight());
            Audio.Post("Hud/InsufficientFunds");
        }

        Dismiss();
    }

    /// <summary>The placeholder's card goes, and the buttons take no more taps while they fade.</summary>
    void Dismiss()
    {
        Instance = null;
        // Uses CachedInstance with a check for Alive, since this is also reached from OnDisabled,
        // when the controller may already be gone.
        MenuController.CachedInstance.Alive?.PopBackButtonDelegate(OnAndroidBackButton);
        buttons.RemoveEventHandlers();
        // The cards are marked dirty only if a fake one was really removed, so a dismissal that
        // changes nothing causes no refresh.
        if (Profile.GetCards().RemoveAll(card => card.IsFakeCard()) > 0)
            Profile.CardsDirty = true;
        CardDefinitionManager.Instance.InitialiseFakeCard();
        UIGame.Instance.Alive?.LockSelection = false;
    }
}
