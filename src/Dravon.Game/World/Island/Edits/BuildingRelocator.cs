namespace Dravon;

/// <summary>Carries a building after the finger and puts it down. It sits on the building until it has landed.</summary>
public sealed class BuildingRelocator : Script
{
    public enum Mode { Inactive, Move, Release }

    public enum RelocatorAction
    {
        None,
        MoveBuilding,
        PlaceBuilding,
        ReturnBuildingToLayoutPanel,
        ReturnBuildingToHomeCell,
    }

    const float LiftHeight = 5, LiftSeconds = 0.33f, FollowRate = 10;

    readonly LogicControllerBase logicController = new();
    readonly List<GridCell> footprint = [];

    GridCell homeGridCell = null!, currentCell = null!;
    Hex selectionOffset;
    Vector3 buildingOffset;
    Vector2 touchPosition;

    /// <summary>Under the finger, or where it left the land: a building that lags behind still arrives there.</summary>
    Vector3? ground;

    float heightOffset;
    Tween? tweenDescr;
    bool releaseEnd, landed, layoutMode, firstUpdate, firstValidLocation;

    static IslandCards? Island => MissionManager.GetIslandCards();
    static LandscapingManager Edits => LandscapingManager.Instance;

    MetaCard? HomeCard => Island?.GetBuildingCardAtLocation(homeGridCell.Location);
    bool FitsHere => currentCell.IsLayoutValid(homeGridCell, Island, null);

    protected override void OnCreated()
    {
        logicController.RegisterLogicMode((int)Mode.Inactive, null, null);
        logicController.RegisterLogicMode((int)Mode.Move, _ => Lift(), Follow);
        logicController.RegisterLogicMode((int)Mode.Release, _ => Drop(), AwaitLanding, _ => Destroy(this));
    }

    protected override void OnStep() => logicController.UpdateController();

    // Hidden with its island it could neither land nor hear the answer.
    protected override void OnDisabled()
    {
        if (!GameLoop.Quitting && GetMode() == Mode.Release)
            Stand();
    }

    protected override void OnDestroyed()
    {
        if (!GameLoop.Quitting && GetMode() == Mode.Move && currentCell != null && homeGridCell != null
            && currentCell != homeGridCell)
            ShowLayoutAt(homeGridCell);
    }

    public void SetHomeGridCell(GridCell cell) => homeGridCell = cell;

    /// <param name="offset">From the building's anchor to the cell under the finger.</param>
    public void SetSelectionOffset(Hex offset) => selectionOffset = offset;

    /// <param name="offset">Where on its anchor the building stands.</param>
    public void SetBuildingOffset(Vector3 offset) => buildingOffset = offset with { Y = 0 };

    public void SetTouchPosition(Vector2 position) => touchPosition = position;

    public void SetLayoutMode(bool inLayoutEditor) => layoutMode = inLayoutEditor;

    /// <summary>For a screen that goes from under the finger: nobody has chosen a place.</summary>
    public void PutBack()
    {
        ShowLayoutAt(homeGridCell);
        Stand();
    }

    /// <summary>Instead of the finger, between picking it up and letting go.</summary>
    public void CarryTo(GridCell cell) => ShowLayoutAt(cell);

    /// <summary>To where it was picked up, which is the tray for one that has come from there.</summary>
    public void CarryHome()
    {
        ShowLayoutAt(homeGridCell);
        firstValidLocation = false;
    }

    public void SetMode(Mode mode) => logicController.SetLogicMode((int)mode);

    public Mode GetMode() => (Mode)Math.Max(logicController.CurrentMode, 0);

    void Lift()
    {
        currentCell = homeGridCell;
        tweenDescr?.Cancel();
        Audio.Post("Hud/Structure/Lift", Host);
        heightOffset = Transform.LocalPosition.Y;
        tweenDescr = Tween.Value(Host, heightOffset, LiftHeight, LiftSeconds, height => heightOffset = height)
            .Ease(Ease.OutCubic);
        if (!layoutMode)
            ShowLayout(homeGridCell, show: true);
        UpdateBuildConfirmationStatus();
        if (HomeCard is { } card)
            IslandManager.Instance.OnBuildingStartMove(card);
        (firstUpdate, firstValidLocation, ground) = (true, false, null);

        // A quick hand has let go by the next step.
        if (layoutMode)
            Follow();
    }

    void Follow()
    {
        if (UIGame.Instance.Alive?.Camera3D.Alive is not { } camera)
            return;

        var ray = camera.ScreenRay(touchPosition);
        ground = OverCell(ray) ?? OverOpenWater(ray) ?? ground;
        if (ground is not { } place)
            return;

        var target = place + buildingOffset + Vector3.Up * heightOffset;
        if (layoutMode && firstUpdate)
        {
            Transform.Position = target;
            if (AwaitsItsMachine())
                return;

            Show();
        }
        else
        {
            Transform.Position = Vector3.LerpClamped(Transform.Position, target, FollowRate * Clock.Delta);
        }

        firstUpdate = false;
    }

