namespace Dravon;

/// <summary>A damped spring in the two angles by which a thing can tip: about its x axis, and about its z axis.</summary>
public struct WobbleSpring(Vector2 initialRot)
{
    const float StepSeconds = 1 / 60f;

    public readonly Vector2 InitialRot = initialRot;
    public Vector2 CurrentRot = initialRot;

    /// <summary>Degrees in each of its steps.</summary>
    public Vector2 RotationForce;

    float runningTime;

    /// <param name="direction">Of the hit, in the world.</param>
    /// <param name="yaw">Of the thing that is hit.</param>
    /// <param name="wobble">How much chance bends the direction.</param>
    public void Push(Vector3 direction, float yaw, float hitForce, float wobble)
    {
        var bend = Rng.Range(-wobble, wobble);
        var angle = MathF.Atan2(direction.X + bend, direction.Z + bend) - yaw * Maths.DegToRad + MathF.PI / 2;
        RotationForce += hitForce * new Vector2(MathF.Sin(angle), MathF.Cos(angle));
    }

    /// <param name="dampeningForce">Divides the force in each step; less than 1 counts as 1.</param>
    public void Advance(float reboundForce, float dampeningForce)
    {
        for (runningTime += Clock.Delta; runningTime > 0; runningTime -= StepSeconds)
        {
            CurrentRot += RotationForce;
            RotationForce -= (CurrentRot - InitialRot) * reboundForce * StepSeconds;
            RotationForce /= MathF.Max(dampeningForce, 1);
        }
    }
}
