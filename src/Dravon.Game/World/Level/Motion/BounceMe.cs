namespace Dravon;

/// <summary>Bobs its object up and down, never below where it started.</summary>
public sealed class BounceMe : Script
{
    public Vector3 VOffset;

    /// <summary>In radians a second.</summary>
    public float BounceRate = 0.1f;

    /// <summary>Half of the way from the lowest point to the highest.</summary>
    public float BounceAmount = 2;

    public bool RelativeToParent;

    Vector3 vstartPos;
    float timer;

    Transform? Anchor => RelativeToParent ? Transform.Parent : null;

    protected override void OnStarted()
    {
        SetupPositioning(Transform.Position);
        timer = Rng.Range(0f, 1000);
    }

    protected override void OnStep()
    {
        timer = (timer + Clock.Delta * BounceRate) % MathF.Tau;
        var rest = Anchor != null ? Anchor.Position + vstartPos : Transform.Position with { Y = vstartPos.Y };
        Transform.Position = rest + Vector3.Up * ((MathF.Sin(timer) + 1) * BounceAmount) + VOffset;
    }

    public void SetupPositioning(Vector3 position) => vstartPos = position - (Anchor.Alive?.Position ?? default);
}
