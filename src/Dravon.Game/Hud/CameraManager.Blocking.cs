using static Dravon.BlockingCell;

namespace Dravon;

// Finds what would hide the fight, while the camera travels to it.
public sealed partial class CameraManager
{
    const string ShadowCasterShader = "QOR/PointLights/InvisibleShadowCaster";
    const string GlowShader = "QOR/Particles/Additive  + glow screen mask + flashing";
    const float SquadReach = 2.5f;
    const float Cos30 = 0.8660254f;

    readonly List<BlockingCell> blockingCells = [];
    readonly Dictionary<string, Shader?> blockingShaderRemap = [];
    Shader? blockingShaderDefault;
    bool blockingCellsActive;

    /// <summary>What blocks one attack does not change while the camera travels to it.</summary>
    Obstacles? obstacles;

    sealed record Obstacles(
        RouteSectionAttack Attack, GridCell BaseCell, List<GridCell> OnAttack, List<GridCell> OnRoute,
        (SceneObject Wilds, float Height)[] Covers);

    public IReadOnlyList<BlockingCell> BlockingCells => blockingCells;

    static LevelBuilder Builder => LevelBuilder.Instance;

    /// <summary>A mode that wants them asks in every step. False puts everything back at once.</summary>
    public void BlockingCellsSetActive(bool active)
    {
        blockingCellsActive = active;
        if (active)
            return;

        foreach (var blocker in blockingCells)
            blocker.Restore();
        blockingCells.Clear();
        obstacles = null;
    }

    public bool BlockingCellsAnyBlending() =>
        blockingCells.Exists(static blocker => blocker is { Active: true, Blend: < 1 });

    public void BlockingCellsUpdate()
    {
        if (!blockingCellsActive)
        {
            BlockingCellsSetActive(false);
            return;
        }

        blockingCellsActive = false;
        if (GetMode() == CameraMode.FollowRoute)
        {
            BlockingCellsMarkUnused();
            BlockingCellsDetectAndAdd();
            BlockingCellsUpdateExisting();
        }
        else if (GetMode() == CameraMode.Shooter && BlockingCellsAnyBlending())
        {
            BlockingCellsUpdateExisting();
        }
    }

    void BuildBlockingShaderRemap(LevelComponents level)
    {
        blockingShaderDefault = level.BlockingShaderDefault;
        blockingShaderRemap["QOR/VUX_Buildings"] = level.BlockingShaderBuilding;
        blockingShaderRemap["QOR/VUX_GunsAlt"] = level.BlockingShaderGuns;
        blockingShaderRemap["QOR/Diffuse/DiffuseTextureSpecular"] = level.BlockingShaderSpecular;
        blockingShaderRemap["QOR/PointLights/DiffusePointLightsSway"] = level.BlockingShaderSpecularSway;
        blockingShaderRemap[GlowShader] = null;
    }

    void BlockingCellsMarkUnused()
    {
        foreach (var blocker in blockingCells)
            blocker.Active = false;
    }

    void BlockingCellsDetectAndAdd()
    {
        Combat.GetCurrentRouteSectionAndAttack(out _, out var attack);
        if (obstacles?.Attack != attack)
            obstacles = attack == null ? null : FindObstacles(attack);
        if (obstacles == null)
            return;

        foreach (var cell in obstacles.OnAttack)
            BlockingCellAdd(cell, obstacles.BaseCell, BlockingType.OnAttack);
        if (Combat.GetRouteProgressCamera() is > 0 and < 1)
        {
            foreach (var cell in obstacles.OnRoute)
                BlockingCellAdd(cell, obstacles.BaseCell, BlockingType.OnRoute);
        }

        foreach (var (wilds, height) in obstacles.Covers)
            BlockingCellAddCover(wilds, height);
    }

    void BlockingCellsUpdateExisting()
    {
        var culling = CullingManager.CachedInstance.Alive?.IsCullingActive() == true;

        // Nothing moves in the first half of the way, and all has by three quarters.
        var lowering = Maths.InverseLerp(0.5f, 0.75f, Combat.GetRouteProgressCamera());
        for (var i = blockingCells.Count - 1; i >= 0; i--)
        {
            var blocker = blockingCells[i];
            blocker.Update(lowering, cameraSettings.Pos);
            var culled = culling && blocker.Cell.Alive?.GroundObj.Alive is { Active: false };
            if (blocker.Active || (blocker.Blend > 0 && !culled))
                continue;

            blocker.Restore();
            blockingCells.RemoveAt(i);
        }
    }

