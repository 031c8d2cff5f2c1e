namespace Dravon;

/// <summary>
/// Keeps the elements of a tilted group in the order of their z-index, which their distance no longer tells.
/// </summary>
public sealed class UIRenderqueue : Script
{
    const int FirstQueue = 3300;

    static readonly Vector3 Eye = new(0, 0, -1200);

    UIElement[]? childElements;

    protected override void OnLateStep()
    {
        childElements ??= Host.AllBelow<UIElement>();
        var facing = Vector3.Dot(Transform.Forward, (Transform.LocalPosition - Eye).Normalized);
        foreach (var element in childElements)
        {
            var material = element.Alive?.Get<Renderer>().Alive?.SharedMaterial;
            if (material == null)
                continue;

            var queue = (int)MathF.Ceiling(MathF.Abs(facing * element.ZIndex) + FirstQueue);
            if (material.Queue != queue)
                material.Queue = queue;
        }
    }
}
