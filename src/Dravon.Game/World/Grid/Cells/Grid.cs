using static Dravon.GridCell;

namespace Dravon;

/// <summary>The hexagonal cells of one island.</summary>
public sealed class Grid : Script
{
    readonly List<GridCell> existing = [];
    GridCell?[,]? cells;

    public GridInfo Info { get; } = new();

    /// <summary>Every cell there is, row by row.</summary>
    public IReadOnlyList<GridCell> AllCells => existing;

    protected override void OnEnabled() => GridManager.Instance.Register(Host.Name, this);

    protected override void OnDisabled()
    {
        if (GridManager.ValidInstance)
            GridManager.Instance.DeRegister(this);
    }

    /// <summary>
    /// Replaces all cells, row by row. The new ones lie at height -1, where nothing can be built.
    /// </summary>
    public Steps Create(IslandCards? islandCards, IReadOnlySet<GridLocation> validLocations, bool editorCollision)
    {
        Destroy(islandCards);
        Info.GridWidth = Info.Columns * Info.CellWidth;
        Info.GridHeight = Info.Rows * Info.CellHeight;
        if (Info.Rows < 1 || Info.Columns < 1)
            yield break;

        cells = new GridCell?[Info.Rows, Info.Columns];
        for (var row = 0; row < Info.Rows; row++)
        {
            yield return null;
            for (var column = 0; column < Info.Columns; column++)
            {
                var location = new GridLocation(Info.FirstRow + row, Info.FirstColumn + column);
                if (validLocations.Contains(location))
                    existing.Add(cells[row, column] = CreateCell(location, editorCollision));
            }
        }
    }

    public void Destroy(IslandCards? islandCards)
    {
        foreach (var cell in existing)
        {
            if (cell == null)
                continue;

            cell.ReleaseObjs(islandCards);
            Destroy(cell.Host);
        }

        existing.Clear();
        cells = null;
    }

    /// <summary>By row and column, counted from the first; empty where the island has no cell.</summary>
    public GridCell?[,]? Cells() => cells;

    public List<GridCell?> Cells(IEnumerable<GridLocation> locations) => [.. locations.Select(Cell)];

    /// <summary>The cells of those locations that the island has, in their order.</summary>
    public List<GridCell> ExistingCells(IEnumerable<GridLocation> locations) =>
        [.. locations.Select(Cell).OfType<GridCell>()];

    public GridCell? Cell(GridLocation location) => Cell(location.Row, location.Column);

    public GridCell? Cell(int row, int column)
    {
        var (y, x) = (row - Info.FirstRow, column - Info.FirstColumn);
        return cells != null && (uint)y < cells.GetLength(0) && (uint)x < cells.GetLength(1) ? cells[y, x].Alive : null;
    }

    public SceneObject? CellObject(GridLocation location) => Cell(location).Alive?.CellObj;

    public SceneObject? CellObject(int row, int column) => Cell(row, column).Alive?.CellObj;

    /// <summary>Relative to the grid's object: columns grow towards +x, rows towards -z.</summary>
    public Vector3 CalculateCellPos(GridLocation location)
    {
        var (rows, columns) = (Info.MapCentre.ToHex() - location.ToHex()).ToGridLocation();
        var offset = (columns & 1) != 0 ? Info.CellZOffsetOdd : Info.CellZOffsetEven;
        return new Vector3(-columns * Info.CellWidth, 0, rows * Info.CellHeight - offset);
    }

    /// <summary>The hexagon that a point lies in, above or below, whether or not the island has a cell there.</summary>
    public Hex HexAt(Vector3 point)
    {
        var fromFirstCell = point - Transform.Position - CalculateCellPos(default);
        return Hex.PointToHex(new Vector2(fromFirstCell.X, -fromFirstCell.Z), Info.Radius);
    }

    public GridCell? CellAt(Vector3 point) => Cell(HexAt(point).ToGridLocation());

