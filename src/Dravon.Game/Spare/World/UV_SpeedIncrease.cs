/*
 * Sums rate times step time into an offset, even while the renderer is disabled, and writes it to
 * an enabled renderer's material.
 */
namespace Dravon;

/// <summary>Scrolls the picture on its object.</summary>
public sealed class UV_SpeedIncrease : Script
{
    public Vector2 UvAnimationRate = Vector2.UnitX;

    Vector2 uvOffset;

    protected override void OnStep()
    {
        uvOffset += UvAnimationRate * Clock.Delta;
        if (Get<Renderer>().Alive is { Enabled: true } renderer)
            renderer.Material.Alive?.MainOffset = uvOffset;
    }
}
