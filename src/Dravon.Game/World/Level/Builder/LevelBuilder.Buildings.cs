/*
 * Creates, places and turns the buildings of the grid cells, and brings them back in line when
 * cards or the route change. CreateBuilding adds an effect where a building is replaced and leaves
 * the making to CreateBuildingInternal. Place and RefreshBuildingOnMove both take the rotation
 * from GetBuildingTransform, which in a raid depends on the current route; so a change of route
 * calls for RefreshBuildingsOnRouteChange. NoteTurn records the card's turn on the building, and
 * ValidateBuildingsAndPlacements compares the two to find buildings that have fallen behind.
 */
namespace Dravon;

public sealed partial class LevelBuilder
{
    const float DefaultBuildingRotation = 180;
    const float TurnSeconds = 0.25f;

    /// <summary>Builds the model's building of this cell. One that replaces another comes with a puff.</summary>
    public BuildingController? CreateBuilding(GridCell? gridCell, IslandCards islandCards)
    {
        if (grid == null || gridCell == null)
            return null;

        var card = islandCards.GetCardAtLocation(gridCell.Location, CardTypes.Building);
        var definition = BuildingCardDefinition.Definition(card);
        // This must be asked before CreateBuildingInternal releases the old building; in a cell
        // that is still empty there is no effect.
        if (gridCell.BuildingObj != null && card != null && definition != null)
        {
            // Effects are chosen in three sizes: no layout or one cell gives 1, seven cells give
            // 7, and anything else, such as four, gives 3.
            var size = definition.Layout?.Length switch { null or 1 => 1, 7 => 7, _ => 3 };
            var puff = PlayUpgradeEffect(size, GetHexBuildingPosition(gridCell, card, definition), Quaternion.Identity);
            if (puff.Alive?.Below<MaterialColorTintMessage>(inactive: false).Alive is { } tint)
            {
                tint.RefreshSwapList();
                tint.SetElement(card.Element());
                tint.ApplyColours();
            }
        }

        return CreateBuildingInternal(gridCell, card, definition, islandCards);
    }

    public BuildingController? CreateBuildingInternal(
        GridCell? gridCell, MetaCard? card, BuildingCardDefinition? definition, IslandCards islandCards)
    {
        if (gridCell == null || card == null || definition == null)
            return null;

        // The old building goes first, so a missing asset or a model without a controller leaves
        // the cell without a new building and the result null.
        gridCell.ReleaseBuilding(islandCards);
        if (CreatePiece(card.FID, gridCell.Transform, requiresScaling: false).Alive is not { } piece)
            return null;

        if (piece.Get<BuildingController>().Alive is not { } building)
        {
            Log.Error($"The model of {card.FID} is no building");
            Destroy(piece);
            return null;
        }

        if (ShowResourceLabels)
        {
            piece.GetOrAdd<ResourceItem>().LinkToCard(card);
            piece.Get<PVPCarrierUI>().Alive?.LinkToGameObject(piece);
        }

        // The piece came inactive and is switched on last, so it is placed, tied to its card and
        // given its route state before it shows.
        Place(building, gridCell, card, islandCards);
        building.Initialise(gridCell, islandCards, card);
        gridCell.BuildingObj = piece;
        building.OnRoute = IsBuildingOnRoute(card);
        IslandDetail.ShowBelow(piece, near: !editorLevel);
        // Colliders go on the part called Body alone; a model without one gets none here.
        LetTapsMeet(piece.Below("Body"));
        InstallIslandClanEmblems(piece);
        piece.Active = true;
        return building;
    }

    /// <summary>
    /// Position is in world space. If the cell, card, definition or prefab is missing, the results
    /// are zero and the default half turn.
    /// </summary>
    public void GetBuildingTransform(
        GridCell? gridCell, MetaCard? card, BuildingCardDefinition? definition, IslandCards islandCards,
        out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (Vector3.Zero, Quaternion.Euler(0, DefaultBuildingRotation, 0));
        // The controller is read from the prefab, not from the piece in the scene, whose present
        // turn would otherwise be counted into the new one.
        if (gridCell == null || card == null || definition == null
            || FactoryOf(definition.AssetKey(islandCards.GetAssetLOD()))?.Prefab.Alive?.Get<BuildingController>()
                .Alive is not { } template)
            return;

        position = GetHexBuildingPosition(gridCell, card, definition);
        rotation = GetHexBuildingRotation(card, definition, template, position);
    }

    /// <summary>The middle of the footprint, as high as its highest cell.</summary>
    public Vector3 GetHexBuildingPosition(GridCell? gridCell, MetaCard? card, BuildingCardDefinition? definition)
    {
        if (gridCell == null || definition?.Layout == null)
            return Vector3.Zero;

        Vector3[] points = [.. CellsAt(GetBuildingLocations(card, definition)).Select(cell => cell.Transform.Position)];
        if (points.Length == 0)
            return Vector3.Zero;

        // With the map editor on, the building's own cell sets the height instead. Own cell at 1
        // and a neighbour at 4 give 1 there, and 4 elsewhere.
        var height = editorLevel && MapEditorManager.Instance.MapEditorEnabled
            ? gridCell.Transform.Position.Y
            : points.Max(point => point.Y);
        // Averaging gives the middle across the ground; the averaged height is thrown away for the
        // one chosen above.
        return (points.Aggregate(Vector3.Add) / points.Length) with { Y = height };
    }

