namespace Dravon;

/// <summary>
/// The sea around a grid as one mesh of hexagons: open water, and two rings that grade it towards the land.
/// </summary>
/// <remarks>A corner is black where it touches the ring inside its own, and white elsewhere.</remarks>
public sealed class OceanMesh(GridInfo info, Predicate<GridLocation> isLand, Func<GridLocation, Vector3> cellPosition)
{
    const int Border = 3;
    const int OpenWater = 0, Land = 1, FirstRing = 2, SecondRing = 3;
    const int Corners = Hex.Directions;

    /// <summary>The outermost corners are pulled this far out, towards the horizon.</summary>
    const float Reach = 1500;

    readonly int[,] rings = new int[info.Rows + (2 * Border), info.Columns + (2 * Border)];

    /// <summary>A bit for each neighbour that belongs to the ring inside.</summary>
    readonly int[,] edges = new int[info.Rows + (2 * Border), info.Columns + (2 * Border)];

    int LastRow => rings.GetLength(0) - 1;

    int LastColumn => rings.GetLength(1) - 1;

    /// <returns>Three parts: open water, the ring that touches the land, and the ring around that.</returns>
    public Mesh Build()
    {
        foreach (var (row, column) in Cells(margin: 0))
            rings[row, column] = isLand(LocationOf(row, column)) ? Land : OpenWater;
        GrowRing(FirstRing);
        GrowRing(SecondRing);

        var water = Cells(margin: 0).Where(cell => rings[cell.Row, cell.Column] != Land).ToArray();
        var vertices = new Vector3[water.Length * (Corners + 1)];
        var colours = new Colour[vertices.Length];
        List<int>[] parts = [[], [], []];
        foreach (var (index, (row, column)) in water.Index())
        {
            var first = index * (Corners + 1);
            AddHexagon(row, column, vertices.AsSpan(first, Corners + 1), colours.AsSpan(first, Corners + 1));
            for (var corner = 0; corner < Corners; corner++)
                parts[Math.Max(rings[row, column] - Land, 0)].AddRange(
                    [first, first + 1 + corner, first + 1 + ((corner + 1) % Corners)]);
        }

        var mesh = new Mesh { Name = "Ocean" };
        mesh.SetVertices(vertices);
        mesh.SetUv(
            0, Array.ConvertAll(vertices, point => new Vector2(point.X / info.GridWidth, point.Z / info.GridHeight)));
        mesh.SetColours(colours);
        foreach (var (part, triangles) in parts.Index())
            mesh.SetTriangles(triangles.ToArray(), part);
        return mesh;
    }

    IEnumerable<(int Row, int Column)> Cells(int margin) =>
        from row in Enumerable.Range(margin, LastRow + 1 - (2 * margin))
        from column in Enumerable.Range(margin, LastColumn + 1 - (2 * margin))
        select (row, column);

    GridLocation LocationOf(int row, int column) =>
        new(info.FirstRow + row - Border, info.FirstColumn + column - Border);

    void GrowRing(int ring)
    {
        foreach (var (row, column) in Cells(margin: 1).Where(cell => rings[cell.Row, cell.Column] == OpenWater))
        {
            var location = LocationOf(row, column);
            for (var n = 0; n < Corners; n++)
            {
                var neighbour = location.GetNeighbour(n);
                if (rings[row + neighbour.Row - location.Row, column + neighbour.Column - location.Column] == ring - 1)
                    edges[row, column] |= 1 << n;
            }

            if (edges[row, column] != 0)
                rings[row, column] = ring;
        }
    }

    void AddHexagon(int row, int column, Span<Vector3> vertices, Span<Colour> colours)
    {
        var location = LocationOf(row, column);
        var centre = vertices[0] = cellPosition(location);
        var radius = info.CellHeight / MathF.Sqrt(3);
        for (var corner = 0; corner < Corners; corner++)
        {
            var offset = Quaternion.Euler(0, (60 * corner) - 30, 0) * Vector3.Forward * radius;
            vertices[1 + corner] =
                Snapped(centre + Stretched(offset, corner, row, column, isOdd: location.Column % 2 != 0));

            var sides = (1 << corner) | (1 << ((corner + Corners - 1) % Corners));
            colours[1 + corner] = (edges[row, column] & sides) == 0 ? Colour.White : Colour.Clear;
            colours[0] += colours[1 + corner] / Corners;
        }
    }

    /// <summary>
    /// Neighbours work out a common corner each from its own middle. Where the last digit differs, the sky shines through.
    /// </summary>
    static Vector3 Snapped(Vector3 point)
    {
        const float PerMetre = 64;
        return new(MathF.Round(point.X * PerMetre) / PerMetre, point.Y, MathF.Round(point.Z * PerMetre) / PerMetre);
    }

    Vector3 Stretched(Vector3 offset, int corner, int row, int column, bool isOdd)
    {
        if (column == 0 && corner is 0 or 4 or 5)
            offset.X = -Reach;
        if (column == LastColumn && corner is 1 or 2 or 3)
            offset.X = Reach;

        // Every other column juts out by half a cell, and is cut level with its neighbours.
        if (row == 0 && (corner is 0 or 1 || (isOdd && corner is 2 or 5)))
            offset.Z = (isOdd ? 0 : offset.Z) + Reach;
        if (row == LastRow && (corner is 3 or 4 || (!isOdd && corner is 2 or 5)))
            offset.Z = (isOdd ? offset.Z : 0) - Reach;
        return offset;
    }
}
