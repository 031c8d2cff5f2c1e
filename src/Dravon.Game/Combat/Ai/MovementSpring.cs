namespace Dravon;

/// <summary>Lets a flyer trail a moving point. It counts calls, not time.</summary>
/// <param name="springConstant">The share of the remaining distance by which each call speeds it up.</param>
/// <param name="springInertia">The share of its speed that it keeps.</param>
public sealed class MovementSpring(float springConstant = 0.75f, float springInertia = 0.9f)
{
    public Vector3 VTargetPosition { get; private set; }

    public Vector3 VPosition { get; private set; }

    public Vector3 VVelocity { get; private set; }

    public void SetSpringProperties(float springC, float springI) =>
        (springConstant, springInertia) = (springC, springI);

    public void InitialiseSpringPosition(Vector3 vTargetPos) =>
        (VTargetPosition, VPosition, VVelocity) = (vTargetPos, vTargetPos, Vector3.Zero);

    /// <param name="maxSpeed">Metres for each call.</param>
    public Vector3 UpdateSpring(Vector3 vNewPos, float maxSpeed)
    {
        VTargetPosition = vNewPos;
        VVelocity = ((VVelocity + (vNewPos - VPosition) * springConstant) * springInertia).ClampLength(maxSpeed);
        return VPosition += VVelocity;
    }
}
