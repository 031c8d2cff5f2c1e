namespace Dravon;

// The plan of a raid: where the squad stops, and the two lines along which the camera and its aim glide.
public sealed partial class LevelBuilder
{
    /// <summary>The point at which the route crosses from one cell into the next.</summary>
    /// <param name="Dir">The border's normal, pointing back.</param>
    public readonly record struct RemapPosTarget(int PosIndex, int TargetIndex, Vector3 Dir);

    public const float RouteCameraOffsetXZ = 5, RouteCameraOffsetY = 6;

    /// <summary>How far inside a cell's border the squad stands in a raid.</summary>
    const float StandInset = 1.5f;

    public List<RouteSection>? RouteSections { get; private set; }

    public LinearPath? RouteLinearPathCameraPos { get; private set; }

    public LinearPath? RouteLinearPathCameraTarget { get; private set; }

    public static int AddRoutePoint(List<Vector3> points, Vector3 pos)
    {
        points.Add(pos);
        return points.Count - 1;
    }

    /// <returns>False if there is no route to plan.</returns>
    public bool CreateRouteSections(IslandCards islandCards)
    {
        (RouteSections, RouteLinearPathCameraPos, RouteLinearPathCameraTarget) = (null, null, null);
        if (Route?.CurrentRoute is not { } current || Route.GetCells() is not { Count: > 0 } cells
            || GetAllValidBuildings(islandCards) is not { } buildings)
            return false;

        List<Vector3> positions = [], targets = [];
        var stops = new RouteSection?[cells.Count];
        var crossings = new RemapPosTarget?[cells.Count];
        var entry = Route.GetPierInfoByID(current.PierID) is { } pier ? Opposite(pier.NeighbourIndex) : 0;
        var start = cells[0].Location;
        RouteSections = [new RouteSection { Location = start, Positioner = OnCameraPath(cells[0], false, start) }];

        List<GridLocation> anchors = new(16), touched = new(16);
        foreach (var (i, cell) in cells.Index())
        {
            if (i > 0)
                entry = cells[i - 1].Location.GetIndexFromNeighbour(cell.Location);
            if (IsActiveBuildingAdjacent(cell, buildings, anchors, touched))
                RouteSections.Add(stops[i] = Stop(cell));
            if (i + 1 < cells.Count)
                crossings[i] = Cross(cell, cells[i + 1], positions, targets);
        }

        Straighten(stops, crossings, positions);
        foreach (var (_, index, _) in crossings.OfType<RemapPosTarget>())
        {
            var ahead = Math.Min(index + 1, positions.Count - 1);
            targets[index] = LookPoint(positions[index], (positions[ahead] - positions[ahead - 1]).Flat.Normalized);
        }

        (RouteLinearPathCameraPos, RouteLinearPathCameraTarget) = (new LinearPath(positions), new LinearPath(targets));
        return true;

        RouteSection Stop(GridCell cell)
        {
            CalculateRouteSectionPositioner(cell, entry, false, cell.Location, out var positioner);
            var section = new RouteSection { Location = cell.Location, AttackRequired = true, Positioner = positioner };
            foreach (var (anchor, reached) in anchors.Zip(touched))
            {
                section.AttackInfo.Add(new RouteSectionAttack
                {
                    AttackIndex = cell.Location.GetIndexFromNeighbour(reached),
                    BuildingLocation = anchor,
                    Positioner = OnCameraPath(cell, true, anchor),
                });
            }

            return section;
        }

        RouteSectionPositioner OnCameraPath(GridCell cell, bool hasBuilding, GridLocation buildingLoc)
        {
            CalculateRouteSectionPositioner(cell, entry, hasBuilding, buildingLoc, out var positioner);
            positioner.RouteStepIndexPos = AddRoutePoint(positions, positioner.Pos);
            positioner.RouteStepIndexTarget = AddRoutePoint(targets, positioner.Target);
            return positioner;
        }
    }

