namespace Dravon;

/// <summary>Swings its object to and fro about its own upright axis. It does not turn with its parent.</summary>
public sealed class RotateObjectSin : Script
{
    /// <summary>In radians a second.</summary>
    public float Speed = 1;

    /// <summary>To either side.</summary>
    public float AngleRange = 40;

    Quaternion originalRotation = Quaternion.Identity;
    double runningTime;

    protected override void OnStarted() => originalRotation = Transform.Rotation;

    protected override void OnStep()
    {
        runningTime += Clock.Delta;
        Transform.Rotation = originalRotation * Quaternion.Euler(0, AngleRange * (float)Math.Sin(Speed * runningTime), 0);
    }
}
