/*
 * Puts buildings, decorations and obstacles on a cell and takes them off again, keeping the ground
 * beneath them and the joins of nearby walls in step. A building comes in through CreateBuilding
 * or AttachBuilding and goes through DestroyBuilding, ReleaseBuilding or DetachBuilding. The
 * refreshes of ground and walls read the building's definition through BuildingObj, so they have
 * to run while the building is still attached. Ground is relaid cell by cell over the building's
 * footprint, and a height preview carries over to the new pieces.
 */
namespace Dravon;

public sealed partial class GridCell
{
    /// <summary>Only the anchor of a building has its object.</summary>
    [Runtime] public SceneObject? BuildingObj { get; set; }

    /// <summary>
    /// Looked up on each read, so it turns null as soon as BuildingObj is cleared or destroyed.
    /// </summary>
    public BuildingController? BuildingController => BuildingObj.Alive?.Get<BuildingController>();

    [Runtime] public SceneObject? PlacementObj { get; set; }

    /// <summary>The friendly id of the decoration or obstacle; empty without one.</summary>
    public string PlacementID { get; private set; } = "";

    public static void MoveBuilding(
        GridCell srcCell, int srcRot, GridCell destCell, int destRot, IslandCards? islandCards, bool tweenAllowed)
    {
        // Nothing changes hands on the same cell, so the builder's refresh is enough.
        if (srcCell == destCell)
        {
            Builder.RefreshBuildingOnMove(destCell, islandCards, tweenAllowed);
            return;
        }

        // Has to come before the detach: the footprint is read from the building on this cell, and
        // without one the call returns at once and the old ground would stay.
        srcCell.RefreshGroundUnderBuilding(srcRot, buildingToBeRemoved: true);
        destCell.AttachBuilding(srcCell.DetachBuilding(islandCards), islandCards);

        // Asked of the cell that it left, so that the walls there let go of it too.
        srcCell.RefreshBuilding(created: false, destroyed: false, moved: true, destCell, islandCards);
        Builder.RefreshBuildingOnMove(destCell, islandCards, tweenAllowed);
        // Works only after the attach, because now this cell's building supplies the footprint and
        // the suffix.
        destCell.RefreshGroundUnderBuilding(destRot, buildingToBeRemoved: false);
    }

    public void AttachBuilding(SceneObject? building, IslandCards? islandCards)
    {
        if (building == null)
            return;

        building.Transform.SetParent(Transform);
        BuildingObj = building;
    }

    /// <summary>
    /// Hands over the building without a parent. It is neither pooled nor destroyed, so the caller
    /// has to attach it elsewhere or get rid of it; null if there was none.
    /// </summary>
    public SceneObject? DetachBuilding(IslandCards? islandCards)
    {
        var building = BuildingObj.Alive;
        building.Alive?.Transform.SetParent(null);
        BuildingObj = null;
        return building;
    }

    /// <param name="async">The player sees it happen; false while the island is built.</param>
    /// <param name="layoutPlacement">It stays hidden until the layout editor has found it a place.</param>
    public void CreateBuilding(IslandCards? islandCards, bool async = false, bool layoutPlacement = false)
    {
        if (islandCards == null || Builder.CreateBuilding(this, islandCards).Alive is not { } building)
            return;

        // A building that still awaits its place gets no ground and no announcement, as it does
        // not cover these cells yet.
        if (layoutPlacement)
        {
            building.SetVisibilityControlActive(true);
            building.AwaitsPlace = true;
        }
        else if (islandCards.GetBuildingCardAtLocation(Location) is { } card)
        {
            if (async)
                Announce(card);
            RefreshGroundUnderBuilding(card.GridA, buildingToBeRemoved: false);
        }

        RefreshBuildingOnCreate(islandCards);
    }

    public void DestroyBuilding(IslandCards? islandCards, bool fx)
    {
        if (islandCards == null || BuildingObj == null)
            return;

        if (fx)
            ShowClearing();
        // Rotation 0 stands in when the card has already left the list.
        var rotation = islandCards.GetBuildingCardAtLocation(Location)?.GridA ?? 0;
        // Precedes the release, which clears BuildingObj and with it the definition that names the
        // cells to restore.
        RefreshGroundUnderBuilding(rotation, buildingToBeRemoved: true);
        ReleaseBuilding(islandCards);
        BuildingController.ForceRefreshAllBoosters(); // it may have been one
    }

    public void ReleaseBuilding(IslandCards? islandCards)
    {
        if (BuildingObj == null)
            return;

        // The wall test reads the sub-type from BuildingObj, so the neighbours have to be told
        // before it is cleared.
        RefreshBuildingOnDestroy(islandCards);
        // A scene that is still active has not reached the end that would switch its host off, so
        // that is done here before the object goes back to the pool.
        foreach (var scene in BuildingObj.AllBelow<ActionScene>(inactive: false))
        {
            if (scene.DisableOnCompletion)
                scene.Host.Active = false;
        }

        Pooled.Release(BuildingObj);
        BuildingObj = null;
    }

