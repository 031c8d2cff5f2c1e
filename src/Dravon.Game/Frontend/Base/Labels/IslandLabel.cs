namespace Dravon;

/// <summary>What all labels that float over the home island have in common.</summary>
public static class IslandLabel
{
    /// <summary>A label has its authored size this far from the camera.</summary>
    const float FullSizeDistance = 62.5f;

    const float FadeInSeconds = 0.333f;

    /// <summary>So much of a sign may be hidden on each side: its edge, and no letter.</summary>
    const float Margin = 0.06f;

    const float SecondsBetweenLooks = 0.5f;

    static readonly List<UIControl> Controls = [];

    /// <summary>
    /// Where the buttons and counters of the screen lie, which the labels are drawn below. Dialogs come and go, and labels
    /// do not give way to them.
    /// </summary>
    static readonly List<Rect> Buttons = [];

    static double nextLook;

    /// <summary>The screen whose buttons they are.</summary>
    static MenuModes lookedAt;

    static IslandLabel() => GameLoop.OnReset(() => nextLook = 0);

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
        if (drawer.Alive?.DrawableElement.Alive is not { } label
            || (camera.Alive ?? UIGame.CachedInstance.Alive?.Camera3D).Alive is not { } eye)
            return;

        var place = drawer!.Transform.Position + drawer.Offset;
        var scale = MathF.Max(FullSizeDistance / Vector3.Distance(eye.Transform.Position, place), leastScale);
        label.Scale = new Vector2(scaleLimit > 0 ? MathF.Min(scale, scaleLimit) : scale);
    }

    /// <summary>
    /// Moves a label that the player has asked for as far aside as the window's sides would cut it. It leaves the picture
    /// with what it belongs to.
    /// </summary>
    /// <param name="sign">What the label shows.</param>
    public static void KeepBetweenSides(UICanvasDrawer? drawer, UIElement? sign)
    {
        if (drawer == null || sign == null)
            return;

        var seen = UIUtility.CalculateRenderRect2(sign, uiSpace: false);
        var (left, room) = (seen.X - drawer.Sidestep, UIManager.AspectCorrecUIReferenceSize.Width - seen.Width);
        drawer.Sidestep = Maths.Clamp(Maths.Clamp(left, 0, room) - left, -seen.Width / 2, seen.Width / 2);
    }

    /// <summary>
    /// Fades a label out while a button or a side of the window cuts it: half a sign is only in the way.
    /// </summary>
    /// <param name="sign">What the label shows.</param>
    /// <param name="rests">It is not wanted now, wherever it lies.</param>
    public static void FadeWhereCut(UICanvasDrawer? drawer, UIElement? sign, bool rests = false)
    {
        if (drawer.Alive?.DrawableElement.Alive is not { } label || sign == null)
            return;

        var (fader, seen) = (label.Host.GetOrAdd<UIFader>(), UIUtility.CalculateRenderRect2(sign, uiSpace: false));
        var hidden = rests || IsCutBySide(seen) || LiesUnder(ButtonsOver(label.Root), seen);
        if (hidden == fader.IsFadingOut())
            return;

        fader.GetFadePos(out var alpha, out _);
        fader.BeginFade(
            EasingFunctions.EaseType.CubicEaseOut, alpha, hidden ? 0 : 1, FadeInSeconds, delay: 0, refresh: false);
    }

    /// <summary>Whether the label has given way.</summary>
    public static bool IsCovered(UICanvasDrawer? drawer) =>
        drawer.Alive?.DrawableElement.Alive?.Host.Get<UIFader>().Alive?.IsFadingOut() == true;

    /// <summary>Whether more than the edge of a sign is covered.</summary>
    public static bool LiesUnder(List<Rect> others, Rect sign)
    {
        var core = CoreOf(sign);
        foreach (var other in others)
        {
            if (other.Overlaps(core))
                return true;
        }

        return false;
    }

    /// <param name="island">The root of the labels themselves.</param>
    public static List<Rect> ButtonsOver(UIRoot? island)
    {
        if (Clock.UnscaledNow >= nextLook || MenuController.GetMode() != lookedAt)
            LookForButtons(island);
        return Buttons;
    }

    static bool IsCutBySide(Rect sign) =>
        CoreOf(sign) is var core && (core.X < 0 || core.XMax > UIManager.AspectCorrecUIReferenceSize.Width);

    static Rect CoreOf(Rect sign) => new(sign.Min + sign.Size * Margin, sign.Size * (1 - 2 * Margin));

    static void LookForButtons(UIRoot? island)
    {
        (nextLook, lookedAt) = (Clock.UnscaledNow + SecondsBetweenLooks, MenuController.GetMode());
        Buttons.Clear();
        SceneObject.All(Controls, inactive: false);
        foreach (var control in Controls)
        {
            if (control.Root.Alive is { Modal: false } && !(island != null && control.Transform.IsBelow(island.Transform))
                && control.GetIsVisibleInHierarchy())
                Buttons.Add(UIUtility.CalculateRenderRect2(control, uiSpace: false));
        }

        Controls.Clear();

        // It is drawn over the labels, although it shares their root.
        foreach (var border in UIContextPanel.Borders)
        {
            if (border.GetIsVisibleInHierarchy())
                Buttons.Add(UIUtility.CalculateRenderRect2(border, uiSpace: false));
        }
    }
}
