namespace Dravon;

/// <summary>
/// A shard of a pane that lies in y and z. The further from the middle, the later and tamer it falls.
/// </summary>
public sealed class Glass_Shatter_Animation : Script
{
    const float CentrePush = 0.005f, FallPerStep = 0.2f;

    public float RandomOffsetZ = 1, RandomOffsetY = 1, RandomRotate = 1;

    /// <summary>It is pushed out of the pane.</summary>
    public bool Centerpieces = true;

    /// <summary>A shard with a delay of its own only drops. One is three steps.</summary>
    public float Delay;

    Vector3 initialPosition;
    Quaternion initialRotation;
    float xMove, yMove, zMove, rotate, waitingSteps;
    int frame;

    protected override void OnCreated() =>
        (initialPosition, initialRotation) = (Transform.LocalPosition, Transform.LocalRotation);

    protected override void OnEnabled()
    {
        (Transform.LocalPosition, Transform.LocalRotation, frame) = (initialPosition, initialRotation, 0);
        var (aside, above) = (MathF.Abs(initialPosition.Z), MathF.Abs(initialPosition.Y));
        zMove = Rng.Range(-RandomOffsetZ, RandomOffsetZ);
        yMove = Rng.Range(-RandomOffsetY, RandomOffsetY);
        rotate = Rng.Range(-RandomRotate, RandomRotate) * (2 - aside) * 1.7f;
        xMove = Centerpieces ? CentrePush * (2 - aside) * (2 - above) : 0;
        if (Delay != 0)
            xMove = yMove = zMove = 0;
        waitingSteps = (Delay + aside + above) * 3;
    }

    protected override void OnStep()
    {
        if (++frame <= waitingSteps)
            return;

        yMove -= FallPerStep;
        Transform.LocalPosition += new Vector3(xMove, yMove * Clock.Delta, zMove * Clock.Delta);
        Transform.Turn(Vector3.Up * (rotate * Clock.Delta));
        Transform.Turn(Vector3.Right * (rotate * Clock.Delta));
    }
}