    /// <summary>As its card says; but in a raid, a building turns its face to where the squad will stand.</summary>
    public Quaternion GetHexBuildingRotation(
        MetaCard card, BuildingCardDefinition definition, BuildingController? building, Vector3 buildingPosition)
    {
        var rotation = Quaternion.Euler(0, DefaultBuildingRotation, 0);
        // GridA counts sixths of a turn on top of the default half turn.
        if (editorLevel || !definition.CanFaceRoute())
            return Turn(card.GridA) * rotation;

        // Only a rule list of exactly two entries sets the step, by its second; otherwise it is 1.
        // A step of zero or less means the building keeps the default rotation, and it must not
        // reach BestTurn, whose loop would never end.
        var step = definition.RotationRules is [_, var rule] ? rule : 1;
        if (step <= 0 || building.Alive?.FocalPointObject.Alive is not { } focalPoint
            || !GetBuildingAttackFromRoutePosition(card, definition, out var attackPos))
            return rotation;

        return BestTurn(focalPoint.Transform.Forward, attackPos - buildingPosition, step);
    }

    /// <summary>Where the current route first meets the building.</summary>
    public bool GetBuildingAttackFromRoutePosition(
        MetaCard card, BuildingCardDefinition definition, out Vector3 attackPos)
    {
        // The position counts only when the method returns true.
        attackPos = Vector3.Zero;
        if (Route?.CurrentRoute is not { Route: { } cells } current)
            return false;

        // A gun is fought from the first cell next to it. Turned away, it would draw the squad round to its far side, which
        // may be the sea or another building.
        var isGun = definition.Attackable() == Attackable.RouteAndAdjacent;
        foreach (var (index, location) in cells.Index())
        {
            var covers = IsBuildingAtLocation(location, card, definition);
            // A gun or a building of several cells is met from the route cell itself, a
            // single-cell building from the cell before it. If the route enters such a building at
            // index 3, the squad stands at index 2; at index 0 there is no cell before, so the
            // index is held at 0.
            var standOff = isGun || definition.Layout?.Length > 1 ? location : cells[Math.Max(index - 1, 0)];
            if (!(isGun ? IsBuildingAdjacentToCell(location, card, definition, out _) : covers)
                || GetGridCell(standOff).Alive is not { } cell)
                continue;

            attackPos = cell.Transform.Position;
            // What remains is a route that begins on the building itself. The position is then
            // moved half a cell towards the pier, since it would otherwise lie within the
            // footprint and give a poor direction to face. Without a known pier the search goes on
            // to the next cell.
            if (index > 0 || !covers)
                return true;

            if (Route.GetPierInfoByID(current.PierID) is { } pier)
            {
                attackPos += Direction(pier.NeighbourIndex) * (grid!.Info.CellHeight / 2);
                return true;
            }
        }

        return false;
    }

    public bool IsBuildingOnRoute(MetaCard card) =>
        Route?.IsBuildingOnRoute(card.Location, card, BuildingCardDefinition.Definition(card)) == true;

    /// <summary>
    /// Takes over a building that already belongs to the new cell and gives it the rotation of the
    /// card found there. Without a card it stays as it is, but counts as off the route.
    /// </summary>
    public void RefreshBuildingOnMove(GridCell? gridCell, IslandCards? islandCards, bool tweenAllowed)
    {
        if (islandCards == null || gridCell.Alive?.BuildingController.Alive is not { } building)
            return;

        var card = islandCards.GetBuildingCardAtLocation(gridCell!.Location);
        if (card != null)
        {
            GetBuildingTransform(
                gridCell, card, BuildingCardDefinition.Definition(card), islandCards, out _, out var rotation);
            NoteTurn(building, card);
            building.Transform.SetParent(gridCell.Transform);
            if (tweenAllowed)
            {
                // An earlier turn that is still running would pull against the new one.
                Tween.CancelAll(building.Host);
                Tween.Turn(building.Host, rotation.EulerAngles, TurnSeconds, local: true).Ease(Ease.OutQuad);
            }
            else
            {
                building.Transform.LocalRotation = rotation;
            }
        }

        building.OnRoute = card != null && IsBuildingOnRoute(card);
        building.SetDirty();
    }

