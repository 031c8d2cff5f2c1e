namespace Dravon;

/// <summary>A sprite that flies off from its place in some direction each time it is switched on, and falls.</summary>
public sealed class HUD_Particle : Script
{
    const float FastestFall = -1;

    public float Gravity = 1, SpeedMult = 1, RandomMult = 1, ScaleAdd;

    /// <summary>How far from its place the flight begins.</summary>
    public float InitialOffset;

    Vector3 origPos, velocity;

    protected override void OnCreated() => origPos = Transform.LocalPosition;

    protected override void OnEnabled()
    {
        var speed = SpeedMult * (Rng.Range(0, 0.4f) * RandomMult + 0.35f);
        var direction = Rng.OnCircle.WithZ(0);
        var size = Rng.Range(0.035f, 0.075f) + ScaleAdd;
        velocity = direction * speed;
        Transform.SetLocal(origPos + direction * InitialOffset, Transform.LocalRotation, new(size, size, 1));
    }

    protected override void OnStep()
    {
        velocity.Y = MathF.Max(velocity.Y - Gravity * Clock.Delta, FastestFall);
        Transform.LocalPosition += velocity * Clock.Delta;
    }
}