    Obstacles? FindObstacles(RouteSectionAttack attack)
    {
        if (Combat.GetSectionBuilding(destroyedCheck: false).Alive is not { } building
            || building.ActiveCard?.GridLocations() is not { } target
            || MissionManager.GetIslandCards() is not { } island || Builder.GetGrid.Alive is not { } grid
            || grid.CellAt(attack.Positioner.Pos).Alive is not { } baseCell
            || !GetCameraPositions(
                building.GetCameraViewType(), GetAspectLerp(), out var posOffset, out var targetOffset))
            return null;

        var (eye, lookedAt) = (attack.Positioner.Pos, attack.Positioner.Target);
        ApplyCameraOffset(ref eye, ref lookedAt, posOffset, targetOffset);

        var between = LocationsTowards(grid, baseCell.Transform.Position, eye)
            .Concat(LocationsBeside(grid, attack.Positioner))
            .Concat(building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeHomeBase
                ? LocationsAhead(grid, attack.Positioner, baseCell)
                : [])
            .Except(target)
            .ToList();
        CheckForMultiHexBuildingBlockingCells(island, between);
        SceneObject?[] covers =
            [CheckForLockedSegmentBlockingCells(eye, island), CheckForBeachPlants(eye, attack.Positioner.Pos)];
        return new Obstacles(
            attack, baseCell, grid.ExistingCells(between.Except(target)),
            [.. CheckForDecorationBlockingCells(grid, target)],
            [.. covers.OfType<SceneObject>().Select(cover => (cover, SunkHeight(cover, baseCell)))]);
    }

    /// <summary>
    /// The palms of a cover sink to the squad's feet and no deeper: a wide window shows that nothing lies beneath it.
    /// </summary>
    static float SunkHeight(SceneObject cover, GridCell baseCell)
    {
        var (height, ground) = (cover.Transform.Position.Y, baseCell.Transform.Position.Y);
        var top = cover.AllBelow<MeshRenderer>().Aggregate(height, (top, part) => MathF.Max(top, part.Bounds.Max.Y));
        return ground - (top - height);
    }

    /// <summary>The three neighbours on the camera's side, and a narrow fan of lines up to the camera.</summary>
    static IEnumerable<GridLocation> LocationsTowards(Grid grid, Vector3 stand, Vector3 eye)
    {
        var toNeighbour = (eye - stand).Flat.Normalized * grid.Info.Radius * 2 * Cos30;
        for (var side = -1; side <= 1; side++)
        {
            yield return grid.HexAt(stand + Quaternion.Euler(0, side * 60, 0) * toNeighbour).ToGridLocation();
            var end = stand + Quaternion.Euler(0, side * 15, 0) * (eye - stand);
            foreach (var hex in Hex.Line(grid.HexAt(stand), grid.HexAt(end)))
                yield return hex.ToGridLocation();
        }
    }

    /// <summary>A wall is attacked from a cell's corner, where a cliff may stand in the squad's own ground.</summary>
    static IEnumerable<GridLocation> LocationsBeside(Grid grid, RouteSectionPositioner stand)
    {
        var facing = Quaternion.Euler(0, stand.Rot * Maths.RadToDeg, 0);
        for (var side = -1; side <= 1; side += 2)
            yield return grid.HexAt(stand.Pos + facing * new Vector3(side, 0, -1) * SquadReach).ToGridLocation();
    }

    /// <summary>The squad fights on a headquarters' own forecourt, and a cliff beside it would hide them.</summary>
    static IEnumerable<GridLocation> LocationsAhead(Grid grid, RouteSectionPositioner stand, GridCell baseCell)
    {
        var ahead = Quaternion.Euler(0, stand.Rot * Maths.RadToDeg, 0) * Vector3.Forward * grid.Info.Radius * 2 * Cos30;
        for (var side = -1; side <= 1; side += 2)
        {
            var beside = grid.HexAt(stand.Pos + Quaternion.Euler(0, side * 60, 0) * ahead).ToGridLocation();
            if (grid.Cell(beside).Alive is { } cell && cell.Transform.Position.Y > baseCell.Transform.Position.Y)
                yield return beside;
        }
    }

    /// <summary>A large building goes as a whole if any of its cells does.</summary>
    static void CheckForMultiHexBuildingBlockingCells(IslandCards island, List<GridLocation> candidates)
    {
        foreach (var card in island.Buildings)
        {
            if (card.GridLocations() is { Count: > 1 } covered && covered.Exists(candidates.Contains))
                candidates.AddRange(covered);
        }
    }

