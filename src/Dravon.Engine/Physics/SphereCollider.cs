namespace Dravon.Engine;

/// <summary>A sphere. It grows with the largest of its object's three scales.</summary>
public sealed class SphereCollider : Collider
{
    public Vector3 Center { get; set => Reshape(ref field, value); }

    public float Radius { get; set => Reshape(ref field, value); } = 0.5f;

    private protected override Vector3 Middle => Center;

    private protected override Solid Shape(Solid? present, Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        var radius = Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z));
        return (present as RoundSolid ?? new RoundSolid(this)).Resize(radius, Vector3.Zero);
    }
}
