namespace Dravon;

/// <summary>Spins its object about its own z axis.</summary>
public sealed class HUD_StarGlowRotate : Script
{
    /// <summary>Degrees in a second.</summary>
    public float RotVal;

    protected override void OnStep() => Transform.Turn(new Vector3(0, 0, RotVal * Clock.Delta));
}
