namespace Dravon;

/// <summary>Scatters its object around its parent's origin each time it is shown.</summary>
public sealed class Random_position : Script
{
    public float RandomOffsetX = 1, RandomOffsetY = 1, RandomOffsetZ = 1;

    protected override void OnEnabled()
    {
        Transform.LocalPosition = new(Within(RandomOffsetX), Within(RandomOffsetY), Within(RandomOffsetZ));
        Transform.LocalEulerAngles = new(0, Rng.Range(0, 360), 0);

        static float Within(float offset) => Rng.Range(-offset, offset);
    }
}
