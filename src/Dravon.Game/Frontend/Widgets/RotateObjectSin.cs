namespace Dravon;

/// <summary>Swings its object to and fro about its own upright axis.</summary>
public sealed class RotateObjectSin : Script
{
    public float Speed = 1;

    /// <summary>To either side.</summary>
    public float Range = 40;

    Quaternion rest;
    float time;

    protected override void OnStarted() => rest = Transform.LocalRotation;

    protected override void OnStep()
    {
        time += Clock.Delta;
        Transform.LocalRotation = rest * Quaternion.Euler(0, Range * MathF.Sin(Speed * time), 0);
    }
}