    /// <summary>From the layout tray it comes hidden.</summary>
    void Show() => homeGridCell.BuildingController.Alive?.SetVisibilityControlActive(false);

    /// <summary>A gun fresh from the layout tray would be shown as an empty mount.</summary>
    bool AwaitsItsMachine() =>
        Host.Below<EnemyBaseSpawn>(inactive: false).Alive is { } spawn
        && (!spawn.HasSpawned || spawn.Transform.ChildCount == 0);

    /// <returns>Where the anchor belongs while the finger is over the island.</returns>
    Vector3? OverCell(Ray ray)
    {
        if (UIGame.Instance.ScreenPointToGridCellOnly(touchPosition, out var hit).Alive is not { } touched
            || touched.Parent.Alive is not { } grid
            || grid.Cell((touched.Location.ToHex() - selectionOffset).ToGridLocation()).Alive is not { } target)
            return null;

        var groundHeight = (target.GroundObj.Alive ?? target.Host).Transform.LocalPosition.Y;
        var met = Meet(ray, MathF.Max(grid.Transform.Position.Y, groundHeight + hit.Y));
        if (target != currentCell || IsFirstPlaceFromTray(target))
        {
            Audio.Post("Hud/Structure/Move", Host);
            ShowLayoutAt(target);
            firstValidLocation |= FitsHere;
            UpdateBuildConfirmationStatus();
        }

        return met - (touched.Transform.Position - target.Transform.Position);
    }

    /// <summary>The game has put it there, but out of sight: only now the player chooses that place.</summary>
    bool IsFirstPlaceFromTray(GridCell target) => layoutMode && !firstValidLocation && target == homeGridCell;

    Vector3? OverOpenWater(Ray ray) =>
        layoutMode && homeGridCell.Parent.Alive is { } grid ? Meet(ray, grid.Transform.Position.Y) : null;

    static Vector3? Meet(Ray ray, float height) =>
        ray.Hits(new Plane(Vector3.Up, -height), out var distance) ? ray.At(distance) : null;

    void Drop()
    {
        Show(); // a quick hand lets go before its machine has come
        homeGridCell.BuildingController.Alive?.AwaitsPlace = false;
        if (layoutMode && !UIGame.Instance.IsOpenAt(touchPosition))
            CarryHome(); // over the tray the player has thought better of it

        var card = HomeCard;
        (releaseEnd, landed) = (true, false);
        var standing = card != null && homeGridCell.BuildingObj != null;
        switch (ChooseOutcome())
        {
            case RelocatorAction.MoveBuilding when standing:
                (card!.GridX, card.GridY) = (currentCell.Column, currentCell.Row);
                GridCell.MoveBuilding(homeGridCell, card.GridA, currentCell, card.GridA, Island, tweenAllowed: true);
                UIGame.Instance.UpdateSelectedGridCell(currentCell);
                releaseEnd = false;
                Run(MoveBuilding_Async(card));
                break;
            case RelocatorAction.PlaceBuilding when standing:
                releaseEnd = false;
                Run(MoveBuilding_Async(card!));
                break;
            case RelocatorAction.ReturnBuildingToLayoutPanel:
                ShowLayout(currentCell, show: false);
                currentCell = homeGridCell;
                MapEditorManager.Instance.LayoutEditorRemoveBuilding(card);
                break;
            case RelocatorAction.ReturnBuildingToHomeCell:
                ShowLayoutAt(homeGridCell);
                break;
        }

        // A building that went back to the tray has left the island, and this component with it.
        if (!Host.ActiveInHierarchy)
            return;

        UpdateBuildConfirmationStatus();
        Audio.Post("Hud/Structure/Place", Host);
        Descend();
    }

    void Stand()
    {
        tweenDescr?.Cancel();
        Transform.LocalPosition = currentCell.GetGroundLocalPosition() + buildingOffset;
        Destroy(this);
    }

    RelocatorAction ChooseOutcome() => (FitsHere, Moved: currentCell != homeGridCell, layoutMode) switch
    {
        (true, true, _) => RelocatorAction.MoveBuilding,
        (true, false, false) => RelocatorAction.None,
        (true, false, true) when firstValidLocation => RelocatorAction.PlaceBuilding,
        (_, _, true) => RelocatorAction.ReturnBuildingToLayoutPanel,
        (false, _, false) => RelocatorAction.ReturnBuildingToHomeCell,
    };

    void Descend()
    {
        tweenDescr?.Cancel();
        landed = false;
        tweenDescr = Tween.Move(Host, currentCell.GetGroundLocalPosition() + buildingOffset, LiftSeconds, local: true)
            .Ease(Ease.InOutCubic)
            .Then(Land);
    }

    void Land()
    {
        landed = true;
        var card = Island?.GetBuildingCardAtLocation(currentCell.Location) ?? HomeCard;
        UIGame.PlayLanding(currentCell, card);
    }

    void AwaitLanding()
    {
        if (releaseEnd && landed)
            SetMode(Mode.Inactive);
    }

