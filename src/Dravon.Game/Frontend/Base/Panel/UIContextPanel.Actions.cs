using SpecialType = Dravon.XUIGroupedCardList.UICardGroup.SpecialType;

namespace Dravon;

// What the panel's buttons do.
public sealed partial class UIContextPanel
{
    bool rotateInFlight;

    static LevelBuilder Builder => LevelBuilder.Instance;

    void OnCollect(MetaCard card)
    {
        LabelOf(card).Alive?.InvokeCollect();
        buttonCollect.DisableButton();
    }

    void OnFinishNow(MetaCard card) => XUIPurchaseButton.CheckPurchaseIsValid(
        CommodityAmount.Gems(card.GetFinishCost()), buttonFinishNow.GetUIButton()!,
        _ => BuildingOrders.Finish(card.IID, UIGame.Instance.HideSelection),
        asksSooner: true);

    static void OnFinishTroop(MetaCard school)
    {
        if (!school.GetContentUnderResearch(out var id) || Profile.FindCard(id) is not { } research)
            return;

        var name = AttributeCardDefinition.GetCardName(FriendlyIDs.Base(research.FID));
        BuildingOrders.Prompt(
            TextManager.Msg("TROOPS_Info_FinishUpgrade_Title"),
            TextManager.Msg("TROOPS_Info_FinishUpgrade_Prompt", ("<NAME>", name)),
            CommodityAmount.Gems(research.GetFinishCost()), TextManager.Msg("TROOPS_Info_ButtonText_Finish"),
            _ => MenuMode_Helpers.AskServer(done => Profile.RequestFinishLevelUp(id, done), Refresh),
            isStillAsked: BuildingOrders.IsAtWork(id));
    }

    static void OnResearch(MetaCard school)
    {
        if (school.FID.HasPrefix(MetaCard.BootCampPrefix))
        {
            ModalTroopUpgradeDialog.InvokeAsync(
                "TROOPS_Upgrade_Title",
                CartelHelpers.GetIsPlayerCartelValid() ? "TROOPS_Upgrade_Prompt" : "TROOPS_Upgrade_NoCartel",
                MetaCard.BootCampPrefix, Tunables.TroopDonateList,
                ["HP", "ATK", "TRN", "HSE", "XP", "CHR"], [("", "")], showAttackTypes: false, Refresh);
            return;
        }

        var hasGarage = Profile.BuildingCards.Any(
            card => BuildingCardDefinition.Definition(card)?.IsVehicleBunker() == true);
        ModalTroopUpgradeDialog.InvokeAsync(
            "WARFACTORY_Upgrade_Title",
            hasGarage ? "WARFACTORY_Upgrade_Prompt" : "WARFACTORY_Upgrade_NoGarage", MetaCard.WarFactoryPrefix,
            Tunables.WarFactroyResearchList, ["HP", "ATK", "XP", "MDL"],
            [(AttributeCardDefinition.Vehicle, "WARFACTORY_GroupName_Vehicles"), ("", "WARFACTORY_GroupName_HQ")],
            showAttackTypes: true, Refresh);
    }

    static void OnOverload(MetaCard booster)
    {
        if (BuildingCardDefinition.Definition(booster)?.OverloadCost is not [var price, ..])
            return;

        var time = MenuMode_Helpers.FormatTime(TimeSpan.FromSeconds(Tunables.BuildingOverloadTime));
        BuildingOrders.Prompt(
            TextManager.Msg("BOOSTEROVERLOAD_Title"), TextManager.Msg("BOOSTEROVERLOAD_Prompt", ("<TIME>", time)),
            price, TextManager.Msg("BOOSTEROVERLOAD_Button"),
            _ => MenuMode_Helpers.AskServer(done => Profile.RequestOverload(booster.IID, done), () =>
            {
                Refresh();
                BuildingController.ForceRefreshAllBoosters();
                Audio.Post("Hud/Skill_RankUp");
                UIGame.PlayBuildingEffect(Builder.GetGridCell(booster.Location).Alive?.BuildingObj, "HitGround");
            }));
    }

    static void OnReduceBuildTime(MetaCard card) => MenuMode_Helpers.PlayClipFor(
        MenuMode_Helpers.AdZoneIDSpeedBuild, done => Profile.RequestFreeSpeedup(card.IID, done));

    static void OnBlocker(MetaCard? blocker)
    {
        if (blocker == null || BuildingCardDefinition.Definition(blocker)?.GetBlockerRarities() is not { } accepted)
            return;

        ModalPickSquadMemberDialog.InvokeAsync(
            showRemoveCard: true,
            member => accepted.Contains(CardDefinitionManager.Instance.GetRarity(member.FID, CardRarity.Common)),
            (picked, special) =>
            {
                MetaID[]? assigned = special switch
                {
                    SpecialType.Remove => [],
                    SpecialType.None when picked is { Valid: true } => [picked],
                    _ => null,
                };
                if (assigned != null)
                    MenuMode_Helpers.AskServer(done => Profile.RequestAttachIIDs(blocker.IID, assigned, done), Refresh);
            });
    }

