using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// Where the tutorial's arrow points on the home island: at a button, or at a mark that floats over something.
public sealed partial class MenuMode_MainMenu
{
    const int OverTabs = 50;

    // Any higher, and the finger seems to point at whatever stands behind a low building.
    static readonly Vector3 OverBuilding = new(0, 1.5f, 0), OverBarge = new(0, 1, 0), OverPier = new(0, 1, -7);

    /// <summary>What the arrow points for.</summary>
    static Lesson? reason;

    SceneObject? dummyTrackingGO;

    /// <summary>The last one that the camera has gone to after the words of its lesson.</summary>
    (SceneObject? Barge, Lesson? Lesson) shownBarge;

    /// <summary>The building that the mark is over.</summary>
    MetaID? trackingMC;

    static MenuMode_MainMenu? Home => MenuController.CachedInstance.Alive?.RawLogicMode<MenuMode_MainMenu>();

    public static void ClearOldTutorial()
    {
        TutorialDialog.ForceCloseTutorialDialog();
        Lesson.EndGiven();
        UITutorialArrow.Remove();
    }

    /// <summary>Starts the next lesson that is due at home, as soon as the player is free.</summary>
    public static void CheckForLessons() => Unasked.Show(Unasked.Turn.Lesson, () =>
    {
        CheckForNewTutorial(MenuModes.MainMenu);
        ModalBottomStripDialog.UpdateTutorialArrow();
        UpdateTutorialArrow();
    });

    static void CheckForNewTutorial(MenuModes mode)
    {
        if (!Lesson.IsOneGiven && !UITutorialArrow.IsActive() && !TutorialDialog.IsActiveCheap())
            UITutorialArrowHelpers.LaunchTutorialInsteadOfMenuMode(mode);
    }

    /// <summary>Call it when something has opened, closed or been built. It also ends a lesson that is learnt.</summary>
    public static void UpdateTutorialArrow()
    {
        Unasked.Withdraw(Unasked.Turn.Hand);
        if (MenuController.GetMode() != MenuModes.MainMenu || Home is not { TransitionOutActive: false } home)
            return;

        if ((reason = Lesson.Current) is not { } lesson)
            return;
        if (lesson == Lesson.SecondBuilder)
            PointTowardsBuilder(lesson);
        else if (lesson.Target is { } target && target.HasPrefix(CardTypes.Building))
            home.PointTowardsBuilding(lesson, target);
        else
            home.PointForHint(lesson);
    }

    /// <summary>
    /// It may be what a lesson waits for, also under its own open panel. Whoever is busy learns it when that closes.
    /// </summary>
    public static void NoticeNewBuilding() => Unasked.Show(Unasked.Turn.Hand, UpdateTutorialArrow);

    /// <summary>Whether the player can pay for that building's next level.</summary>
    public static bool IsBuildingAffordable(BuildingCardDefinition? definition) =>
        ProfileManager.Instance.Rules.CanAfford(definition?.LevelUpCost ?? []);

    public static void TutorialRemoveTrackBuildingS() => Home?.TutorialRemoveTrackBuilding();

    static void Point(UIElement? at, UITutorialArrow.Position side = Above) => UITutorialArrow.Track(at, side, reason);

    static void PointTowardsBuilder(Lesson lesson)
    {
        if (ModalPurchaseConfirmationDialog.IsShowing()) // perhaps of something else
            Point(UIBuildersDialog.IsShowing() ? ModalPurchaseConfirmationDialog.GetPurchaseButton() : null, Below);
        else if (UIBuildersDialog.IsShowing())
            Point(UIBuildersDialog.GetPurchaseButton(), Below);
        else if (!UIBuildersDialog.IsNextAffordable)
            TutorialDialog.BuildingFinished(lesson);
        else
            Point(UIBuildersInfo.GetAddButton(), RightEdge);
    }

    static MetaCard? LastOwned(BuildingCardDefinition kind) => Array.FindLast(
        ProfileManager.Instance.BuildingCards, card => BuildingCardDefinition.Definition(card)?.BaseID == kind.BaseID);

    static bool PanelShows(MetaCard card) => UIContextPanel.IsShowing() && UIContextPanel.SelectedCard?.FID == card.FID;

