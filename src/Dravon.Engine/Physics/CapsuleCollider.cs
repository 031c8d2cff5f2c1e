namespace Dravon.Engine;

/// <summary>A cylinder with round ends.</summary>
public class CapsuleCollider : Collider
{
    public Vector3 Center { get; set => Reshape(ref field, value); }

    public float Radius { get; set => Reshape(ref field, value); } = 0.5f;

    /// <summary>From tip to tip.</summary>
    public float Height { get; set => Reshape(ref field, value); } = 2;

    /// <summary>The axis it lies along: 0 for x, 1 for y, 2 for z.</summary>
    public int Direction { get; set => Reshape(ref field, value); } = 1;

    private protected override Vector3 Middle => Center;

    private protected override Solid Shape(Solid? present, Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        var axis = Math.Clamp(Direction, 0, 2);
        var radius = Radius * MathF.Max(scale[(axis + 1) % 3], scale[(axis + 2) % 3]);
        var tip = Vector3.Zero.WithElement(axis, MathF.Max(Height * scale[axis] / 2 - radius, 0));
        return (present as RoundSolid ?? new RoundSolid(this)).Resize(radius, tip);
    }
}