    static void OnRemove()
    {
        if (!MapEditorManager.LayoutEditorOpen || UIGame.SelectedCard is not { Type: CardTypes.Building } card)
        {
            UIRemoveDialog.Show();
            return;
        }

        UIGame.Instance.HideSelection();
        MapEditorManager.Instance.LayoutEditorRemoveBuilding(card.IID);
    }

    void ChangeGround(Action<GridCell> change)
    {
        if (UIGame.Instance.SelectedGridCell.Alive is not { } cell)
            return;

        change(cell);
        UpdateGroundButtons(cell);
        TutorialDialog.DoFirstRaiseLand();
    }

    void OnRotate(MetaCard card)
    {
        if (rotateInFlight || Builder.GetGridCell(card).Alive is not { } anchor || anchor.BuildingObj == null
            || BuildingCardDefinition.Definition(card) is not { } decoration)
            return;

        // A decoration of several cells turns onto its own footprint: another of its cells becomes the anchor.
        var (steps, turn) = decoration.RotationRules is [var n, var t] ? (n, t) : (0, 1);
        var footprint = decoration.Footprint(card.Location, card.GridA);
        var location = steps >= 1 && steps < footprint.Count ? footprint[steps] : card.Location;
        if (Builder.GetGridCell(location).Alive is { } newCell)
            Run(RotateBuilding_Async(card.IID, anchor, card.GridA, newCell, (card.GridA + turn) % Hex.Directions));
    }

    Steps RotateBuilding_Async(MetaID cardIID, GridCell oldCell, int oldAngle, GridCell newCell, int newAngle)
    {
        var (edits, inRBase) = (LandscapingManager.Instance, RBaseManager.Instance.EnteredRBase);
        edits.AddRequest(new BuildMoveRequest(cardIID, newCell.Row, newCell.Column, newAngle, 0, inRBase));
        if (inRBase)
            yield break;

        SetRotating(true);
        var sent = new ServerWait();
        yield return Wait.For(edits.FlushWhenFree(sent));
        if (sent.Failed)
        {
            ServerErrorHandler.ProcessServerError();
        }
        else
        {
            // The arrows hang on the anchor, which the turn may leave.
            var island = MapEditorManager.Instance.EditorIslandCards(refresh: true);
            UIGame.HideBuildingArrows(oldCell);
            GridCell.MoveBuilding(oldCell, oldAngle, newCell, newAngle, island, tweenAllowed: true);
            UIGame.Instance.ShowLayout(UIGame.SelectedCard?.IID == cardIID, fade: true);
        }

        SetRotating(false);
    }

    void SetRotating(bool inFlight)
    {
        rotateInFlight = inFlight;
        Refresh();
    }

    static void OnPierSingle()
    {
        if (UIGame.Instance.SelectedPier.Alive is { } pier)
        {
            var wasShowing = UIGame.Instance.GetShowingPierPath(pier.PierID);
            ShowPierPath(pier.PierID, !wasShowing);
            if (wasShowing)
                Builder.Route?.DisableRouteCellMarkers(pier.PierID);
        }
    }

    static void OnPierAll()
    {
        foreach (var segment in Builder.GetUnlockedSegments(MapEditorManager.Instance.EditorIslandCards(refresh: true)))
            ShowPierPath(segment, true);
        TutorialDialog.DoPierPVPUnlock2();
    }

    static void OnPierNone()
    {
        if (UIGame.Instance.SelectedPier.Alive is { } selected)
            Builder.Route?.DisableRouteCellMarkers(selected.PierID);
        for (var pier = 0; pier < IslandCards.PierCount; pier++)
            ShowPierPath(pier, false);
    }

    static void ShowPierPath(int pierID, bool show)
    {
        UIGame.Instance.SetShowingPierPath(pierID, show);
        Builder.ShowPierRouteSatNavObject(pierID, show);
    }

    static void OnPierReshuffle()
    {
        if (MissionManager.GetIslandCards() is not { } island)
            return;

        if (UIGame.Instance.SelectedPier.Alive is { } pier && Builder.Route is { } routes)
        {
            var inRBase = RBaseManager.Instance.EnteredRBase;
            routes.DisableRouteCellMarkers(pier.PierID);
            routes.ShufflePierRoute(pier.PierID, inRBase, island);
            Builder.CreatePierRouteSatNavObject(pier.PierID);
            if (inRBase)
                routes.SelectPierRoute(pier.PierID, island);
            Live.Alive?.ExplainPier(pier);
        }

        Builder.ShowRoutesByGroundOverride(island);
        TutorialDialog.DoPierPVPUnlock3();
        if (MenuController.GetMode() == MenuModes.RBaseEditor)
            MenuController.Instance.RawLogicMode<MenuMode_RBaseEditor>()!.OnPathReshuffle();
    }
}
