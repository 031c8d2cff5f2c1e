namespace Dravon;

/// <summary>The land that the squad stands on.</summary>
public static class SquadGround
{
    /// <summary>The height of the land that is nearest, seen from above; null without an island.</summary>
    public static float? HeightAt(Vector3 point) => Nearest(point).Height;

    /// <summary>Whether there is land of that height: no cliff, and neither the beach nor the sea around the cells.</summary>
    public static bool IsLevel(Vector3 point, float height)
    {
        var (land, from) = Nearest(point);
        if (land == null)
            return true;

        // A cell has corners to its left and right, and sides above and below.
        var side = LevelBuilder.Instance.GetGrid!.Info.CellHeight / 2 + 0.1f;
        var (x, z) = (MathF.Abs(from.X), MathF.Abs(from.Y));
        return MathF.Abs(land.Value - height) < 1 && z < side && z + MathF.Sqrt(3) * x < 2 * side;
    }

    /// <returns>Its height, and the way from its middle to the point.</returns>
    static (float? Height, Vector2 From) Nearest(Vector3 point)
    {
        if (LevelBuilder.Instance.GetGrid.Alive?.AllCells is not { } cells)
            return default;

        var (nearest, least) = (default(GridCell), float.MaxValue);
        for (var i = 0; i < cells.Count; i++)
        {
            var apart = Vector2.DistanceSquared(cells[i].Transform.Position.XZ, point.XZ);
            if (apart < least && cells[i].GroundObj != null)
                (nearest, least) = (cells[i], apart);
        }

        // Not the cell's own height: a cliff that stood in the camera's way has sunk.
        return nearest == null ? default
            : (nearest.GroundObj!.Transform.Position.Y, point.XZ - nearest.Transform.Position.XZ);
    }
}
