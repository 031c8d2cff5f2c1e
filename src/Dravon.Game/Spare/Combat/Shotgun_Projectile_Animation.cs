namespace Dravon;

/// <summary>Lets the picture of a pellet drift away from the path of its shot.</summary>
public sealed class Shotgun_Projectile_Animation : Script
{
    /// <summary>The highest speeds of the drift.</summary>
    public float RandomOffsetX = 1, RandomOffsetY = 1;

    Vector3 drift;
    bool firstFrame = true;

    protected override void OnEnabled()
    {
        drift = new Vector3(Rng.Range(-RandomOffsetX, RandomOffsetX), Rng.Range(-RandomOffsetY, RandomOffsetY), 0);
        (Transform.LocalPosition, firstFrame) = (Vector3.Zero, true);
    }

    protected override void OnStep()
    {
        if (!firstFrame)
            Transform.LocalPosition += drift * Clock.Delta;
        firstFrame = false;
    }
}
