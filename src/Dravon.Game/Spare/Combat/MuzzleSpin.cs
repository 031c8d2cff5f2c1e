namespace Dravon;

/// <summary>Turns a muzzle effect about the line of fire.</summary>
public sealed class MuzzleSpin : Script
{
    /// <summary>Degrees a second.</summary>
    public float Speed = 50;

    protected override void OnStep() => Transform.Turn(new Vector3(0, 0, Speed * Clock.Delta));
}
