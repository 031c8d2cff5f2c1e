namespace Dravon;

/// <summary>A shield that soaks up hits, and blinks away once it is dropped.</summary>
public sealed class ShieldController : Script
{
    const float Capacity = 1000, FadeSeconds = 2;

    Renderer[]? renderers;
    float fadeOutTime;

    /// <summary>What it can still take.</summary>
    public float Damage { get; private set; } = Capacity;

    protected override void OnStep()
    {
        if (fadeOutTime <= 0)
            return;

        fadeOutTime -= Clock.Delta;
        if (fadeOutTime <= 0)
            Destroy(Host);
        else if (fadeOutTime < 1)
            SetRender(MathF.Sin(20 / fadeOutTime) > 1 - 2 * fadeOutTime); // ever faster, and ever less seen
    }

    [Callable]
    public void Hit(HitInfo hit) => Damage -= hit.GetHitDamage();

    public void DetachShield() => fadeOutTime = FadeSeconds;

    public void SetRender(bool shown)
    {
        foreach (var renderer in renderers ??= Host.AllBelow<Renderer>())
            renderer.Alive?.Enabled = shown;
    }
}

/// <summary>Marks the effect of an explosion.</summary>
public sealed class SplashDamage : Script;
