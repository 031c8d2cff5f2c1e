namespace Dravon.Engine;

/// <summary>The renderers that stand for a thing from a certain size on.</summary>
public sealed class LodLevel
{
    /// <summary>The least share of the picture's height at which this level is shown.</summary>
    public float Share;

    public List<Renderer?> Renderers = [];

    internal void Hide(bool hidden)
    {
        foreach (var renderer in Renderers)
            renderer.Alive?.HiddenByLod = hidden;
    }

    /// <summary>The longest side of its largest renderer.</summary>
    internal float Size()
    {
        var sides = Vector3.Zero;
        foreach (var renderer in Renderers)
            sides = Vector3.Max(sides, renderer.Alive?.Bounds.Size ?? default);
        return MathF.Max(sides.X, MathF.Max(sides.Y, sides.Z));
    }
}
