using static Dravon.UITutorialArrow.Position;

namespace Dravon;

// What the home island shows for a lesson: a button, or a mark that floats over something.
public sealed partial class MenuMode_MainMenu
{
    // Any higher, and the finger seems to point at whatever stands behind a low building.
    static readonly Vector3 OverBuilding = new(0, 1.5f, 0), OverBarge = new(0, 1, 0), OverPier = new(0, 1, -7);

    /// <summary>Since the player has come home, or the last lesson has ended here.</summary>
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

    /// <summary>The hand's lesson is over. At home its panel closes, and the guides speak before the hand comes again.</summary>
    public static void LeaveLesson()
    {
        if (MenuController.GetMode() != MenuModes.MainMenu)
            return;

        if (UIContextPanel.IsShowing())
            TutorialDialog.Deselect();
        Home?.guidesHadTheirTurn = false;
        CheckForLessons();
    }

    /// <summary>For a player who asks for it at home. A pier or a barge of a lesson would then lie under the strip.</summary>
    public static void ShowIsland()
    {
        UIGame.Instance.Alive?.ShowIsland();
        if (!TutorialDialog.IslandInteractionRequired())
            UITutorialArrow.ShowAgain();
    }

    /// <summary>Whether the player can pay for that building's next level.</summary>
    public static bool IsBuildingAffordable(BuildingCardDefinition? definition) =>
        ProfileManager.Instance.Rules.CanAfford(definition?.LevelUpCost ?? []);

    public override HandSpot? SpotFor(Lesson lesson) =>
        lesson == Lesson.SecondBuilder ? SpotForBuilder()
        : lesson.Building is { } building ? SpotForBuilding(building, lesson.Standing)
        : lesson == Lesson.FreeGems ? new(ResourceManager.Instance.GetGemShopButton(), Below)
        : lesson == Lesson.PierPvPUnlock && UIContextPanel.IsShowing() && UIGame.Instance.SelectedPier != null
            ? new(UIContextPanel.GetShufflePier(), Right) // above it stands what the path does
        : UIContextPanel.IsShowing() || UIBuildDialog.IsShowing() ? null // it may lie over the pier, the barge or the quest
        : lesson == Lesson.Quests ? new(UIQuestPanel.Instance.Alive?.GetButton(), Below)
        : lesson == Lesson.PierPvPUnlock ? SpotOverPier()
        : lesson == Lesson.CollectLoot || lesson == Lesson.BargesFull || lesson == Lesson.CollectBarge ? SpotOverBarge()
        : null;

    /// <summary>Whoever has looked elsewhere, or has much to build, would see no hand.</summary>
    public override void OnHandMoved(HandSpot spot)
    {
        // With a barge the camera is already.
        if (spot.Place is var (parent, position, _) && UIGame.Instance.Mode != UIGame.InputMode.TrackRewardShip)
            UIGame.Instance.CenterCameraOn(parent.ToWorld(position), TutorialDialog.IslandInteractionRequired());
        else if (spot.Element != null && Lesson.Current?.Building is { BaseID: { } wanted })
            UIBuildDialog.GetBuildDialog().Alive?.FocusOnPanelBaseID = wanted;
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
    static HandSpot? SpotForBuilding(BuildingCardDefinition wanted, MetaCard? card)
    {
        var panelIsOpen = UIContextPanel.IsShowing();
        if (UIFinishNowDialog.IsShowing())
            return new(UIFinishNowDialog.GetFinishButton(), Below);
        if (UIUpgradeDialog.IsShowing())
            return UIUpgradeDialog.GetSelectedCard()?.FID == card?.FID ? new(UIUpgradeDialog.GetUpgradeButton(), Below) : null;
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

        return HandSpot.Over(cell.Transform, building.Transform.LocalPosition, OverBuilding);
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
        return panel == null ? null : new(panel.GetUIButton(), AboveBorder, Wait: 0.5f);
    }

    static HandSpot? SpotOverBarge() =>
        TutorialDialog.GetLootBarge(collectReward: Lesson.CollectBarge.IsCurrent).Alive is { } barge
            ? HandSpot.Over(barge.Transform, Vector3.Zero, OverBarge)
            : null;

    static HandSpot? SpotOverPier() =>
        LevelBuilder.Instance.PiersObj.Alive is { } piers
        && Array.Find(piers.AllBelow<UIIndexer>(), pier => pier.PierNumberUI == 1).Alive is { } first
            ? HandSpot.Over(piers.Transform, first.Transform.LocalPosition, OverPier)
            : null;
}
