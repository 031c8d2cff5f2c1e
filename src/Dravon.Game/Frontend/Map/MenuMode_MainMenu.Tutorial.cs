using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// What the home island shows for a lesson: a button, or a mark that floats over something.
public sealed partial class MenuMode_MainMenu
{
    // Any higher, and the finger seems to point at whatever stands behind a low building.
    static readonly Vector3 OverBuilding = new(0, 1.5f, 0), OverBarge = new(0, 1, 0), OverPier = new(0, 1, -7);

    readonly HandMark mark = new();

    /// <summary>The last one that the camera has gone to after the words of its lesson.</summary>
    SceneObject? shownBarge;

    /// <summary>The camera has yet to go to the barge.</summary>
    bool bringsBarge;

    /// <summary>Since the player has come home.</summary>
    bool guidesHadTheirTurn;

    /// <summary>The hand comes after their words.</summary>
    public static bool AwaitsGuides =>
        MenuController.GetMode() == MenuModes.MainMenu && Home is { guidesHadTheirTurn: false };

    static MenuMode_MainMenu? Home => MenuController.CachedInstance.Alive?.RawLogicMode<MenuMode_MainMenu>();

    public static void ClearOldTutorial()
    {
        TutorialDialog.ForceCloseTutorialDialog();
        Lesson.EndGiven();
    }

    /// <summary>Starts the next lesson that is due at home, as soon as the player is free.</summary>
    public static void CheckForLessons() =>
        Unasked.Show(Unasked.Turn.Lesson, () => CheckForNewTutorial(MenuModes.MainMenu));

    /// <summary>For a player who asks for it at home. A pier or a barge of a lesson would then lie under the strip.</summary>
    public static void ShowIsland()
    {
        UIGame.Instance.Alive?.ShowIsland();
        if (!TutorialDialog.IslandInteractionRequired())
            Home?.mark.Remove(); // the camera goes there again
    }

    /// <summary>Whether the player can pay for that building's next level.</summary>
    public static bool IsBuildingAffordable(BuildingCardDefinition? definition) =>
        ProfileManager.Instance.Rules.CanAfford(definition?.LevelUpCost ?? []);

    public override HandSpot? SpotFor(Lesson lesson)
    {
        if (TutorialDialog.IsSettled(lesson))
        {
            Unasked.Show(Unasked.Turn.Lesson, () => TutorialDialog.Leave(lesson));
            return null;
        }

        var spot = lesson == Lesson.SecondBuilder ? SpotForBuilder()
            : TutorialDialog.BuildingOf(lesson) is { } building ? SpotForBuilding(building)
            : lesson == Lesson.FreeGems ? new(ResourceManager.Instance.GetGemShopButton(), Below)
            : lesson == Lesson.PierPvPUnlock && UIContextPanel.IsShowing() && UIGame.Instance.SelectedPier != null
                ? new(UIContextPanel.GetShufflePier(), Right) // above it stands what the path does
            : UIContextPanel.IsShowing() || UIBuildDialog.IsShowing() ? null // it may lie over the pier, the barge or the quest
            : lesson == Lesson.Quests ? new(UIQuestPanel.Instance.Alive?.GetButton(), Below)
            : lesson == Lesson.PierPvPUnlock ? SpotOverPier()
            : lesson == Lesson.CollectLoot || lesson == Lesson.BargesFull || lesson == Lesson.CollectBarge ? SpotOverBarge()
            : default(HandSpot?);
        if (spot == null || spot.Value.Element != mark.Element)
            mark.Remove();
        return spot;
    }

    static void CheckForNewTutorial(MenuModes mode)
    {
        Home?.guidesHadTheirTurn = true;
        if (!Lesson.IsOneGiven && !TutorialDialog.IsActiveCheap())
            UITutorialArrowHelpers.LaunchTutorialInsteadOfMenuMode(mode);
    }

    static HandSpot? SpotForBuilder() => ModalPurchaseConfirmationDialog.IsShowing() // perhaps of something else
        ? UIBuildersDialog.IsShowing() ? new(ModalPurchaseConfirmationDialog.GetPurchaseButton(), Below) : null
        : UIBuildersDialog.IsShowing() ? new(UIBuildersDialog.GetPurchaseButton(), Below)
        : new(UIBuildersInfo.GetAddButton(), RightEdge);

