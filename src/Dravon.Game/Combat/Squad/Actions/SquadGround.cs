namespace Dravon;

/// <summary>The land that the squad stands on.</summary>
public static class SquadGround
{
    /// <summary>The height of the cell that is nearest, seen from above; null without an island.</summary>
    public static float? HeightAt(Vector3 point)
    {
        if (LevelBuilder.Instance.GetGrid.Alive?.AllCells is not { } cells)
            return null;

        var (height, least) = (default(float?), float.MaxValue);
        for (var i = 0; i < cells.Count; i++)
        {
            var centre = cells[i].Transform.Position;
            var apart = Vector2.DistanceSquared(centre.XZ, point.XZ);
            if (apart < least)
                (height, least) = (centre.Y, apart);
        }

        return height;
    }
}