    public void ReleaseObjs(IslandCards? islandCards)
    {
        ReleaseBuilding(islandCards);
        ReleaseGround();
    }

    /// <summary>Lays the ground that the building wants under it, or the plain ground again.</summary>
    public void RefreshGroundUnderBuilding(int rotation, bool buildingToBeRemoved)
    {
        // Without a building nothing is relaid, so call this after attaching and before detaching.
        if (BuildingController.Alive?.GetBuildingCardDefinition() is not { } definition)
            return;

        var suffix = buildingToBeRemoved ? "" : definition.GroundCodeSuffix();
        foreach (var cell in CellsUnder(definition, rotation))
            cell.ReplaceGround(suffix, buildingToBeRemoved);
    }

    /// <summary>Has the neighbours of a wall join up anew.</summary>
    public void RefreshBuilding(
        bool created, bool destroyed, bool moved, GridCell? destinationCell, IslandCards? islandCards)
    {
        // The destination is whichever cell holds the building at the time of the call.
        // MoveBuilding passes the new cell, since the old one is already empty and would fail the
        // wall test.
        if (destinationCell == null
            || destinationCell.BuildingController.Alive?.BuildingSubType != BuildingCardDefinition.BuildingSubTypeWall)
            return;

        if (created || destroyed || moved)
            RefreshNeighbourBuildings(islandCards);
        // A move touches two rings of neighbours, the one left behind and the one reached.
        if (moved)
            destinationCell.RefreshNeighbourBuildings(islandCards);
    }

    public void RefreshBuildingOnCreate(IslandCards? islandCards) =>
        RefreshBuilding(created: true, destroyed: false, moved: false, this, islandCards);

    public void RefreshBuildingOnDestroy(IslandCards? islandCards) =>
        RefreshBuilding(created: false, destroyed: true, moved: false, this, islandCards);

    public void RefreshBuildingOnMove(IslandCards? islandCards) =>
        RefreshBuilding(created: false, destroyed: false, moved: true, this, islandCards);

    /// <summary>
    /// Only marks the neighbours' buildings dirty. Directions that lead off the grid and cells
    /// without a building are skipped.
    /// </summary>
    public void RefreshNeighbourBuildings(IslandCards? islandCards)
    {
        for (var direction = 0; direction < Hex.Directions; direction++)
            grid.Alive?.Cell(Location.GetNeighbour(direction)).Alive?.BuildingController.Alive?.SetDirty();
    }

    public void CreatePlacement(MetaCard card)
    {
        if (Builder.CreateIslandAssetInstance(card.FID)?.GameObject.Alive is not { } placement)
            return;

        (PlacementObj, PlacementID) = (placement, card.FID);
        placement.Transform.SetParent(Transform, keepWorld: false);
        // Read after the parent is set without keeping the world pose, so it is the placement's
        // own scale and not one adjusted to the parent.
        var scale = placement.Transform.LocalScale * Builder.IslandScalar();
        // GridA counts sixths of a turn, so 2 gives 120 degrees.
        placement.Transform.SetLocal(Vector3.Zero, Quaternion.Euler(0, card.GridA * 60, 0), scale);
        placement.Active = true;
    }

    public void DestroyPlacement(bool fx)
    {
        if (PlacementObj == null)
            return;

        if (fx)
            ShowClearing();
        Destroy(PlacementObj);
        (PlacementObj, PlacementID) = (null, "");
    }

    void Announce(MetaCard card)
    {
        // The unbought building that PlaceBuilding_Async shows only plays its effect; the
        // completion sound is for real ones.
        if (card.IsFakeCard())
        {
            UIGame.PlayBuildingEffect(BuildingObj, "Appear");
            return;
        }

        if (card.FID.HasPrefix(BuildingCardDefinition.Headquarters))
            MenuMode_MainMenu.CheckForLessons();
        Audio.Post("Hud/Structure/Complete", Host);
    }

    void ShowClearing()
    {
        Pooled.Show(GameResourceHolder.Instance.Alive?.GetBuildingVFXPrefab("TileClear"), Transform.Position);
        Audio.Post("Hud/Structure/Tile_Clear", Host);
    }

    /// <summary>The new piece takes over a preview that is shown or under way.</summary>
    void ReplaceGround(string suffix, bool buildingToBeRemoved)
    {
        // Both are read before the old piece is replaced. In an editor level a glide may be at 0.3
        // on its way to 0.5: the new piece then starts at 0.3 and glides on to 0.5. A resting
        // piece gives equal values and needs no tween.
        var start = GroundObj.Alive?.Transform.LocalPosition ?? Vector3.Zero;
        var target = GetGroundLocalPosition();
        if (GroundObj == null)
            SetGroundHeight(0);

        if (Builder.CreateGround(this, GetGroundCode() + suffix, buildingToBeRemoved).Alive is not { } ground)
            return;

        ground.Transform.LocalPosition = start;
        if (start != target)
            groundTweenID = Glide(ground, target).Id;
    }
}