    /// <summary>What decorates the route from the last building that was attacked up to the next.</summary>
    static IEnumerable<GridCell> CheckForDecorationBlockingCells(Grid grid, List<GridLocation> target)
    {
        if (!Combat.GetRouteSectionAttackPrevCurr(out var last, out var next) || next == null
            || Builder.Route?.CurrentRoute?.Route is not { } route)
            return [];

        var travelled = route
            .SkipWhile(location => last != null && location != last.BuildingLocation)
            .TakeWhile(location => location != next.BuildingLocation);
        return grid.ExistingCells(travelled.Except(target)).Where(cell =>
            cell.BuildingController.Alive?.GetBuildingCardDefinition()?.BuildingType
            == BuildingCardDefinition.BuildingTypeDecoration);
    }

    /// <summary>The wilderness of a player's locked land, if the camera stands above it.</summary>
    static SceneObject? CheckForLockedSegmentBlockingCells(Vector3 eye, IslandCards island)
    {
        if (Builder.GetIslandType() == LevelBuilder.IslandType.PvE || Builder.QuadrantRoot == null)
            return null;

        var outwards = (eye - Builder.QuadrantRoot.Transform.Position).Flat.Normalized;
        foreach (var (segment, unlocked) in island.GetSegmentsUnlockedFlags().Index())
        {
            if (!unlocked && Vector3.Dot(Quaternion.Euler(0, segment * 60, 0) * Vector3.Forward, outwards) >= Cos30)
                return Builder.IslandCover.Alive?.GetSegment(segment);
        }

        return null;
    }

    /// <summary>The plants of the beach, if one of them stands between the camera and where the squad moves.</summary>
    static SceneObject? CheckForBeachPlants(Vector3 eye, Vector3 stand)
    {
        if (Builder.BeachPlants.Alive is not { } plants || plants.SharedMesh.Alive is not { } mesh)
            return null;

        var toWorld = plants.Transform.LocalToWorld;
        var sight = stand - eye;
        foreach (var vertex in mesh.Vertices)
        {
            var leaf = Vector3.Transform(vertex, toWorld) - eye;
            var share = Math.Clamp(Vector3.Dot(leaf, sight) / sight.LengthSquared(), 0, 1);
            if (Vector3.DistanceSquared(leaf, sight * share) < SquadReach * SquadReach)
                return plants.Host;
        }

        return null;
    }

    void BlockingCellAdd(GridCell cell, GridCell baseCell, BlockingType type)
    {
        if (cell.Alive?.GroundObj == null || baseCell == null || blockingShaderDefault == null)
            return;

        // The cells' own heights: either may still be sunk for the last attack.
        var height = cell.Transform.Position.Y;
        var lowered = MathF.Min(height, baseCell.Transform.Position.Y);
        if (BlockerOf(cell.CellObj) is not { } blocker)
            blockingCells.Add(blocker = new BlockingCell(cell, cell.CellObj, height, lowered, SwitchesFor(cell)));
        blocker.Mark(type, lowered);
    }

    void BlockingCellAddCover(SceneObject cover, float lowered)
    {
        if (BlockerOf(cover) is not { } blocker)
            blockingCells.Add(blocker = new BlockingCell(null, cover, cover.Transform.Position.Y, lowered, []));
        blocker.Mark(BlockingType.OnAttack, lowered);
    }

    BlockingCell? BlockerOf(SceneObject obj)
    {
        foreach (var blocker in blockingCells)
        {
            if (blocker.Obj == obj)
                return blocker;
        }

        return null;
    }

    List<BlockingCellShaderSwitch> SwitchesFor(GridCell cell)
    {
        // The apron of a garage lies flat, and vehicles need it to stand on.
        var garage = cell.BuildingController.Alive?.GetBuildingCardDefinition()?.IsVehicleBunker() == true;
        var ground = cell.GroundObj.Alive?.Below<GroundDetail>();
        var renderers = RenderersOf(cell.BuildingObj)
            .Where(renderer => !garage || renderer.Host.Above<BuildingStaticPart>() == null)
            .Concat(RenderersOf(cell.PlacementObj))
            .Concat(RenderersOf(ground.Alive?.Plants))
            .Concat(RenderersOf(ground.Alive?.Dress));

        List<BlockingCellShaderSwitch> switches = [];
        foreach (var renderer in renderers)
        {
            for (var slot = 0; slot < renderer.MaterialCount; slot++)
            {
                var shader = renderer.SharedMaterialAt(slot).Alive?.Shader.Name ?? "";
                var seeThrough = blockingShaderRemap.GetValueOrDefault(shader, blockingShaderDefault);
                switches.Add(new BlockingCellShaderSwitch(renderer, slot, seeThrough, shader != ShadowCasterShader));
            }
        }

        return switches;

        static MeshRenderer[] RenderersOf(SceneObject? root) =>
            root.Alive?.AllBelow<MeshRenderer>() ?? [];
    }
}
