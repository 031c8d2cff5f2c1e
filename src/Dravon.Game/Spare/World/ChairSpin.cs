namespace Dravon;

/// <summary>A swivel chair that every hit spins a little faster.</summary>
public sealed class ChairSpin : Script
{
    const float Push = 50, Slowest = 2;

    /// <summary>Degrees a second.</summary>
    public float Speed = 50;

    protected override void OnStep()
    {
        if (Speed <= Slowest)
        {
            Enabled = false;
            return;
        }

        Speed *= 0.99f;
        Transform.Turn(Vector3.Up * (Speed * Clock.Delta));
    }

    [Callable]
    public void WobbleCar(HitInfo hit) => (Speed, Enabled) = (Speed + Push, true);
}
