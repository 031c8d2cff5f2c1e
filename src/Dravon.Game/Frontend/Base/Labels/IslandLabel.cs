namespace Dravon;

/// <summary>What all labels that float over the home island have in common.</summary>
public static class IslandLabel
{
    /// <summary>A label has its authored size this far from the camera.</summary>
    const float FullSizeDistance = 62.5f;

    const float FadeInSeconds = 0.333f;

    /// <summary>Of the buttons in the upper corners, in reference units. A wide window has room beside them.</summary>
    const float ButtonsHeight = 88;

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
    /// <param name="leastScale">For a label that is to be read from any distance.</param>
    public static void KeepSize(UICanvasDrawer? drawer, Camera? camera, float scaleLimit, float leastScale = 0)
    {
        if (drawer.Alive?.DrawableElement.Alive is not { } label || EyeOf(camera).Alive is not { } eye)
            return;

        var place = drawer!.Transform.Position + drawer.Offset;
        var scale = MathF.Max(FullSizeDistance / Vector3.Distance(eye.Transform.Position, place), leastScale);
        label.Scale = new Vector2(scaleLimit > 0 ? MathF.Min(scale, scaleLimit) : scale);
    }

    /// <summary>
    /// Moves a label that the player has asked for as far as the window's sides or its top would cut it. It leaves the
    /// picture with what it belongs to.
    /// </summary>
    /// <param name="camera">Null for that of the base view.</param>
    /// <param name="sign">What the label shows.</param>
    public static void KeepInWindow(UICanvasDrawer? drawer, Camera? camera, UIElement? sign)
    {
        if (drawer == null || sign == null || EyeOf(camera).Alive is not { } eye)
            return;

        var seen = ScreenRoom.AreaOf(sign);
        var (place, window) = (seen.Min - drawer.Sidestep, UIManager.AspectCorrecUIReferenceSize);
        var owner = window.Height * (1 - eye.WorldToViewport(drawer.Transform.Position).Y);
        var top = Window.Width > Window.Height ? 0 : UIUtility.AdjustForDefinition(ButtonsHeight);
        drawer.Sidestep = new(
            Maths.Clamp(Maths.Clamp(place.X, 0, window.Width - seen.Width) - place.X, -seen.Width / 2, seen.Width / 2),
            MathF.Max(0, MathF.Min(top, owner - seen.Height / 2) - place.Y));
    }

    /// <summary>Fades a label out while it is cut.</summary>
    /// <param name="sign">What the label shows.</param>
    /// <param name="rests">It is not wanted now, wherever it lies.</param>
    public static void FadeWhereCut(UICanvasDrawer? drawer, UIElement? sign, bool rests = false)
    {
        if (drawer.Alive?.DrawableElement.Alive is not { } label || sign == null)
            return;

        var (fader, hidden) = (label.Host.GetOrAdd<UIFader>(), rests || IsCut(sign));
        if (hidden == fader.IsFadingOut())
            return;

        fader.GetFadePos(out var alpha, out _);
        fader.BeginFade(
            EasingFunctions.EaseType.CubicEaseOut, alpha, hidden ? 0 : 1, FadeInSeconds, delay: 0, refresh: false);
    }

    /// <summary>Whether a button or an edge of the window cuts a sign: half of one is only in the way.</summary>
    public static bool IsCut(UIElement sign) =>
        ScreenRoom.AreaOf(sign) is var seen && (seen.IsCutByEdge() || seen.IsUnder(ScreenRoom.ButtonsOver(sign.Root)));

    /// <summary>Whether the label has given way.</summary>
    public static bool IsCovered(UICanvasDrawer? drawer) =>
        drawer.Alive?.DrawableElement.Alive?.Host.Get<UIFader>().Alive?.IsFadingOut() == true;

    static Camera? EyeOf(Camera? camera) => camera.Alive ?? UIGame.CachedInstance.Alive?.Camera3D;
}
