namespace Dravon;

// Gestures that change the island instead of the view: carrying a building, painting a height.
public sealed partial class UIGame
{
    static readonly Colour BrushColour = new(0, 1, 1, 0.5f);

    /// <summary>Null as soon as the finger has let go, while the building is still on its way down.</summary>
    BuildingRelocator? buildingRelocator;

    GridCell? previousGridCell;

    /// <summary>A mouse that is held may leave the window, but what it changes must stay in sight.</summary>
    static Vector2 FingerInPicture => Vector2.Clamp(Finger, Vector2.Zero, new(Window.Width, Window.Height));

    void BeginRelocate(int previousMode)
    {
        MenuController.Instance.PushBackButtonDelegate(CarryHome);
        if (TouchCount() > 0 && PickUp(layoutMode: false))
            UIContextPanel.Hide(showBottomStrip: false);
    }

    void UpdateRelocate()
    {
        if (buildingRelocator != null && TouchCount() > 0)
        {
            buildingRelocator.SetTouchPosition(FingerInPicture);
            return;
        }

        LetGo();
        if (SelectedGridCell.Alive?.BuildingObj.Alive?.Get<BuildingRelocator>() == null)
            SetLogicMode(InputMode.Inactive);
    }

    /// <summary>The back key, while the player still holds the building.</summary>
    void CarryHome()
    {
        buildingRelocator.Alive?.CarryHome();
        LetGo();
    }

    void EndRelocate(int nextMode)
    {
        MenuController.CachedInstance.Alive?.PopBackButtonDelegate(CarryHome);
        LetGo();
        if (LockSelection || UIBuildDialog.IsShowing())
            return;

        if (nextMode == (int)InputMode.Inactive && !UIRoot.IsModalActive() && SelectedCard is { } card
            && SelectedGridCell.Alive?.Parent.Alive?.Cell(card.Location).Alive is { } anchor
            && !UIContextPanel.Refuses(anchor) && !UIContextPanel.AutoCollectResources(anchor))
        {
            UIContextPanel.Show();
            return;
        }

        // The player has turned away, or the building has gone or was collected instead: the strip must not stay away
        // for a panel that never comes.
        UIContextPanel.Hide(showBottomStrip: true);
        HideSelection();
    }

    /// <summary>A building that waits to be confirmed goes to the ground that is tapped, if it fits there.</summary>
    void MovePlaceholder(Vector2 tapped)
    {
        if (SelectedCard is not { } card || !card.IsFakeCard() || MovableAnchor(card).Alive is not { } anchor)
            return;

        if (ScreenPointToGridCellOnly(tapped).Alive is not { } cell)
        {
            ExplainWilderness(tapped);
            return;
        }

        if (PlaceOver(cell, card, anchor).Alive is not { } place)
            return;

        Grab(card, anchor, anchor, InputMode.Inactive);
        if (PickUp(layoutMode: false))
            buildingRelocator!.CarryTo(place);
        LetGo();
    }

    /// <summary>Where the building would cover the cell, best with its anchor.</summary>
    static GridCell? PlaceOver(GridCell cell, MetaCard card, GridCell anchor)
    {
        var hex = cell.Location.ToHex();
        foreach (var part in BuildingCardDefinition.Definition(card)?.Footprint(cell.Location, card.GridA) ?? [])
        {
            if (cell.Parent.Alive?.Cell((hex + hex - part.ToHex()).ToGridLocation()).Alive is { } place
                && place.IsLayoutValid(anchor, MissionManager.GetIslandCards(), null))
                return place;
        }

        return null;
    }

    void BeginLayoutRelocate(int previousMode)
    {
        MenuController.Instance.PushBackButtonDelegate(CarryHome);
        if (PickUp(layoutMode: true))
            UILayoutBuildDialog.LockScroll();
    }

    void EndLayoutRelocate(int nextMode)
    {
        MenuController.CachedInstance.Alive?.PopBackButtonDelegate(CarryHome);
        LetGo();
        if (IsAnythingSelected())
            HideSelection();
        UILayoutBuildDialog.UnlockScroll();
    }

    bool PickUp(bool layoutMode)
    {
        if (SelectedGridCell.Alive?.BuildingObj.Alive is not { } building)
            return false;

        buildingRelocator = building.GetOrAdd<BuildingRelocator>();
        buildingRelocator.SetHomeGridCell(SelectedGridCell!);
        buildingRelocator.SetSelectionOffset(SelectionOffset);
        buildingRelocator.SetBuildingOffset(SelectedBuildingOffset);
        buildingRelocator.SetTouchPosition(FingerInPicture);
        buildingRelocator.SetLayoutMode(layoutMode);
        buildingRelocator.SetMode(BuildingRelocator.Mode.Move);
        return true;
    }

    void LetGo()
    {
        buildingRelocator.Alive?.SetMode(BuildingRelocator.Mode.Release);
        buildingRelocator = null;
    }

    void UpdateLandscape()
    {
        if (TouchCount() == 0 || SelectedGridCell.Alive is not { } source || source.Parent.Alive is not { } grid)
        {
            SetLogicMode(InputMode.Inactive);
            return;
        }

        if (!ScreenPointToTargetPlanePosition(FingerInPicture, source.Transform.Position.Y, out var point)
            || grid.CellAt(point).Alive is not { } cell
            || cell == source || cell == previousGridCell)
            return;

        // Land that is not bought yet lies switched off under its cover.
        if (cell.Host.Active && cell.GetGroundHeight() >= 0 && cell.GetGroundHeight() != source.GetGroundHeight())
            cell.ChangeGroundHeightLayout(source.GetGroundHeight(), animate: true);
        MoveBrush(cell);
    }

    void MoveBrush(GridCell? cell)
    {
        previousGridCell.Alive?.DisableMarker(fade: false);
        cell.Alive?.EnableMarker(BrushColour, fade: false);
        previousGridCell = cell;
    }
}
