namespace Dravon;

// From the finger coming down to knowing what it wants.
public sealed partial class UIGame
{
    const float LongPressSeconds = 0.5f;

    Vector2 touchPosition;
    GridCell? clickedGridCell;

    /// <summary>From the anchor of a grabbed building to the cell under the finger.</summary>
    public Hex SelectionOffset { get; private set; }

    /// <summary>Where on its cell a grabbed building stood.</summary>
    public Vector3 SelectedBuildingOffset { get; private set; }

    static Vector2 Finger => InputManager.TouchPosition(0).XY;

    public static int TouchCount() => InputManager.TouchCount;

    public bool IsInLayoutRelocateMode() => Mode == InputMode.LayoutRelocate;

    /// <summary>Hands a building that the layout editor has just placed to the finger that brought it.</summary>
    public void StartLayoutRelocate(MetaCard? card)
    {
        touchPosition = Finger;
        if (card == null || MovableAnchor(card).Alive is not { } anchor)
            return;

        Audio.Post(SelectSound, anchor.BuildingObj);
        Grab(card, anchor, anchor, InputMode.LayoutRelocate);
    }

    void OnClick(Vector2 clickPosition)
    {
        if (Camera3D == null || HomeScreen is { InProcessingOverlay: true })
            return;

        if (Mode == InputMode.TrackRewardShip)
        {
            if (TouchCount() == 1)
                TryInvoke(ScreenPointToUISelectable(Finger));
            return; // a press on land only ends the scene
        }

        // The second press of a double click: what the first one was on has just set off.
        if (Mode == InputMode.Inactive && MovesByItself && Press.IsDouble)
            return;

        if (Mode == InputMode.Idle)
            SetLogicMode(InputMode.Inactive);
        if (Mode is InputMode.Inactive or InputMode.PierInfo)
            SetLogicMode(TouchCount() > 1 ? InputMode.DragView : InputMode.DetectIntent);
    }

    /// <summary>Whether a finger on that pixel would reach the island.</summary>
    public bool IsOpenAt(Vector2 screenPoint) =>
        !UIRoot.IsModalActive() && UIRoot.FindControlAt(screenPoint).Alive?.Host == Host;

    /// <summary>The wheel and the right button reach the island through its signs.</summary>
    bool IsUnderPointer(Vector2 pointer) =>
        Mode is InputMode.Inactive or InputMode.Idle or InputMode.DetectIntent or InputMode.DragView
        && HomeScreen is not { InProcessingOverlay: true }
        && UIRoot.FindControlAt(pointer).Alive is { } control
        && (control.Host == Host || control.Transform.IsBelow(Transform.Parent!.Host.Need("Canvas:Labels").Transform));

    void BeginDetectIntent(int previousMode)
    {
        touchPosition = Finger;
        view!.Halt();
        clickedGridCell = null;
        if (previousMode != (int)InputMode.Inactive || TouchCount() == 0)
            return;

        clickedGridCell = TappedCell(touchPosition);
        if (clickedGridCell != null && SelectedGridCell != null
            && SelectedCard is { } card && CardOccupiesLocation(card, clickedGridCell.Location)
            && MovableAnchor(card).Alive is { } anchor)
            Grab(card, anchor, ScreenPointToGridCellOnly(touchPosition).Alive ?? clickedGridCell, InputMode.Relocate);
    }

    void UpdateDetectIntent()
    {
        switch (TouchCount())
        {
            case 0:
                OnFingerLifted();
                break;
            case 1:
                OnFingerHeld();
                break;
            case 2:
                SetLogicMode(InputMode.DragView);
                break;
        }
    }

    void UpdateDragView()
    {
        if (TouchCount() == 0)
            SetLogicMode(InputMode.Inactive);
    }

    void OnFingerHeld()
    {
        touchPosition = Finger;

        // In the step in which it is lifted a finger still counts, but its start is forgotten.
        if (!InputManager.TouchActive(0))
            return;
        if (!LockSelection && Press.HeldSeconds > LongPressSeconds && GrabByLongPress())
            return;
        if (Vector2.Distance(touchPosition, InputManager.TouchStartPosition(0).XY) <= UIRoot.TremblingDistance)
            return;

        var landscapes = !LockSelection
            && clickedGridCell != null && clickedGridCell == SelectedGridCell
            && GetBuildingCardFromLocation(clickedGridCell.Location) == null;
        SetLogicMode(landscapes ? InputMode.Landscape : InputMode.DragView);
    }

