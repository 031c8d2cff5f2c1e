namespace Dravon;

public sealed partial class MapEditorManager
{
    const string ClearSound = "Hud/Structure/Tile_ClearBegin";

    bool layoutEditorOpen;

    public static bool LayoutEditorOpen => ValidInstance && Instance.layoutEditorOpen;

    public string ActiveEditLayout { get; private set; } = "";

    public string ActiveGameLayout { get; private set; } = "";

    public bool EditingActiveLayout => ActiveEditLayout == ActiveGameLayout;

    public bool LayoutEditorEraseMode { get; set; }

    /// <summary>Placements and removals since the editor opened.</summary>
    public int LayoutEditorChangesMade { get; set; }

    MetaCard[] Buildings => editorIslandCards?.Buildings ?? [];

    public static bool LayoutEditorCanRemoveBuildingCard(MetaCard? card) =>
        card?.GetRemoved() == false
        && BuildingCardDefinition.Definition(card) is { Repositionable: true } definition
        && definition.CanDisplayInBuildPanel();

    /// <returns>Null if the layout has no picture that can be read.</returns>
    public static Texture? LoadLayoutTexture(string layoutKey)
    {
        if (Texture.FromImage(IslandManager.ReadLayoutPicture(layoutKey)).Alive is not { } picture)
            return null;

        (picture.Name, picture.Wrap) = (layoutKey, Wrap.Clamp);
        return picture;
    }

    public void OnOpenLayoutEditor()
    {
        if (!LayoutEditorOpen)
            LandscapingManager.Instance.FlushHomeRequests();

        (layoutEditorOpen, LayoutEditorEraseMode, LayoutEditorChangesMade) = (true, false, 0);
        ActiveEditLayout = ActiveGameLayout = IslandManager.ProfileLayoutKey();
        InvalidateIslandCards();
    }

    public void OnCloseLayoutEditor()
    {
        InvalidateIslandCards();
        layoutEditorOpen = false;
    }

    public void SetEditLayout(string editingLayoutKey) => ActiveEditLayout = editingLayoutKey;

    public void SetGameLayout(string gameLayoutKey) => ActiveGameLayout = gameLayoutKey;

    /// <summary>Puts the building on the cell and into the player's hand.</summary>
    public bool LayoutEditorPlaceBuilding(MetaCard? card, GridLocation location)
    {
        if (card == null || editorIslandCards == null
            || LevelBuilder.Instance.GetGridCell(location).Alive is not { } cell)
            return false;

        card.SetRemoved(false);
        (card.GridX, card.GridY) = (location.Column, location.Row);

        // Queued before it is dropped: when a card changes meanwhile, the model is made anew from what is queued.
        LandscapingManager.Instance.AddRequest(
            new BuildMoveRequest(card.IID, location.Row, location.Column, card.GridA, Flags: 0, EditRBase: false));
        LayoutEditorChangesMade++;
        LayoutEditorEraseMode = false;
        Run(cell.PlaceLayoutBuilding_Async(editorIslandCards, card));
        return true;
    }

    public void LayoutEditorRemoveBuilding(MetaCard? card)
    {
        if (card == null || !TakeOffIsland(card))
            return;

        Audio.Post(ClearSound);
        UILayoutBuildDialog.AddNewCard(card);
    }

    public void LayoutEditorRemoveBuilding(MetaID internalID)
    {
        var card = editorIslandCards?.Card(internalID);
        if (LayoutEditorCanRemoveBuildingCard(card))
            LayoutEditorRemoveBuilding(card);
    }

    public void LayoutEditorRemoveAllBuildings()
    {
        List<MetaCard> removed = [.. Buildings.Where(LayoutEditorCanRemoveBuildingCard).Where(TakeOffIsland)];
        if (removed.Count == 0)
            return;

        Audio.Post(ClearSound);
        UILayoutBuildDialog.AddNewCards(removed);
    }

    public int LayoutEditorRemovableBuildingCount() => Buildings.Count(LayoutEditorCanRemoveBuildingCard);

    public List<MetaID> LayoutEditorRemovedBuildings() =>
        [.. Buildings.Where(card => card.GetRemoved()).Select(card => card.IID)];

    bool TakeOffIsland(MetaCard card)
    {
        if (editorIslandCards == null || LevelBuilder.Instance.GetGridCell(card).Alive is not { } cell)
            return false;

        if (cell.BuildingObj != null)
            cell.DestroyBuilding(editorIslandCards, false);
        card.SetRemoved(true);
        LayoutEditorChangesMade++;
        LandscapingManager.Instance.AddRequest(
            new BuildMoveRequest(
                card.IID, card.GridY, card.GridX, card.GridA, BuildMoveRequest.Removed, EditRBase: false));
        return true;
    }
}
