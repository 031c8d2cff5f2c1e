/*
 * Supplies the box measures from which Collider fits and places its solid.
 */
namespace Dravon.Engine;

/// <summary>A box along its object's axes.</summary>
public sealed class BoxCollider : Collider
{
    public Vector3 Center { get; set => Reshape(ref field, value); }

    public Vector3 Size { get; set => Reshape(ref field, value); } = Vector3.One;

    private protected override Vector3 Middle => Center;

    /// <summary>
    /// Resizing the present solid spares Fit from taking the collider out of the simulation.
    /// </summary>
    private protected override Solid Shape(Solid? present, Vector3 scale) =>
        (present as BoxSolid ?? new BoxSolid(this)).Resize(Size * scale);
}