    static void PointInBuildDialog(Lesson lesson, BuildingCardDefinition wanted)
    {
        var dialog = UIBuildDialog.GetBuildDialog()!;
        if (UIBuildDialog.GetBuildingType() != wanted.BuildingType)
        {
            if (wanted.BuildingType is { } type and not BuildingCardDefinition.BuildingTypeDecoration)
                UITutorialArrow.Track(dialog.GetTabButton(type), Above, reason, OverTabs);
            return;
        }

        if (UIBuildDialog.InBuildOrder(wanted.BuildingType)
                .Find(offer => offer.BaseID == wanted.BaseID && UIBuildPanel.Obstacle(offer) == null) is not { } offered)
        {
            TutorialDialog.BuildingFinished(lesson);
            return;
        }

        // The panels come one by one, and the last asks again.
        var panel = Array.Find(dialog.GetStackPanel()!.Host.AllBelow<UIBuildPanel>(), entry => entry.Def == offered);
        Point(panel.Alive?.GetUIButton(), AboveBorder);
        UITutorialArrow.SetFadeInTimer(0.5f);
        dialog.FocusOnPanelBaseID = offered.BaseID ?? "";
    }

    void PointForHint(Lesson lesson)
    {
        if (lesson == Lesson.FreeGems)
            Point(ResourceManager.Instance.GetGemShopButton(), Below);
        else if (lesson == Lesson.CollectLoot || lesson == Lesson.BargesFull || lesson == Lesson.CollectBarge)
            TutorialTrackBarge();
        else if (lesson != Lesson.Quests && lesson != Lesson.PierPvPUnlock)
            return;
        else if (UIContextPanel.IsShowing() && UIContextPanel.GetSelectedPier() != null && lesson == Lesson.PierPvPUnlock)
            PointAtButton(UIContextPanel.GetShufflePier(), Right); // above it stands what the path does
        else if (UIContextPanel.IsShowing()) // of a building, which may lie over the pier
            UITutorialArrow.Remove();
        else if (lesson == Lesson.Quests)
            Point(UIQuestPanel.Instance.Alive?.GetButton(), Below);
        else
            TutorialTrackPier();
    }

    void PointTowardsBuilding(Lesson lesson, string target)
    {
        if (CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(target) is not { } wanted)
            return;

        var profile = ProfileManager.Instance;
        var owned = profile.CountResources(target, includeInProgress: true, includeBaseID: true);
        if (owned >= 1 && profile.CountResources(target, includeInProgress: false, includeBaseID: false) >= 1)
            TutorialDialog.BuildingFinished(lesson);
        else if (target.EndsWith('1'))
            PointTowardsNewBuilding(lesson, wanted, begun: owned > 0);
        else
            PointTowardsUpgrade(lesson, wanted);
    }

    void PointTowardsNewBuilding(Lesson lesson, BuildingCardDefinition wanted, bool begun)
    {
        var card = LastOwned(wanted);
        if (!begun && !IsBuildingAffordable(wanted.PrevLevelDefinition()))
        {
            // The next lesson would close the menu that the player has just opened. It starts when they close it.
            if (UIBuildDialog.IsShowing())
                PointAtButton(null);
            else
                TutorialDialog.BuildingFinished(lesson);
        }
        else if (!begun && UIBuildDialog.IsShowing())
        {
            TutorialRemoveTrackBuilding();
            PointInBuildDialog(lesson, wanted);
        }
        else if (UIFinishNowDialog.IsShowing())
        {
            PointAtButton(UIFinishNowDialog.GetFinishButton(), Below);
        }
        else if (card != null && PanelShows(card))
        {
            PointAtButton(UIContextPanel.GetFinishButton());
        }
        else if (UIBuildConfirmation.IsShowing())
        {
            // What the player chose instead is no mistake.
            var right = !begun && BuildingCardDefinition.Definition(UIGame.SelectedCard)?.BaseID == wanted.BaseID;
            PointAtButton(right ? UIBuildConfirmation.GetOKButton() : null);
            if (right)
                UITutorialArrow.SetFadeInTimer(0.1f);
        }
        else if (begun)
        {
            TutorialTrackBuilding(card);
        }
        else
        {
            var atTemple = UIContextPanel.IsShowing()
                && UIContextPanel.SelectedCard?.FID.HasPrefix("buildingRewardTemple") == true;
            PointAtButton(atTemple ? null : UIBuildButton.Instance.Alive?.GetUIButton(), Left); // "Attack" is above
            UITutorialArrow.SetFadeInTimer(0.1f);
        }
    }

