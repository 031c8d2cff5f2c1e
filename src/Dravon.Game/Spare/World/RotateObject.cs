namespace Dravon;

/// <summary>Spins an object about its own upright axis.</summary>
public sealed class RotateObject : Script
{
    /// <summary>Degrees a second.</summary>
    public float Speed = 50;

    /// <summary>What turns; by itself its own object.</summary>
    public Transform? TransObj;

    protected override void OnStarted() => TransObj = TransObj.Alive ?? Transform;

    protected override void OnStep() => TransObj.Alive?.Turn(Vector3.Up * (Speed * Clock.Delta));
}