    /// <summary>
    /// The first cell that the ray meets, if any: beside the island it ends on the beach or in the sea.
    /// Land that is not bought yet lies switched off under its cover, and still hides what is behind.
    /// </summary>
    public GridCell? GroundAlong(Ray ray)
    {
        for (var level = Info.HeightMax; level >= 0; level--)
        {
            var plane = new Plane(Vector3.Up, -(Transform.Position.Y + level * Info.HeightStep));
            if (ray.Hits(plane, out var distance) && CellAt(ray.At(distance)).Alive is { } cell
                && cell.GetGroundHeight() >= level)
                return cell;
        }

        return null;
    }

    public void InitCellFlags(IslandCards? islandCards)
    {
        if (islandCards == null)
            return;

        ClearCellFlags();
        foreach (var card in islandCards.Cards(CardTypes.Building) ?? [])
        {
            if (card.GetRemoved() || BuildingCardDefinition.Definition(card) is not { } definition)
                continue;

            // Unturned, whatever the card says: stored routes were made over these flags.
            foreach (var location in definition.Footprint(card.Location, rotation: 0))
                Cell(location).Alive?.Flags = FlagsType.PathBuilding | FlagsUnder(definition);
        }
    }

    public void ClearCellFlags() => ClearCellFlags(~FlagsType.None);

    public void ClearCellFlags(FlagsType flags)
    {
        foreach (var cell in existing)
            cell.Flags &= ~flags;
    }

    public void SetCellFlags(FlagsType flags)
    {
        foreach (var cell in existing)
            cell.Flags |= flags;
    }

    public void ClearPathCostExtra()
    {
        foreach (var cell in existing)
            cell.PathCostExtra = 0;
    }

    /// <summary>
    /// The open ground in a cone. It is blocked as it is handed out, so the next pier gets what is left.
    /// </summary>
    public List<GridLocation> GetPierHexesOnAngleSpan(Vector3 centre, Vector3 pierDir, float radAngleSpan)
    {
        var leastCosine = MathF.Cos(radAngleSpan);
        List<GridLocation> cone = [];
        foreach (var cell in existing)
        {
            if (cell.Has(FlagsType.TempBlocked) || !cell.HasGround)
                continue;

            var away = (cell.Transform.Position - centre).Flat;
            if (away.LengthSquared() < 0.0001f)
            {
                cone.Add(cell.Location);
            }
            else if (Vector3.Dot(away.Normalized, pierDir) >= leastCosine)
            {
                cone.Add(cell.Location);
                cell.Flags |= FlagsType.TempBlocked;
            }
        }

        return cone;
    }

    public void SetPierHexesBlockedAllExcept(IEnumerable<GridLocation> locations)
    {
        SetCellFlags(FlagsType.TempBlocked);
        foreach (var location in locations)
            Cell(location).Alive?.Flags &= ~FlagsType.TempBlocked;
    }

    /// <summary>Marks what is shown as standing still. Equal meshes share a draw without being merged.</summary>
    public void BatchGeometry()
    {
        foreach (var renderer in Host.AllBelow<MeshRenderer>(inactive: false))
            renderer.Host.IsStatic = true;
    }

    static FlagsType FlagsUnder(BuildingCardDefinition definition) => definition.BuildingSubType switch
    {
        BuildingCardDefinition.BuildingSubTypeHomeBase => FlagsType.PathHQ | FlagsType.HeightLocked,
        BuildingCardDefinition.BuildingSubTypeWall => FlagsType.PathWall,
        BuildingCardDefinition.BuildingSubTypeRewardTemple or BuildingCardDefinition.BuildingSubTypePvPCarrier =>
            FlagsType.HeightLocked | FlagsType.BoundsIgnore,
        _ => FlagsType.None,
    };

    GridCell CreateCell(GridLocation location, bool editorCollision)
    {
        var cell = new SceneObject($"Cell_{location.Row:D2}_{location.Column:D2}").Add<GridCell>();
        cell.Transform.SetParent(Transform, keepWorld: false);
        cell.Transform.LocalPosition = CalculateCellPos(location);
        cell.Join(this, location, editorCollision);
        cell.SetGroundHeight(-1);
        return cell;
    }
}