    void PointTowardsUpgrade(Lesson lesson, BuildingCardDefinition required)
    {
        if (LastOwned(required) is not { } card || BuildingCardDefinition.Definition(card) is not { } now
            || now.Level >= required.Level
            || (card.UnderConstruction() ? !IsFreeToFinish(card, now, required) : !IsBuildingAffordable(now)))
        {
            TutorialDialog.BuildingFinished(lesson);
        }
        else if (UIUpgradeDialog.IsShowing())
        {
            var right = UIUpgradeDialog.GetSelectedCard()?.IID == card.IID;
            PointAtButton(right ? UIUpgradeDialog.GetUpgradeButton() : null, Below);
        }
        else if (PanelShows(card))
        {
            PointAtButton(card.UnderConstruction() ? UIContextPanel.GetFinishButton() : UIContextPanel.GetUpgradeButton());
        }
        else
        {
            TutorialTrackBuilding(card);
        }
    }

    /// <summary>Otherwise the player would wait for the next lesson, with nothing that tells them of the free end.</summary>
    static bool IsFreeToFinish(MetaCard card, BuildingCardDefinition now, BuildingCardDefinition required) =>
        now.Level + 1 >= required.Level && card.GetFinishCost() == 0;

    void PointAtButton(UIButton? button, UITutorialArrow.Position side = Above)
    {
        TutorialRemoveTrackBuilding();
        Point(button, side);
    }

    void TutorialRemoveTrackBuilding()
    {
        UICanvasDrawerHelper.DestroyCanvasDrawer(dummyTrackingGO);
        EngineObject.Destroy(dummyTrackingGO);
        (dummyTrackingGO, trackingMC) = (null, null);
    }

    void TutorialTrackBuilding(MetaCard? card)
    {
        if (card == null)
            return;

        // The camera goes there once; the arrow may have been taken away since.
        if (card.IID == trackingMC && dummyTrackingGO != null)
        {
            Point(dummyTrackingGO.Get<UICanvasDrawer>()!.DrawableElement);
            return;
        }

        TutorialRemoveTrackBuilding();
        if (LevelBuilder.Instance.GetGridCell(card.Location).Alive is not { } cell || cell.BuildingObj == null)
            return;

        dummyTrackingGO = UITutorialArrow.TrackInWorld(
            "Onboarding Cell Tracking", cell.Transform, cell.BuildingObj.Transform.LocalPosition, OverBuilding, reason);
        trackingMC = card.IID;
        UIGame.Instance.CenterCameraOnGridCell(cell, tutorialZoom: true);
    }

    void TutorialTrackBarge()
    {
        var barge = TutorialDialog.GetLootBarge(
            collectReward: Lesson.CollectBarge.IsCurrent);
        TrackObject(barge, Vector3.Zero, OverBarge);

        // Above the lesson's words there was room for the barge and much sea. And whoever has looked elsewhere since then
        // would see no hand.
        var shown = (barge, Lesson.Current);
        if (barge == null || TutorialDialog.IsActiveCheap() || UIGame.Instance.Mode != UIGame.InputMode.Inactive
            || (shown == shownBarge && UIGame.Instance.Shows(barge.Transform.Position)))
            return;

        shownBarge = shown;
        UIGame.Instance.CenterCameraOn(barge.Transform.Position, tutorialZoom: false);
    }

    void TutorialTrackPier()
    {
        var piers = LevelBuilder.Instance.PiersObj;
        var first = piers.Alive?.AllBelow<UIIndexer>().FirstOrDefault(pier => pier.PierNumberUI == 1);
        TrackObject(piers, first.Alive?.Transform.LocalPosition ?? Vector3.Zero, OverPier);
        if (first != null && !TutorialDialog.IsActiveCheap())
            UIGame.Instance.CenterCameraOn(first.Transform.Position, tutorialZoom: false); // it lies under the strip
    }

    void TrackObject(SceneObject? followed, Vector3 localPosition, Vector3 offset)
    {
        TutorialRemoveTrackBuilding();
        if (followed != null)
            dummyTrackingGO = UITutorialArrow.TrackInWorld(
                "Onboarding Pier Tracking", followed.Transform, localPosition, offset, reason);
    }
}
