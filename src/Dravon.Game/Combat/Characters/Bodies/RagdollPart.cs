namespace Dravon;

/// <summary>One limb of a ragdoll.</summary>
public sealed class RagdollPart : Script
{
    (Vector3 Position, Quaternion Rotation)? onSkeleton;
    Vector3 previousPosition;

    public CharacterExplodeRagdoll? OwnerExplodeRagdoll { get; private set; }

    internal Body Body { get; private set; } = null!;

    /// <summary>In the last step that was tracked.</summary>
    internal Vector3 Movement { get; private set; }

    internal void Join(CharacterExplodeRagdoll ragdoll, Body body)
    {
        (OwnerExplodeRagdoll, Body) = (ragdoll, body);
        onSkeleton ??= (Transform.LocalPosition, Transform.LocalRotation);
        BeginTracking();
    }

    internal void BeginTracking() => (Movement, previousPosition) = (Vector3.Zero, Transform.Position);

    internal void Track() => (Movement, previousPosition) = (Transform.Position - previousPosition, Transform.Position);

    /// <summary>Clips turn most bones without placing them, so what physics has pulled apart would stay so.</summary>
    internal void ReturnToSkeleton()
    {
        if (onSkeleton is { } pose)
            (Transform.LocalPosition, Transform.LocalRotation) = pose;
    }
}
