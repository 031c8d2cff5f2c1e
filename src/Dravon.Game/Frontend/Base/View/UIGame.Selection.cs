namespace Dravon;

// What is selected: a cell, perhaps with the building that covers it, or else a pier.
public sealed partial class UIGame
{
    const string SelectSound = "Hud/Structure/Select";

    readonly bool[] showPierPath = new bool[Hex.Directions];
    MetaID? selectedCardID;
    ModalToolTipDialog? tooltipDialog;

    /// <summary>Looked up afresh, so null also when the card has gone.</summary>
    public static MetaCard? SelectedCard =>
        Instance.Alive?.selectedCardID is { } id ? MissionManager.GetIslandCards()?.Card(id) : null;

    public GridCell? SelectedGridCell { get; private set; }

    [Runtime]
    public UIIndexer? SelectedPier
    {
        get;
        set
        {
            if (value == null && field != null)
            {
                Builder.Route?.DisableRouteCellMarkers(field.PierID);
                field.Flash(false);
            }

            field = value;
        }
    }

    /// <summary>Set while a new building waits to be confirmed: no tap selects anything else.</summary>
    [Runtime] public bool LockSelection { get; set; }

    /// <summary>A building is in the player's hand or waits to be confirmed: what would take their eye waits too.</summary>
    public static bool IsPlacingBuilding =>
        CachedInstance.Alive is { LockSelection: true } or { Mode: InputMode.Relocate };

    public bool IsAnythingSelected() => SelectedGridCell != null || SelectedPier != null;

    public bool GetShowingPierPath(int index) => showPierPath.ElementAtOrDefault(index);

    public void SetShowingPierPath(int index, bool state)
    {
        if ((uint)index < showPierPath.Length)
            showPierPath[index] = state;
    }

    /// <summary>Leaves markers and panel as they are.</summary>
    public void UpdateSelectedGridCell(GridCell? gridCell) => SelectedGridCell = gridCell;

    /// <summary>Leaves markers and panel as they are.</summary>
    public void UpdateSelectedCard(MetaCard? card) => selectedCardID = card?.IID;

    /// <returns>False, with nothing changed, if the cell cannot be selected.</returns>
    public bool ShowSelection(GridCell gridCell)
    {
        if (gridCell.BuildingController.Alive is { Host.ActiveInHierarchy: false }
            || (!LockSelection && (UIContextPanel.Refuses(gridCell) || UIContextPanel.AutoCollectResources(gridCell))))
            return false;

        SelectedPier = null;
        ShowLayout(false, fade: true);

        var card = GetBuildingCardFromLocation(gridCell.Location);
        UpdateSelectedGridCell(gridCell);
        UpdateSelectedCard(card);
        ShowLayout(true, fade: true);
        if (!LockSelection)
            UIContextPanel.Show();

        // Of the cells under a large building only its anchor holds it.
        var anchor = card == null ? gridCell : gridCell.Parent.Alive?.Cell(card.Location);
        PlayBuildingEffect(anchor.Alive?.BuildingObj, "Select");
        return true;
    }

    public void HideSelection()
    {
        ShowLayout(false, fade: true);
        (SelectedGridCell, selectedCardID, SelectedPier) = (null, null, null);
        if (UIContextPanel.IsShowing())
            UIContextPanel.Hide(showBottomStrip: true);
    }

    /// <summary>Chooses a pier as a tap on it does, and brings it into the picture.</summary>
    public void ShowPier(int pierID)
    {
        if (Builder.GetPierObjectByID(pierID).Alive?.Get<UIIndexer>().Alive is not { } pier)
            return;

        CenterCameraOn(pier.Transform.Position, tutorialZoom: false);
        ChoosePier(pier);
    }

    void ChoosePier(UIIndexer pier)
    {
        HideSelection();
        SelectedPier = pier;
        SetLogicMode(InputMode.PierInfo);
    }

    void BeginPierInfo(int previousMode)
    {
        if (SelectedPier.Alive is not { } pier)
            return;

        if (!RBaseManager.Instance.EnteredRBase && !pier.IsThisPierUnlocked())
        {
            ExplainLockedPier(pier);
            SelectedPier = null;
            return;
        }

        if (!RBaseManager.Instance.EnteredRBase)
            TutorialDialog.DoPierSelectEarly();
        pier.Flash(true);
        pier.Pulse();
        UIContextPanel.Show();
        SetLogicMode(InputMode.Inactive);
    }

    void UpdatePierInfo()
    {
        if (tooltipDialog == null || !tooltipDialog.Showing)
            SetLogicMode(InputMode.Inactive);
    }

    void ExplainWilderness(Vector2 clickPosition)
    {
        if (Builder.GetGrid.Alive?.GroundAlong(Camera3D!.ScreenRay(clickPosition)).Alive is { Host.Active: false } wild)
            ModalToolTipDialog.ShowTip(Camera3D!, wild.Transform.Position, TextManager.Msg("TOOLTIP_LandWild"));
    }

    void ExplainLockedPier(UIIndexer pier)
    {
        const int CellsOff = 2;
        const float Lift = 3;
        if (Builder.GetGrid.Alive is not { } grid)
            return;

        var hex = grid.HexAt(pier.Transform.Position) + Hex.Scale(Hex.Direction(pier.PierID), CellsOff);
        var place = grid.Transform.Position + grid.CalculateCellPos(hex.ToGridLocation()) + Vector3.Up * Lift;
        tooltipDialog = ModalToolTipDialog.ShowTip(
            Camera3D!, place, TextManager.Msg("PIERTOOLTIP_UnlockInfo"), ModalToolTipDialog.VerticalLayout.Below);
    }
}
