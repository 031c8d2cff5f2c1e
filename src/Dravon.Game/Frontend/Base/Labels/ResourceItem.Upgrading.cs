namespace Dravon;

// The ring that fills while something is built, cleared or researched, and what happens on the island at its end.
public sealed partial class ResourceItem
{
    public enum UpgradeType { Building, Placement, Research, Misc }

    /// <summary>Finer steps of the ring would not show, and each one draws it anew.</summary>
    const float RingSteps = 360;

    /// <summary>Cut by another building's goods, "10h" would read "0h".</summary>
    const int OverGoods = 1;

    static readonly Colour WorkColour = Colour.FromBytes(249, 187, 53), ResearchColour = Colour.FromBytes(53, 187, 249);

    UIImage? imageProgress;
    UITextBlock? textBlockRemaining;
    UpgradeType upgradeType;
    MetaID? researchCardID;
    readonly ShownTime shownTime = new();

    /// <summary>A building whose upgrade ends in the player's hand is put up anew where it comes down.</summary>
    bool IsInPlayersHand => Get<BuildingRelocator>() != null && BuildingCardDefinition.Definition(GetCard()) != null;

    public MetaCard? GetResearchCard() => MissionManager.GetIslandCards()?.Card(researchCardID);

    void UpgradingBegin()
    {
        if (GetCard() is not { } card)
            return;

        upgradeType = card.Type switch
        {
            _ when !card.UnderConstruction() && GetResearchCard()?.ContentUnderResearch() == true => UpgradeType.Research,
            CardTypes.Building => UpgradeType.Building,
            CardTypes.Misc => UpgradeType.Misc,
            _ => UpgradeType.Placement,
        };
        var clears = upgradeType == UpgradeType.Placement || BuildingCardDefinition.Definition(card)
            is { BuildingType: BuildingCardDefinition.BuildingTypeDecoration, Level: 1 };

        if (AttachCanvasDrawer<UIBorder>("Border:Upgrading").Alive?.Host.Alive is { } widget)
        {
            var researches = upgradeType == UpgradeType.Research;
            imageProgress = widget.Need<UIImage>("Image:Progress");
            imageProgress.TintColour = researches ? ResearchColour : WorkColour;
            textBlockRemaining = widget.Need<UITextBlock>("TextBlock:Remaining");
            widget.Need<UIImage>("Image:Icon").AtlasSprite =
                researches ? "Icon_ResearchUpgrade" : clears ? "Icon_Demolish" : "Icon_BuildUpgrade";
            shownTime.Forget();
            textBlockRemaining.ZIndex = OverGoods;
        }

        if (clears)
            Audio.Post("Hud/Structure/Tile_ClearBegin", Host);
        else if (upgradeType == UpgradeType.Misc)
            Get<UISelectable>().Alive?.UpgradingBegin();
    }

    void UpgradingUpdate()
    {
        if (!IsWorking(out var remaining, out var completion))
        {
            if (!IsInPlayersHand)
                logicController.SetLogicMode((int)Mode.Inactive);
            return;
        }

        imageProgress.Alive?.FillAmount = MathF.Floor(completion * RingSteps) / RingSteps;
        if (shownTime.Changes(remaining))
            textBlockRemaining.Alive?.Text = MenuMode_Helpers.FormatTimeShort(remaining);
    }

    void UpgradingEnd()
    {
        DestroyCanvasDrawer();
        if (!onShutdown && !IsWorking(out _, out _) && GetCard() is { } card)
            UpgradingFinish(card);
    }

    bool IsWorking(out TimeSpan remaining, out float completion)
    {
        (remaining, completion) = (TimeSpan.Zero, 1);
        if (upgradeType == UpgradeType.Research)
            return GetResearchCard()?.ContentUnderResearch(out remaining, out completion) == true;

        // A timer that has run out stays on its card until the profile has raised the level, which the finish needs.
        return GetCard() is { } card && (card.UnderConstruction(out remaining, out completion) || card.ValidTimeTillUpgrade);
    }

    void UpgradingFinish(MetaCard card)
    {
        var view = UIGame.Instance;
        if (card.Type == CardTypes.Misc)
        {
            Get<UISelectable>().Alive?.UpgradingEnd();
        }
        else if (LevelBuilder.Instance.GetGridCell(card).Alive is not { } cell)
        {
            return;
        }
        else if (card.Type == CardTypes.Building)
        {
            cell.CreateBuilding_MapEditor(MapEditorManager.Instance.EditorIslandCards(refresh: true)!);
        }
        else
        {
            // Let go first: the arrows and markers of a decoration are found through its building.
            if (UIGame.SelectedCard?.IID == card.IID)
            {
                UIGame.HideBuildingArrows(cell);
                view.ClearLayout(fade: true);
                view.HideSelection();
            }

            if (cell.PlacementObj != null)
                cell.DestroyPlacement(fx: true);
            else
                cell.DestroyBuilding(MapEditorManager.Instance.EditorIslandCards(refresh: true), fx: true);
        }

        if (view.SelectedGridCell != null && UIContextPanel.IsShowing())
            UIContextPanel.Refresh();
    }
}
