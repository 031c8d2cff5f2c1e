/*
 * Creates buildings once their assets have loaded, and lets the player place one that is not
 * bought yet or comes out of storage. CreateBuilding_Async finds the card by this cell's location,
 * so the card has to be in the island's cards before it runs. PlaceBuilding_Async therefore
 * flushes the pending landscaping, inserts a card, waits for the creation and only then previews
 * the levelled ground and asks for confirmation. PlaceLayoutBuilding_Async waits for the same
 * creation and passes the card to the layout editor.
 */
namespace Dravon;

public sealed partial class GridCell
{
    /// <summary>Of the captain's plates at the top left, with a gap, in reference units. They would take the taps.</summary>
    const float PlatesHeight = 168;

    static readonly Vector3 ConfirmationOffset = new(0, 7.5f, 0);

    /// <summary>
    /// A count and not a flag, because creations can overlap and the first to finish must not clear
    /// the state for the others.
    /// </summary>
    int buildingsUnderWay;

    /// <summary>What stands here is about to be replaced, so it must not be carried off.</summary>
    public bool AwaitsBuilding => buildingsUnderWay > 0;

    /// <returns>Null for a building that stands on plain ground.</returns>
    public List<IslandAssetKey>? GetGroundAssetsRequired(IslandCards? islandCards, MetaCard? card) =>
        BuildingCardDefinition.Definition(card)?.GroundCodeSuffix() is { Length: > 0 } suffix
            ? islandCards?.GetIslandAssetKeysGround([suffix])
            : null;

    public void CreateBuilding_MapEditor(IslandCards islandCards) => Run(CreateBuilding_Async(islandCards, false));

    /// <summary>Loads what the building of this cell's card is made of, then creates it.</summary>
    public Steps CreateBuilding_Async(IslandCards islandCards, bool layoutPlacement)
    {
        // Level zero has to count, since the card of an unbought building uses its level zero
        // definition where there is one.
        var card =
            islandCards.GetCardAtLocation(Location, CardTypes.Building, ignoreZeroLevel: false, ignoreCard: null);
        var assetKey = islandCards.GetAssetKeyAtLocation(Location, CardTypes.Building);
        // Ends without a building and without an error, so callers have to look at BuildingObj
        // afterwards.
        if (card == null || assetKey.Length == 0)
            yield break;

        // Raised before the first wait, so AwaitsBuilding holds for the whole time of loading.
        buildingsUnderWay++;
        try
        {
            yield return Load(card.FID, assetKey);
            foreach (var ground in GetGroundAssetsRequired(islandCards, card) ?? [])
                yield return Load(ground.Key, ground.Value);

            // Comes after all the loads, because this call creates the building and its ground at
            // once and does not wait for assets.
            CreateBuilding(islandCards, async: true, layoutPlacement);
        }
        finally
        {
            // Runs even if the creation throws; otherwise the cell would count as awaiting a
            // building for good.
            buildingsUnderWay--;
        }
    }

    public void PlaceBuilding(BuildingCardDefinition definition) => Run(PlaceBuilding_Async(definition));

    /// <summary>Shows a building that is not bought yet, for the player to move and confirm.</summary>
    public Steps PlaceBuilding_Async(BuildingCardDefinition definition)
    {
        if (UIGame.Instance.Alive is not { } screen)
            yield break;

        if (UIGame.SelectedCard != null)
            screen.HideSelection();
        // Held during the waits below, so every early exit from here on has to let it go.
        screen.LockSelection = true;

        // Null means no answer yet, which keeps the wait going; false is success and true is
        // failure.
        bool? flushFailed = null;
        LandscapingManager.Instance.FlushRequests(null, error => flushFailed = error);
        yield return Wait.While(() => flushFailed == null);

        if (flushFailed == true || ActiveCards is not { } islandCards)
        {
            screen.LockSelection = false;
            yield break;
        }

        // Inserted first, because CreateBuilding_Async looks for the card at this location.
        var card = InsertUnboughtCard(definition, islandCards);
        yield return Run(CreateBuilding_Async(islandCards, layoutPlacement: false));

        if (BuildingObj != null)
            AskToConfirm(BuildingObj, screen);

        screen.ShowLayout(false, fade: true);
        screen.UpdateSelectedCard(card);
        screen.UpdateSelectedGridCell(this);
        screen.SelectedPier = null;
        screen.LockSelection = true;
        screen.ShowLayout(true, fade: true);
        screen.CenterCameraOnGridCell(this, UITutorialArrow.IsActive() && TutorialDialog.IslandInteractionRequired());
    }

