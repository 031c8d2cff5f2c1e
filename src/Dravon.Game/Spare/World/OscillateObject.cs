namespace Dravon;

/// <summary>Slides its object to either side of its parent's origin, each one at a pace of its own.</summary>
public sealed class OscillateObject : Script
{
    public float Offsetamount;

    /// <summary>The slowest pace, in radians a second.</summary>
    public float Speed = 1;

    float usedspinRateZ, usedspeed;

    protected override void OnEnabled() =>
        (usedspinRateZ, usedspeed) = (Rng.Range(0f, 360), Rng.Range(Speed, 1.5f * Speed));

    protected override void OnStep()
    {
        usedspinRateZ = (usedspinRateZ + Clock.Delta * usedspeed) % MathF.Tau;
        Transform.LocalPosition = Vector3.Right * (MathF.Sin(usedspinRateZ) * Offsetamount);
    }
}
