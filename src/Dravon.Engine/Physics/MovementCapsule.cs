namespace Dravon.Engine;

/// <summary>Marks a figure's outline, apart from the shapes by which it is hit.</summary>
public sealed class MovementCapsule : CapsuleCollider;
