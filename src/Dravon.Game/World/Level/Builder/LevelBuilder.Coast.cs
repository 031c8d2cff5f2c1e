using System.Diagnostics.CodeAnalysis;

namespace Dravon;

public sealed partial class LevelBuilder
{
    public const float SeaLevelInMission = -3.5f, SeaLevelInEditor = -2.5f;

    /// <summary>How far a pier reaches out from its cell.</summary>
    const float PierLength = 11.5f;

    static readonly string[] OceanMaterials = ["ISL_InspectorOcean", "ISL_InspectorOceanToCoast", "ISL_InspectorCoast"];

    Mesh? oceanMesh;
    Box cachedIslandBounds;

    /// <summary>Null until the extent of the island that was built last is known.</summary>
    List<Vector3>? cachedIslandEdges;

    /// <summary>The palms and bushes of a captain's beach, all in one.</summary>
    public MeshHolder? BeachPlants => coastlineObj.Alive?.Below<MeshHolder>("Plants").Alive;

    /// <summary>The middle of land and piers; null without an island.</summary>
    public Vector3? IslandMiddle => GetIslandCentreRadius(out var centre, out _, out _, out _, out _) ? centre : null;

    /// <summary>The sea around a mission's island, which has no beach of its own.</summary>
    public void GenerateCoastlineAndOceanMesh()
    {
        Discard(ref coastlineObj);
        if (grid == null || quadrantObj == null)
            return;

        Destroy(oceanMesh);
        oceanMesh = new OceanMesh(
            grid.Info, location => GetGridCell(location).Alive?.GroundObj != null, grid.CalculateCellPos).Build();
        coastlineObj = new SceneObject("Coastline");
        coastlineObj.Transform.SetParent(quadrantObj.Transform, keepWorld: false);
        coastlineObj.Transform.LocalPosition = Vector3.Up * (editorLevel ? SeaLevelInEditor : SeaLevelInMission);
        coastlineObj.Add<MeshHolder>().SharedMesh = oceanMesh;
        var renderer = coastlineObj.Add<MeshRenderer>();
        renderer.CastShadows = false;
        renderer.SharedMaterials =
            Array.ConvertAll(OceanMaterials, name => GameResourceHolder.Instance.Alive?.GetReferencedMaterial(name));
    }

    public void CreateBespokeBeach()
    {
        Discard(ref coastlineObj);
        coastlineObj = CreateDecoration("BeachFull", "BeachFullPvP01", quadrantObj);
    }

    public IslandBeachComponents? GetIslandBeachComponents() =>
        coastlineObj.Alive?.Below<IslandBeachComponents>().Alive;

    public void SetTempleBeachActive(bool active) => GetIslandBeachComponents().Alive?.SetTempleActive(active);

    public void SetHelicopterFlyByActive(bool active) => GetIslandBeachComponents().Alive?.SetHelicopterActive(active);

    public SceneObject? GetHelicopter() => GetIslandBeachComponents().Alive?.GetHelicopter();

    public TimelineController? GetHelicopterTimeline() => GetIslandBeachComponents().Alive?.GetHelicopterTimeline();

    public SceneObject? GetHarbour() => GetIslandBeachComponents().Alive?.GetHarbour();

    public HarbourController? GetHarbourController(HarbourController.HarbourID id) =>
        GetIslandBeachComponents().Alive?.GetHarbourController(id);

    /// <summary>The extent of land and piers.</summary>
    /// <param name="edges">Points of the outline: the ends of each row, and the heads of the piers.</param>
    public bool GetIslandCentreRadius(
        out Vector3 centre, out float radiusX, out float radiusZ, out Box bounds,
        [NotNullWhen(true)] out List<Vector3>? edges)
    {
        if (grid != null && cachedIslandEdges == null)
            MeasureIsland(grid.Info.Radius);

        edges = grid == null ? null : cachedIslandEdges;
        bounds = edges == null ? default : cachedIslandBounds;
        (centre, radiusX, radiusZ) = (bounds.Center, bounds.Extents.X, bounds.Extents.Z);
        return edges != null;
    }

    /// <summary>The extent as the size of the grid suggests it.</summary>
    public bool GetIslandCentreRadiusRough(out Vector3 centre, out float radius, bool accurate, int extraHexes)
    {
        (centre, radius) = (Vector3.Zero, 0);
        if (grid == null)
            return false;

        var info = grid.Info;
        var middle = new GridLocation(info.FirstRow + (info.Rows / 2), info.FirstColumn + (info.Columns / 2));
        centre = GetGridCell(middle).Alive?.Transform.Position
            ?? grid.Transform.Position + grid.CalculateCellPos(middle);
        var hexes = accurate ? Math.Max(info.Rows, info.Columns) : Math.Min(info.Rows, info.Columns) + extraHexes;
        radius = hexes * info.Radius;
        return true;
    }

    void MeasureIsland(float cellRadius)
    {
        var corner = new Vector3(cellRadius, 0, cellRadius);
        List<Vector3> points = [], edges = [];
        var land = AllCells().Where(cell => cell.GroundObj != null && !cell.Has(GridCell.FlagsType.BoundsIgnore));
        foreach (var row in land.GroupBy(cell => cell.Location.Row, cell => cell.GroundObj!.Transform.Position))
        {
            points.AddRange(row.SelectMany(point => (Vector3[])[point - corner, point + corner]));
            edges.AddRange([row.First() - corner, row.Last() + corner]);
        }

        foreach (var (pier, cell) in StandingPiers())
        {
            var outward = Direction(pier.NeighbourIndex);
            var head = cell.Transform.Position + (outward * PierLength);
            var side = new Vector3(-outward.Z, 0, outward.X) * cellRadius;
            points.Add(head);
            edges.AddRange([head + side, head - side]);
        }

        if (points.Count > 0)
            (cachedIslandBounds, cachedIslandEdges) =
                (Box.FromCorners(points.Aggregate(Vector3.Min), points.Aggregate(Vector3.Max)), edges);
    }
}
