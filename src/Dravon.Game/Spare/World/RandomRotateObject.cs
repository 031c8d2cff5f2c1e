namespace Dravon;

/// <summary>Rolls its object about its own z axis, from any angle and at a pace of its own.</summary>
public sealed class RandomRotateObject : Script
{
    /// <summary>The slowest pace, in degrees a second.</summary>
    public float SpinRateZ;

    float usedspinRateZ;

    protected override void OnEnabled()
    {
        usedspinRateZ = Rng.Range(SpinRateZ, 1.5f * SpinRateZ);
        Transform.Turn(Vector3.Forward * Rng.Range(0, 360));
    }

    protected override void OnStep() => Transform.Turn(Vector3.Forward * (usedspinRateZ * Clock.Delta));
}
