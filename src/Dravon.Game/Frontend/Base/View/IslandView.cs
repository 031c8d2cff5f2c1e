namespace Dravon;

/// <summary>How an island or the sea is looked at: what lies in the middle, from how far, and from which side.</summary>
public readonly record struct IslandView(Vector3 Focus, float Distance, float Pitch, float Yaw)
{
    public Quaternion Rotation => Quaternion.Euler(Pitch, Yaw, 0);

    public Vector3 Position => Focus - Ahead * Distance;

    Vector3 Ahead => Rotation * Vector3.Forward;

    /// <param name="height">Of the ground, on which the middle of the picture lies.</param>
    public static IslandView Of(Vector3 position, Quaternion rotation, float height)
    {
        var angles = rotation.EulerAngles;
        return new IslandView(position, 0, angles.X, angles.Y).On(height);
    }

    /// <summary>It swings around what is looked at, rather than sliding straight there.</summary>
    public static IslandView Between(in IslandView from, in IslandView to, float share) => new(
        Vector3.Lerp(from.Focus, to.Focus, share),
        Maths.Lerp(from.Distance, to.Distance, share),
        Maths.Lerp(from.Pitch, to.Pitch, share),
        Maths.LerpAngle(from.Yaw, to.Yaw, share));

    /// <summary>The same picture, whose middle is sought on ground of another height.</summary>
    public IslandView On(float height)
    {
        var ahead = Ahead;
        var way = (height - Focus.Y) / ahead.Y;
        return this with { Focus = (Focus + ahead * way) with { Y = height }, Distance = Distance + way };
    }

    public IslandView Moved(Vector3 way) => this with { Focus = Focus + way.Flat };

    /// <param name="pivot">What stays where it is in the picture.</param>
    public IslandView Zoomed(float distance, Vector3 pivot)
    {
        var ahead = Ahead;
        var toPivotsHeight = Distance + (pivot.Y - Focus.Y) / ahead.Y;
        var share = 1 + (distance - Distance) / toPivotsHeight;
        var position = pivot + (Position - pivot) * share;
        return this with { Focus = (position + ahead * distance) with { Y = Focus.Y }, Distance = distance };
    }

    /// <param name="pivot">What stays where it is in the picture.</param>
    public IslandView Turned(float yaw, Vector3 pivot) => this with
    {
        Focus = (pivot + Quaternion.Euler(0, yaw - Yaw, 0) * (Focus - pivot)) with { Y = Focus.Y },
        Yaw = yaw,
    };

    /// <summary>Its middle, sought on the centre's height, strays no further than that.</summary>
    public IslandView Within(float radius, Vector3 centre)
    {
        var stray = On(centre.Y).Focus - centre;
        return stray.Length() > radius ? Moved(stray.Normalized * radius - stray) : this;
    }
}