    void OnFingerLifted()
    {
        if (LockSelection)
        {
            // The machine must not wait here: it would take the next touch, also one on a button, for this tap.
            SetLogicMode(InputMode.Inactive);
            MovePlaceholder(touchPosition);
            return;
        }

        var selectable = ScreenPointToUISelectable(touchPosition);
        if (selectable == null && !IsAnythingSelected() && TappedCell(touchPosition) == null)
            ExplainWilderness(touchPosition);
        if (selectable == null && SelectedPier != null)
            HideSelection();

        if (!TryInvoke(selectable) && selectable.Alive is UIIndexer pier && pier != SelectedPier)
        {
            ChoosePier(pier);
            return;
        }

        SetLogicMode(InputMode.Inactive);
    }

    void EndDetectIntent(int nextMode)
    {
        clickedGridCell = null;
        if (nextMode != (int)InputMode.Inactive || LockSelection)
            return;

        var cell = TappedCell(touchPosition);
        var taken = cell != null && cell.GetGroundHeight(false) >= 0
            && (SelectedGridCell == null || IsAnotherBuilding(cell)) && TapCell(cell);
        if (!taken && IsAnythingSelected() && !Press.IsDouble) // its first click has just chosen this
            HideSelection();
    }

    /// <summary>Who looks through their buildings clicks each once. On land the click only lets the selected one go.</summary>
    bool IsAnotherBuilding(GridCell cell) =>
        GetBuildingCardFromLocation(cell.Location) is { } card && card.IID != selectedCardID;

    /// <returns>False if what is selected is to be let go.</returns>
    bool TapCell(GridCell cell)
    {
        var card = GetBuildingCardFromLocation(cell.Location);
        var editor = MapEditorManager.Instance;
        if (card != null && MapEditorManager.LayoutEditorOpen && editor.LayoutEditorEraseMode
            && MapEditorManager.LayoutEditorCanRemoveBuildingCard(card))
        {
            editor.LayoutEditorRemoveBuilding(card.IID);
            return false;
        }

        var subType = BuildingCardDefinition.Definition(card)?.BuildingSubType;
        if (subType == BuildingCardDefinition.BuildingSubTypePvPCarrier || !ShowSelection(cell))
            return false;

        if (card != null && Builder.GetGridCell(card.Location).Alive?.BuildingObj.Alive is { } building)
            Audio.Post(SelectSound, building);
        else if (card == null && cell.PlacementObj != null)
            Audio.Post("Hud/Structure/Tile_Select_Palm", cell.PlacementObj);
        return true;
    }

    bool GrabByLongPress()
    {
        if (TappedCell(touchPosition).Alive is not { } cell
            || GetBuildingCardFromLocation(cell.Location) is not { } card
            || MovableAnchor(card).Alive is not { } anchor)
            return false;

        Audio.Post(SelectSound, anchor.BuildingObj);
        ShowSelection(cell);
        Grab(card, anchor, ScreenPointToGridCellOnly(touchPosition).Alive ?? cell, InputMode.Relocate);
        return true;
    }

    void Grab(MetaCard card, GridCell anchor, GridCell underFinger, InputMode mode)
    {
        SelectionOffset = underFinger.Location.ToHex() - anchor.Location.ToHex();
        SelectedBuildingOffset = anchor.BuildingObj!.Transform.LocalPosition;
        if (selectedCardID != card.IID)
            ShowLayout(false, fade: true);
        UpdateSelectedCard(card);
        UpdateSelectedGridCell(anchor);
        SetLogicMode(mode);
    }

    /// <returns>The cell that a building stands on, if it may be picked up now.</returns>
    static GridCell? MovableAnchor(MetaCard card) =>
        BuildingCardDefinition.Definition(card) is { Repositionable: true }
        && Builder.GetGridCell(card.Location).Alive is { } anchor
        && !anchor.AwaitsBuilding
        && anchor.BuildingObj != null && anchor.BuildingObj.Get<BuildingRelocator>() == null
            ? anchor
            : null;

    static bool TryInvoke(UISelectable? selectable)
    {
        if (selectable == null || !selectable.CanInvoke())
            return false;

        selectable.Invoke();
        return true;
    }
}