    Steps MoveBuilding_Async(MetaCard card)
    {
        if (card.IsFakeCard())
        {
            var placeholder = CardDefinitionManager.Instance.FakeCard;
            (placeholder.GridX, placeholder.GridY) = (card.GridX, card.GridY) = (currentCell.Column, currentCell.Row);
            ProfileManager.Instance.CardsDirty = true;
        }
        else
        {
            yield return Wait.For(Commit(card));
            if (BuildingCardDefinition.Definition(card) is { IsHeadquarters: true })
            {
                // What stands on a route is set on the ground anew: in the air it would flash down and up again.
                yield return Wait.While(() => !landed);
                if (Island is { } island)
                    LevelBuilder.Instance.RenewRoutes(island);
            }
        }

        releaseEnd = true;
        IslandManager.Instance.OnBuildingEndMove(GetIslandCardByIID(card.IID) ?? card);
    }

    /// <summary>In a layout or a resource base the move is only queued: their screens send it.</summary>
    /// <remarks>It is handed over within this step. The player may turn away in the next, which ends this routine.</remarks>
    Steps Commit(MetaCard card)
    {
        var inRBase = RBaseManager.Instance.EnteredRBase;
        var sends = !inRBase && !MapEditorManager.LayoutEditorOpen;

        // What waits from earlier goes first, so that a refusal of this move undoes nothing else.
        if (sends)
            Edits.FlushHomeRequests();

        Edits.AddRequest(new BuildMoveRequest(card.IID, currentCell.Row, currentCell.Column, card.GridA, 0, inRBase));
        var heights = currentCell.RecordGroundHeights();
        ChangeHeights(LevelGround);
        if (!sends)
            yield break;

        var answer = new ServerWait();
        Edits.FlushHomeRequests(answer.Done);
        yield return answer;
        if (!answer.Failed)
            yield break;

        ChangeHeights(() => currentCell.RestoreGroundHeights(heights));
        MoveBuildingBackOnError(card.IID);
    }

    /// <summary>The headquarters locks the height of its cells, and takes the lock along.</summary>
    void ChangeHeights(Action change)
    {
        currentCell.Parent.Alive?.ClearCellFlags(GridCell.FlagsType.HeightLocked);
        change();
        currentCell.Parent.Alive?.InitCellFlags(Island);
    }

    /// <summary>The cell rises to its previewed ground and takes the building along, which is there already.</summary>
    void LevelGround()
    {
        var offset = currentCell.GetGroundLocalPosition();
        currentCell.BakeGroundHeight();
        Transform.LocalPosition -= offset;
    }

    void MoveBuildingBackOnError(MetaID id)
    {
        if (GetIslandCardByIID(id) is { } card)
        {
            (card.GridX, card.GridY) = (homeGridCell.Column, homeGridCell.Row);
            GridCell.MoveBuilding(currentCell, card.GridA, homeGridCell, card.GridA, Island, tweenAllowed: false);
            UIGame.Instance.UpdateSelectedGridCell(homeGridCell);
            ShowLayoutAt(homeGridCell);
            Descend();
        }

        ServerErrorHandler.ProcessServerError();
    }

    static MetaCard? GetIslandCardByIID(MetaID id) =>
        (RBaseManager.Instance.EnteredRBase
            ? RBaseManager.Instance.RBaseIslandCards
            : MapEditorManager.Instance.EditorIslandCards(refresh: true))?.Card(id);

    void ShowLayoutAt(GridCell cell)
    {
        ShowLayout(currentCell, show: false);
        ShowLayout(cell, show: true);
        currentCell = cell;
    }

    /// <summary>Marks the cells that the building would cover, and previews how they would be levelled.</summary>
    void ShowLayout(GridCell cell, bool show)
    {
        // A decoration that was cleared away in the player's hand leaves the cells that it was last shown on.
        var card = HomeCard;
        if (card == null && show)
            return;

        var valid = card != null && cell.IsLayoutValid(homeGridCell, Island, footprint);
        var definition = BuildingCardDefinition.Definition(card);
        var level = GridCell.AverageGroundHeight(footprint);
        foreach (var covered in footprint)
        {
            if (card == null)
                covered.DisableMarker(fade: false);
            UIGame.DisplayBuildingHexMarkers(show, fade: false, valid, card, definition, covered);
            covered.SetGroundHeightTemporary(show && valid ? level : covered.GetGroundHeight());
        }

        var arrows = cell.Host.Below(UIGame.ArrowsName);
        if (!show || definition == null)
            Destroy(arrows);
        else if (arrows == null)
            UIGame.Instance.PlaceArrows(cell, buildingOffset + cell.GetGroundLocalPosition(), footprint, card?.IID);
    }

    /// <summary>A building that is not bought yet can be confirmed only where it fits.</summary>
    void UpdateBuildConfirmationStatus()
    {
        if (UIGame.SelectedCard?.IsFakeCard() == true)
            UIBuildConfirmation.SetOKButtonState(currentCell.BuildingObj == Host ? currentCell.IsLayoutValid() : FitsHere);
    }
}
