namespace Dravon;

/// <summary>How an element is turned, scaled and shifted when it is drawn. The layout knows nothing of it.</summary>
public sealed class UITransform
{
    /// <summary>Clockwise, on top of <see cref="Rotation"/>.</summary>
    public float Angle;

    public Vector3 Rotation;

    /// <summary>Shares of the element's size from its top left corner: the centre of turning and scaling.</summary>
    public Vector2 Pivot = new(0.5f, 0.5f);

    public Vector2 Scale = Vector2.One;

    /// <summary>In reference units, y downward.</summary>
    public Vector2 Offset;

    public Vector2 Skew;

    public override string ToString() => $"A{Angle}, R{Rotation}, P{Pivot}, S{Scale}, O{Offset}, K{Skew}";
}
