namespace Dravon;

/// <summary>
/// The cheap trail: one quad back to where the object was, drawn with all others by the <see cref="ShaderManager"/>.
/// </summary>
/// <remarks>It remembers only its first 64 steps and has no length soon after, so it suits fast shots.</remarks>
public sealed class Trail : TrailBase
{
    const int PointRingSize = 64;

    public TrailProperties Properties = new();

    readonly Point[] pointRing = new Point[PointRingSize];
    int pointRingFrame;

    /// <summary>Also the number of steps between head and tail.</summary>
    float lifeTimeRatio = 1;

    protected override void OnCreated()
    {
        ShaderManager.Instance.SetTrailMaterial(Material);
        Array.Fill(pointRing, Here());
        WarmStart();
    }

    protected override void OnStep()
    {
        pointRingFrame++;
        var head = pointRing[Math.Min(pointRingFrame, PointRingSize - 1)] = Here();
        var tail = pointRing[Maths.Clamp(pointRingFrame - (int)lifeTimeRatio, 0, PointRingSize - 1)];
        AddEnd(0, head, 0);
        AddEnd(2, tail, MathF.Min(tail.TimeAlive * lifeTimeRatio, 0.99f));
        ShaderManager.Instance.NextTrail();
    }

    public override void WarmStart() =>
        (lifeTimeRatio, pointRingFrame, pointRing[0]) = (1 / Properties.LifeTime, 0, Here());

    void AddEnd(int corner, in Point point, float age)
    {
        var (batch, colour) = (ShaderManager.Instance, ColourAt(age));
        var (upper, lower) = point.Edges(WidthAt(age));
        batch.SetVertexPosition(corner, upper);
        batch.SetVertexPosition(corner + 1, lower);
        batch.SetVertexColour(corner, colour);
        batch.SetVertexColour(corner + 1, colour);
    }
}

public record struct TrailProperties()
{
    public float LifeTime = 0.15f;
}