    /// <param name="prevCellNeighbourIndex">The direction in which the cell was entered.</param>
    public bool CalculateRouteSectionPositioner(
        GridCell? cell, int prevCellNeighbourIndex, bool hasBuilding, GridLocation buildingLoc,
        out RouteSectionPositioner positioner)
    {
        positioner = new RouteSectionPositioner { RouteStepIndexPos = -1, RouteStepIndexTarget = -1 };
        if (grid == null || cell == null)
            return false;

        CalculateRouteSectionPositionerFromPrevCell(
            cell, prevCellNeighbourIndex, out var pos, out var rot, out var dirXZ);
        var (stand, heading, ahead) = (pos, rot, dirXZ);

        // A building's stand point lies on the cell before it, which may be higher or lower than its own, or sea.
        var building = hasBuilding ? GetGridCell(buildingLoc).Alive?.BuildingController : null;
        if (building != null && building.GetSquadPositionerInfo(ref stand, ref heading, ref ahead))
        {
            // A wall's flank lies exactly between two cells, which need not be level: keep to the route's own.
            if (building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeWall)
            {
                var centre = building.Transform.Position;
                ahead = Vector3.Lerp(ahead, dirXZ, 0.25f).Normalized;
                (stand, heading) = (centre - ahead * (stand - centre).Flat.Length(), MathF.Atan2(ahead.X, ahead.Z));
            }

            if (CellUnder(stand).Alive is { } ground)
                (pos, rot, dirXZ) = (stand with { Y = ground.Transform.Position.Y }, heading, ahead);
        }

        (positioner.Pos, positioner.Rot, positioner.Target) = (pos, rot, LookPoint(pos, dirXZ));
        return true;
    }

    /// <param name="rot">In radians.</param>
    public void CalculateRouteSectionPositionerFromPrevCell(
        GridCell cell, int prevCellNeighbourIndex, out Vector3 pos, out float rot, out Vector3 dirXZ)
    {
        var info = grid!.Info;
        dirXZ = -Direction(Opposite(prevCellNeighbourIndex));
        pos = cell.Transform.Position - (dirXZ * (editorLevel ? info.Radius / 2 : (info.CellHeight / 2) - StandInset));
        rot = MathF.Atan2(dirXZ.X, dirXZ.Z);
    }

    public void ModifyRouteApproachGroundCells(IslandCards? islandCards, List<GridLocation>? buildingsOnRoute)
    {
        foreach (var cell in CellsAt(buildingsOnRoute))
        {
            if (cell.BuildingController.Alive is { } building
                && islandCards?.Card(building.BuildingCardMetaID) is { } card
                && BuildingCardDefinition.Definition(card) is { } definition)
                ModifyRouteApproachGroundCell(building, card, definition);
        }
    }

    /// <summary>Turns the ground in front of the building the way the squad will look.</summary>
    public bool ModifyRouteApproachGroundCell(
        BuildingController? building, MetaCard card, BuildingCardDefinition definition)
    {
        if (building.Alive?.SquadPositioner.Alive?.Transform.Alive is not { } stand
            || definition.GroundCodeSuffix() is ['V' or 'v', ..]
            || GetNearestBuildingCellToPosXZ(stand.Position, card, definition).Alive is not { } cell)
            return false;

        cell.GroundObj.Alive?.Transform.LocalRotation = BestTurn(Vector3.Forward, stand.Forward, step: 1);
        return true;
    }

    static Vector3 LookPoint(Vector3 pos, Vector3 dirXZ) =>
        pos + (dirXZ * RouteCameraOffsetXZ) + (Vector3.Up * RouteCameraOffsetY);

    /// <summary>
    /// Moves the crossing before each stop onto the run to that stop. It stays on its border, unless the squad halts
    /// before it: the building stands on the route's own cell, and the way leads round it to its front.
    /// </summary>
    void Straighten(RouteSection?[] stops, RemapPosTarget?[] crossings, List<Vector3> positions)
    {
        for (var i = 1; i < stops.Length; i++)
        {
            if (stops[i] is not { } stop || crossings[i - 1] is not var (index, _, normal))
                continue;

            var earlier = i >= 2 && crossings[i - 2] is { } before ? positions[before.PosIndex] : (Vector3?)null;
            if ((stops[i - 1]?.AttackInfo[0].Positioner.Pos ?? earlier) is not { } from)
                continue;

            var (attack, border) = (stop.AttackInfo[0], positions[index]);
            var stand = attack.Positioner.Pos;
            if (attack.AttackIndex < 0 && GetGridCell(attack.BuildingLocation).Alive is { } cell)
            {
                positions[index] = HalfwayRound(cell.Transform.Position, from, stand);
                continue;
            }

            var run = (stand - from).Normalized;
            var approach = Vector3.Dot(run, normal);
            if (Maths.Near(approach, 0))
                continue;

            // A run that almost follows the border would meet it far outside the cell, behind cliffs.
            var onRun = from + (run * (Vector3.Dot(border - from, normal) / approach));
            positions[index] += (onRun - border).Flat.ClampLength(grid!.Info.Radius / 2);
        }
    }