    /// <summary>Brings a stored building into the layout editor, held by the player's finger.</summary>
    public Steps PlaceLayoutBuilding_Async(IslandCards? islandCards, MetaCard? card)
    {
        if (islandCards == null || card == null || UIGame.Instance.Alive is not { } screen)
            yield break;

        if (UIGame.SelectedCard != null)
            screen.HideSelection();

        // Waits for the creation to end, so that the relocation does not start while the building
        // is still loading.
        yield return Run(CreateBuilding_Async(islandCards, layoutPlacement: true));
        screen.StartLayoutRelocate(card);
    }

    /// <summary>
    /// The result handed to the callback is ignored: the wait ends as soon as it is called.
    /// </summary>
    static Wait Load(string friendlyID, string assetKey)
    {
        var loading = true;
        Builder.AddIslandAsset(friendlyID, assetKey, _ => loading = false);
        return Wait.While(() => loading);
    }

    /// <summary>
    /// Reuses the manager's FakeCard and overwrites its fields, so a reference kept from an earlier
    /// placing shows the new building. AddUnique keeps it from being listed twice in the profile.
    /// </summary>
    MetaCard InsertUnboughtCard(BuildingCardDefinition definition, IslandCards islandCards)
    {
        var card = CardDefinitionManager.Instance.FakeCard;
        card.FID = (definition.LevelZeroDefinition() ?? definition).FriendlyID;
        (card.X, card.Y, card.A) = ([Column], [Row], [0]);
        card.AssignedAmmos = [BuildingAmmo.Full];

        islandCards.InsertCard(card);
        ProfileManager.Instance.GetCards().AddUnique(card);
        ProfileManager.Instance.CardsDirty = true;
        return card;
    }

    void AskToConfirm(SceneObject building, UIGame screen)
    {
        List<GridCell> footprint = [];
        // The footprint is filled even if the answer is no, so the cells can be marked red.
        // Locations off the grid are not in it.
        var valid = IsLayoutValid(this, ActiveCards, footprint);
        // Heights 1, 2 and 2 average 1.67 and give level 2; 2 and 3 average 2.5, which also gives
        // 2.
        var level = AverageGroundHeight(footprint);
        foreach (var cell in footprint)
        {
            if (cell.MarkerObj == null)
                cell.EnableMarker(valid ? Colour.White : Colour.Red, fade: false);
            // Only a preview: the stored height stays and no request is queued.
            cell.SetGroundHeightTemporary(level);
        }

        // The preview moves ground and markers but not the building, so it is lifted here. In an
        // editor level this is the end of the glide that has just begun, so the building is at its
        // final height at once.
        building.Transform.LocalPosition += GetGroundLocalPosition();
        if (screen.TemplateBuildConfirmation.Alive?.Get<UIElement>().Alive is not { } panel)
            return;

        var drawer = UICanvasDrawerHelper.AttachCanvasDrawer(building, panel, ConfirmationOffset);
        drawer.SpaceAbove = PlatesHeight;
        if (drawer.DrawableElement != null)
            UIBuildConfirmation.SetOKButtonState(valid);
        screen.SetLogicMode(UIGame.InputMode.Inactive);
    }
}