    /// <summary>One that is to be built, or to be raised.</summary>
    HandSpot? SpotForBuilding(BuildingCardDefinition wanted)
    {
        var card = TutorialDialog.Standing(wanted);
        var panelIsOpen = UIContextPanel.IsShowing();
        if (UIFinishNowDialog.IsShowing())
            return new(UIFinishNowDialog.GetFinishButton(), Below);
        if (UIUpgradeDialog.IsShowing())
            return UIUpgradeDialog.GetSelectedCard()?.IID == card?.IID ? new(UIUpgradeDialog.GetUpgradeButton(), Below) : null;
        if (UIBuildDialog.IsShowing())
            return card == null ? SpotInBuildDialog(wanted) : null;

        // What the player chose instead is no mistake.
        if (UIBuildConfirmation.IsShowing())
            return BuildingCardDefinition.Definition(UIGame.SelectedCard)?.BaseID == wanted.BaseID
                ? new(UIBuildConfirmation.GetOKButton(), Above)
                : null;

        if (card == null)
            return panelIsOpen && UIGame.SelectedCard?.FID.HasPrefix("buildingRewardTemple") == true
                ? null
                : new(UIBuildButton.Instance.Alive?.GetUIButton(), Left); // "Attack" is above
        if (panelIsOpen && UIGame.SelectedCard?.FID == card.FID)
            return new(card.UnderConstruction() ? UIContextPanel.GetFinishButton() : UIContextPanel.GetUpgradeButton(), Above);
        if (LevelBuilder.Instance.GetGridCell(card.Location).Alive is not { BuildingObj: { } building } cell || building == null)
            return null;

        if (mark.Set(cell.Transform, building.Transform.LocalPosition, OverBuilding))
            UIGame.Instance.CenterCameraOnGridCell(cell, tutorialZoom: true);
        return mark.Spot;
    }

    static HandSpot? SpotInBuildDialog(BuildingCardDefinition wanted)
    {
        var dialog = UIBuildDialog.GetBuildDialog()!;
        if (UIBuildDialog.GetBuildingType() != wanted.BuildingType)
            return wanted.BuildingType is { } type and not BuildingCardDefinition.BuildingTypeDecoration
                ? new(dialog.GetTabButton(type), AboveTab)
                : null;

        // The panels come one by one.
        var panel = Array.Find(
            dialog.GetStackPanel()!.Host.AllBelow<UIBuildPanel>(), entry => entry.Def?.BaseID == wanted.BaseID);
        if (panel == null)
            return null;

        if (UITutorialArrow.TrackElement() != panel.GetUIButton())
            dialog.FocusOnPanelBaseID = wanted.BaseID ?? "";
        return new(panel.GetUIButton(), AboveBorder, Wait: 0.5f);
    }

    HandSpot? SpotOverBarge()
    {
        if (TutorialDialog.GetLootBarge(collectReward: Lesson.CollectBarge.IsCurrent).Alive is not { } barge)
            return null;

        // Above the lesson's words there was room for the barge and much sea. And whoever has looked elsewhere since then
        // would see no hand.
        bringsBarge |= mark.Set(barge.Transform, Vector3.Zero, OverBarge);
        if (bringsBarge && UIGame.Instance.Mode == UIGame.InputMode.Inactive)
        {
            if (barge != shownBarge || !UIGame.Instance.Shows(barge.Transform.Position))
                UIGame.Instance.CenterCameraOn(barge.Transform.Position, tutorialZoom: false);
            (shownBarge, bringsBarge) = (barge, false);
        }

        return mark.Spot;
    }

    HandSpot? SpotOverPier()
    {
        if (LevelBuilder.Instance.PiersObj.Alive is not { } piers
            || Array.Find(piers.AllBelow<UIIndexer>(), pier => pier.PierNumberUI == 1).Alive is not { } first)
            return null;

        if (mark.Set(piers.Transform, first.Transform.LocalPosition, OverPier))
            UIGame.Instance.CenterCameraOn(first.Transform.Position, tutorialZoom: false); // it lies under the strip
        return mark.Spot;
    }
}
