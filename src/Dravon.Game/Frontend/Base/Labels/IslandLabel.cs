namespace Dravon;

/// <summary>What all labels that float over the home island have in common.</summary>
public static class IslandLabel
{
    /// <summary>A label has its authored size this far from the camera.</summary>
    const float FullSizeDistance = 62.5f;

    const float FadeInSeconds = 0.333f;

    /// <returns>Null without a template.</returns>
    public static UICanvasDrawer? Attach(SceneObject owner, SceneObject? template, float height) =>
        template.Alive?.Get<UIElement>().Alive is { } element
            ? UICanvasDrawerHelper.AttachCanvasDrawer(owner, element, Vector3.Up * height)
            : null;

    public static void FadeIn(UIElement label) => label.Host.GetOrAdd<UIFader>()
        .BeginFade(EasingFunctions.EaseType.CubicEaseOut, 0, 1, FadeInSeconds, delay: 0, refresh: true);

    /// <summary>Shrinks the label with its distance, as if it stood in the world.</summary>
    /// <param name="camera">Null for that of the base view.</param>
    /// <param name="scaleLimit">0 or less for none.</param>
    public static void KeepSize(UICanvasDrawer? drawer, Camera? camera, float scaleLimit)
    {
        if (drawer.Alive?.DrawableElement.Alive is not { } label
            || (camera.Alive ?? UIGame.CachedInstance.Alive?.Camera3D).Alive is not { } eye)
            return;

        var place = drawer!.Transform.Position + drawer.Offset;
        var scale = FullSizeDistance / Vector3.Distance(eye.Transform.Position, place);
        label.Scale = new Vector2(scaleLimit > 0 ? MathF.Min(scale, scaleLimit) : scale);
    }
}