    /// <param name="buildingsOnRoute">Comes back with the own cells of the buildings on the current route.</param>
    public void RefreshBuildingsOnRouteChange(IslandCards? islandCards, List<GridLocation> buildingsOnRoute)
    {
        // Emptied before the checks, so that without cards or a route no old entries remain.
        buildingsOnRoute.Clear();
        if (islandCards == null || Route == null)
            return;

        foreach (var card in islandCards.Buildings)
        {
            if (card.GetRemoved() || GetGridCell(card).Alive is not { } cell
                || cell.BuildingController.Alive is not { } building)
                continue;

            var onRoute = IsBuildingOnRoute(card);
            // A gun can be fought from beside the route without lying on it, so in a raid it is
            // turned with each change.
            var mayBeFought = !editorLevel
                && BuildingCardDefinition.Definition(card)?.Attackable() == Attackable.RouteAndAdjacent;
            // The old OnRoute value is read here, before it is overwritten below. That way a
            // building the route has just left is refreshed once more, while one that was off and
            // stays off is skipped.
            if (!onRoute && !building.OnRoute && !mayBeFought)
                continue;

            Place(building, cell, card, islandCards);
            building.OnRoute = onRoute;
            building.SetDirty();
            cell.GroundObj.Alive?.Transform.Rotation = building.Transform.Rotation;
            if (onRoute)
                buildingsOnRoute.Add(card.Location);
        }
    }

    /// <summary>Brings the scene in line with what has happened to the cards while it was not looked at.</summary>
    public void ValidateBuildingsAndPlacements(IslandCards? islandCards)
    {
        if (islandCards == null)
            return;

        // This pass mends cells that hold something, and the pass over the cards afterwards fills
        // those that lack their building. Rebuilding already takes in the card's turn, so the turn
        // is compared only when the card's id still matches.
        foreach (var cell in AllCells())
        {
            if (cell.BuildingController.Alive is { } building)
            {
                var card = islandCards.GetCardAtLocation(cell.Location, CardTypes.Building);
                if (card == null)
                    cell.DestroyBuilding(islandCards, fx: false);
                else if (card.FID != building.BuildingCardFriendlyID)
                    cell.CreateBuilding_MapEditor(islandCards);
                else if (building.Turn != card.GridA)
                    RefreshBuildingOnMove(cell, islandCards, tweenAllowed: false);

                // The call is made for the list it fills, not for its answer. The cells found are
                // then brought to their average height, leaving alone those already there.
                List<GridCell> footprint = [];
                cell.IsLayoutValid(cell, islandCards, footprint);
                var height = GridCell.AverageGroundHeight(footprint);
                foreach (var uneven in footprint.Where(under => under.GetGroundHeight() != height))
                    uneven.ChangeGroundHeight(height, false, false);
            }

            // A placement goes when its card is gone or has become the cleared one.
            if (cell.PlacementObj != null
                && islandCards.GetCardAtLocation(cell.Location, CardTypes.Placement)?.FID
                    is null or PlacementCardDefinition.Cleared)
                cell.DestroyPlacement(fx: false);
        }

        // A move may have been taken back, or a turn may have come to rest on another cell.
        foreach (var card in islandCards.Buildings)
        {
            // A cell that awaits its building is left to whatever will bring it.
            if (GetGridCell(card).Alive is { AwaitsBuilding: false } cell && cell.BuildingObj == null)
                cell.CreateBuilding_MapEditor(islandCards);
        }
    }

    /// <summary>The turn, by whole steps of sixths, that points one direction most nearly along another.</summary>
    static Quaternion BestTurn(Vector3 from, Vector3 to, int step)
    {
        const float Tie = 1e-5f;
        var (best, bestScore) = (0, float.MinValue);
        // The step must be above zero. Step 2 tries turns 0, 2 and 4; step 3 tries 0 and 3.
        for (var sixths = 0; sixths < Hex.Directions; sixths += step)
        {
            var score = Vector3.Dot(Turn(sixths) * from.Flat.Normalized, to.Flat.Normalized);
            // A later turn must win by more than the tie margin, so rounding cannot decide. With
            // step 3 and a target square to the side, both turns score about 0 and turn 0 stays.
            if (score > bestScore + Tie)
                (best, bestScore) = (sixths, score);
        }

        return Turn(best);
    }

    /// <summary>
    /// Gives null when the holder, the effect or the pools are missing, which the caller accepts.
    /// </summary>
    static SceneObject? PlayUpgradeEffect(int size, Vector3 position, Quaternion rotation) =>
        GameResourceHolder.Instance.Alive?.GetBuildingVFXPrefab($"BuildingUpgrade{size}").Alive is { } effect
            ? SceneManager.ObjectPools?.Instantiate(
                effect, position, rotation, SceneManager.GetPartition(PartitionID.VFX).Transform)
            : null;

    void Place(BuildingController building, GridCell cell, MetaCard card, IslandCards islandCards)
    {
        // The position comes in world space and is brought into the cell's own, while the rotation
        // is used as a local one unchanged.
        GetBuildingTransform(
            cell, card, BuildingCardDefinition.Definition(card), islandCards, out var position, out var rotation);
        (building.Transform.LocalPosition, building.Transform.LocalRotation) =
            (cell.Transform.ToLocal(position), rotation);
        NoteTurn(building, card);
    }

    void NoteTurn(BuildingController building, MetaCard card)
    {
        // Recorded at once, even while a tween is still turning the model, so that validation does
        // not take a turn under way for one that was missed.
        building.Turn = card.GridA;
        RenewGroundDetail();
    }
}
