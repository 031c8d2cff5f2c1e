using FlagsType = Dravon.ArchGridCell.FlagsType;

namespace Dravon;

/// <summary>The cells of the sea map: which lie open, which can be uncovered next, and the fog over the rest.</summary>
public sealed class ArchGrid : Script
{
    /// <summary>This type's plot is found by what it is, not by a number.</summary>
    const int PvPPlotType = 3;

    /// <summary>A cell's fog is a flat tent: its corners lie this much lower than its middle.</summary>
    const float FogSag = 0.1f;

    const float PlaneSpeed = 22, PlaneHeight = 2.5f, PlaneSeconds = 0.6f;

    public ArchGridInfo Info = new();

    /// <summary>Hangs over each covered cell.</summary>
    public SceneObject? Cloud;

    /// <summary>Flies over a cell that is being uncovered.</summary>
    public SceneObject? Plane;

    /// <summary>Row by row.</summary>
    readonly List<ArchGridCell> cells = [];

    /// <summary>Cells for which a request is on its way to the server.</summary>
    public List<GridLocation> UncoverBuffer { get; } = [];

    public List<GridLocation> ChestSoldBuffer { get; } = [];

    public List<GridLocation> ArchDropSoldBuffer { get; } = [];

    public IReadOnlyList<ArchGridCell> Cells => cells;

    /// <summary>Of a cell with a radius of 1, clockwise.</summary>
    public static Vector3 Corner(int index)
    {
        var (sin, cos) = MathF.SinCos((60 * index - 30) * Maths.DegToRad);
        return new(sin, 0, cos);
    }

    public Steps Create(int rows, int columns)
    {
        (Info.Rows, Info.Columns) = (rows, columns);
        for (var row = Info.FirstRow; row < Info.FirstRow + rows; row++)
        {
            yield return Packaged.RoomToShow;
            for (var column = Info.FirstColumn; column < Info.FirstColumn + columns; column++)
            {
                var cell = new SceneObject($"Cell_{row:D2}_{column:D2}").Add<ArchGridCell>();
                cell.Transform.SetParent(Transform, keepWorld: false);
                cell.Transform.LocalPosition = CalculateCellPos(row, column);
                cell.Create(this, new(row, column));
                cells.Add(cell);
            }
        }
    }

    public Vector3 CalculateCellPos(int row, int column) => new(
        (column + 0.5f) * Info.CellWidth,
        Info.CellYOffsetStart + row * Info.CellYOffsetStep,
        (column % 2 == 0 ? Info.CellZOffsetEven : Info.CellZOffsetOdd) - (row + 0.5f) * Info.CellHeight);

    public ArchGridCell? Cell(GridLocation location)
    {
        var (row, column) = (location.Row - Info.FirstRow, location.Column - Info.FirstColumn);
        return (uint)row < Info.Rows && (uint)column < Info.Columns
            ? cells.ElementAtOrDefault(row * Info.Columns + column)
            : null;
    }

    public Steps AttachPlots()
    {
        var map = ArchipelagoManager.Instance;
        foreach (var cell in cells)
        {
            var (type, index) = map.GetPlotTypeAndIndex(cell.Row, cell.Column);
            if (type == 0 || map.PlotPrefabs.ElementAtOrDefault(type).Alive is not { } template)
                continue;

            yield return Packaged.RoomToShow;
            cell.AttachPlot(template, type == PvPPlotType ? UIPlotBase.NoIndex : index, map.PlotTheme(type));
        }
    }

    /// <summary>Works out the state of every cell anew, and shows it.</summary>
    public void SetCellAvailability(int[,] radarLevels, int[,] revealCosts)
    {
        foreach (var cell in cells)
            cell.Flags = radarLevels[cell.Row, cell.Column] == 0 ? FlagsType.Bought : FlagsType.NotAvailable;
        foreach (var location in ArchipelagoManager.UncoveredCells)
            Cell(location).Alive?.Flags = FlagsType.Bought;
        foreach (var location in UncoverBuffer)
            Cell(location).Alive?.Flags = FlagsType.FakeBought;

        var plane = ArchipelagoManager.SearchPlaneLevel;
        foreach (var cell in cells)
        {
            var needed = radarLevels[cell.Row, cell.Column];
            if (cell.Flags == FlagsType.NotAvailable && needed != -1 && needed <= plane + 1 && cell.HasBoughtNeighbour())
                cell.Flags = needed <= plane ? FlagsType.Available : FlagsType.NeedPlane;

            cell.ShowState(needed, revealCosts[cell.Row, cell.Column]);
        }

        CreateMesh();
    }

