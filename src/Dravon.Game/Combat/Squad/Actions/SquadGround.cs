namespace Dravon;

/// <summary>The land that the squad stands on.</summary>
public static class SquadGround
{
    /// <summary>The height of the land that is nearest, seen from above; null without an island.</summary>
    public static float? HeightAt(Vector3 point)
    {
        if (LevelBuilder.Instance.GetGrid.Alive?.AllCells is not { } cells)
            return null;

        var (nearest, least) = (default(GridCell), float.MaxValue);
        for (var i = 0; i < cells.Count; i++)
        {
            var apart = Vector2.DistanceSquared(cells[i].Transform.Position.XZ, point.XZ);
            if (apart < least && cells[i].GroundObj != null)
                (nearest, least) = (cells[i], apart);
        }

        // Not the cell's own height: a cliff that stood in the camera's way has sunk.
        return nearest.Alive?.GroundObj!.Transform.Position.Y;
    }
}