    static Vector3 HalfwayRound(Vector3 centre, Vector3 from, Vector3 to)
    {
        var (start, end) = ((from - centre).Flat, (to - centre).Flat);
        var turn = Quaternion.Euler(0, start.SignedAngleTo(end, Vector3.Up) / 2, 0);
        var point = centre + turn * start.Normalized * ((start.Length() + end.Length()) / 2);
        return point with { Y = MathF.Max(from.Y, to.Y) };
    }

    /// <summary>Plans the raid, and makes the land fit for its fights.</summary>
    void PlanFights(IslandCards islandCards)
    {
        // Walls are attacked from a side that chance decides: the second plan must draw what the first one drew.
        var luck = Rand.GetRandState().CurState;
        CreateRouteSections(islandCards);
        if (LevelFights(islandCards))
        {
            Rand.GetRandState().CurState = luck;
            CreateRouteSections(islandCards);
        }

        foreach (var cell in StandCells().Concat(CellsUnderCamera()))
            cell.DestroyPlacement(fx: false);
    }

    /// <summary>Brings each building of the raid to the height from which it is fought.</summary>
    /// <remarks>
    /// One step of ground is three men high: across it, squad and defenders would neither see nor hit each other.
    /// </remarks>
    /// <returns>Whether any ground has moved.</returns>
    bool LevelFights(IslandCards islandCards)
    {
        // The squad may stand on the ground of a large building that it attacks only later, and that moves with it.
        var passes = 0;
        while (passes < Attacks().Count() && LevelEachFight(islandCards))
            passes++;
        return passes > 0;
    }

    bool LevelEachFight(IslandCards islandCards)
    {
        var changed = false;
        foreach (var attack in Attacks())
        {
            var card = islandCards.GetBuildingCardAtLocation(attack.BuildingLocation);
            if (card == null || CellUnder(attack.Positioner.Pos).Alive?.GetGroundHeight() is not { } height)
                continue;

            foreach (var cell in CellsAt(card.GridLocations()).Where(cell => cell.GetGroundHeight() != height))
            {
                cell.SetGroundHeight(height);
                changed = true;
            }
        }

        return changed;
    }

    IEnumerable<RouteSectionAttack> Attacks() => (RouteSections ?? []).SelectMany(section => section.AttackInfo);

    /// <summary>Where the squad stands in its fights. Before a large building that may be off the route.</summary>
    IEnumerable<GridCell> StandCells() =>
        Attacks().Select(attack => CellUnder(attack.Positioner.Pos)).OfType<GridCell>();

    /// <summary>On its way between the fights it would run into trees and rocks.</summary>
    IEnumerable<GridCell> CellsUnderCamera()
    {
        if (RouteLinearPathCameraPos is not { } way)
            yield break;

        for (var length = 0f; length < way.TotalLength; length += grid!.Info.Radius / 2)
        {
            if (CellUnder(way.Position(length / way.TotalLength)).Alive is { } cell)
                yield return cell;
        }
    }

    /// <returns>Null over the sea.</returns>
    GridCell? CellUnder(Vector3 point)
    {
        var land = AllCells().Where(cell => cell.GroundObj != null).Select(cell => cell.Location);
        var nearest = NearestCell(point, land);
        return nearest != null && QOR.Math.MagnitudeXZ(nearest.Transform.Position - point) <= grid!.Info.Radius
            ? nearest
            : null;
    }

    RemapPosTarget? Cross(GridCell cell, GridCell next, List<Vector3> positions, List<Vector3> targets)
    {
        var back = next.Location.GetIndexFromNeighbour(cell.Location);
        if (back < 0)
            return null;

        var higher = next.GetGroundHeight() < cell.GetGroundHeight() ? cell : next;
        var border = next.Transform.Position + (Direction(back) * (grid!.Info.CellHeight / 2));
        border.Y = higher.Transform.Position.Y;

        // Where the camera looks from here is known only when all points are.
        return new RemapPosTarget(AddRoutePoint(positions, border), AddRoutePoint(targets, border), Direction(back));
    }
}