    /// <summary>The search plane comes from home, which is the middle cell, and flies on over the edge of the map.</summary>
    /// <returns>Holds until it is over the cell.</returns>
    public Wait Search(ArchGridCell cell)
    {
        var over = cell.Transform.Position + Vector3.Up * PlaneHeight;
        var way = (cell.Transform.Position - cells[cells.Count / 2].Transform.Position).Normalized * PlaneSpeed;
        var plane = Plane!.Copy(Host);
        plane.SetLayer((int)Layers.User_UI3D, below: true);
        (plane.Transform.Position, plane.Transform.Rotation) = (over - way * PlaneSeconds, Quaternion.Look(way));
        Audio.Post("Hud/Map_Search");

        cell.AwaitsPlane = true;
        return Tween.Move(plane, over, PlaneSeconds).Then(() =>
        {
            cell.AwaitsPlane = false;
            Tween.Move(plane, over + way, seconds: 1).Then(() => Destroy(plane));
        });
    }

    public void AttachChests()
    {
        foreach (var (card, cell) in Unsold(MiscCards.SeaChest, ChestSoldBuffer))
            cell.AttachChest(card);
        foreach (var (card, cell) in Unsold(MiscCards.SeaCrate, ArchDropSoldBuffer))
            cell.AttachArchDrop(card);
    }

    /// <summary>Takes the cells away, and all that stands on them.</summary>
    public void Destroy()
    {
        ReleasePlots();
        cells.ForEach(cell => Destroy(cell.Alive?.Host));
        cells.Clear();
    }

    void ReleasePlots()
    {
        // A plot under the clouds has never woken, so it would not hear of its end, and would leave its sign behind.
        foreach (var plot in Host.AllBelow<UIPlotBase>())
            plot.Destroy();
    }

    IEnumerable<(MetaCard, ArchGridCell)> Unsold(string friendlyID, List<GridLocation> sold)
    {
        foreach (var card in ProfileManager.Instance.GetFriendlyCards(friendlyID))
        {
            if (!sold.Contains(card.Location) && Cell(card.Location).Alive is { } cell)
                yield return (card, cell);
        }
    }

    /// <summary>One mesh in three parts: covered cells, those next in line, and open ones.</summary>
    void CreateMesh()
    {
        List<Vector3> points = [];
        List<Vector2> withinCell = [];
        List<int>[] parts = [[], [], []];
        foreach (var cell in cells)
        {
            var part = parts[cell.IsUncovered ? 2 : cell.Flags == FlagsType.NotAvailable ? 0 : 1];
            var (first, middle) = (points.Count, cell.Transform.LocalPosition);
            points.Add(middle);
            withinCell.Add(new(0.5f));
            for (var corner = 0; corner < Hex.Directions; corner++)
            {
                points.Add(middle + Corner(corner) * Info.Radius + Vector3.Down * FogSag);
                withinCell.Add((Vector2.One + Corner(corner).XZ) / 2);
                part.AddRange(first, first + 1 + corner, first + 1 + (corner + 1) % Hex.Directions);
            }
        }

        var mesh = new Mesh();
        mesh.SetVertices([.. points]);
        mesh.SetUv(0, [.. points.Select(point => point.XZ / new Vector2(Info.GridWidth, Info.GridHeight))]);
        mesh.SetUv(1, [.. withinCell]);
        for (var part = 0; part < parts.Length; part++)
            mesh.SetTriangles([.. parts[part]], part);

        mesh.RecalculateBounds();
        var holder = Host.GetOrAdd<MeshHolder>();
        Destroy(holder.SharedMesh);
        holder.SharedMesh = mesh;
    }
}
