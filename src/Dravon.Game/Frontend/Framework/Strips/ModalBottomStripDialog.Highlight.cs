namespace Dravon;

// The chosen button is twice as wide as the others and stands on a plate, which slides from button to button.
public sealed partial class ModalBottomStripDialog
{
    /// <summary>Between the plate and a neighbouring button.</summary>
    const float HighlightGap = 2;

    public float AnimDuration = 0.125f;

    // All curves run over a move's progress, 0 to 1. The "Out" ones are for the button that loses the highlight.
    public KeyCurve AnimCurveHighlight = new(), AnimCurveButtonWidth = new();
    public KeyCurve AnimCurveButtonFade = new(), AnimCurveOutButtonFade = new();
    public KeyCurve AnimCurveButtonIconTopMargin = new(), AnimCurveOutButtonIconTopMargin = new();
    public KeyCurve AnimCurveButtonIconBottomMargin = new(), AnimCurveOutButtonIconBottomMargin = new();

    UIGrid uiGridButtons = null!;
    UIBorder? uiBorderHighlightBkgnd, uiBorderHighlightCutout;
    MenuModes modeToHighlight = MenuModes.NoMode, modeHighlighted = MenuModes.NoMode;

    /// <summary>From 1 to 0 during a move, negative at rest. Starting at 0 makes the first highlight snap.</summary>
    float animationTimer;

    void MoveHighlight()
    {
        // A move that was called back half-way must still come to rest, or the strip would refuse taps for good.
        if (modeToHighlight == modeHighlighted && animationTimer < 0)
            return;

        for (var slot = 0; slot < Slots.Length; slot++)
            buttonRibbon[slot].HighlightButton(Slots[slot].Mode == modeToHighlight, force: false);

        if (!mapMenuModeToSlot.TryGetValue(modeToHighlight, out var to))
        {
            if (modeHighlighted != MenuModes.NoMode)
                animationTimer = -1;
            return;
        }

        var from = mapMenuModeToSlot.GetValueOrDefault(modeHighlighted, to);
        if (animationTimer < 0)
            animationTimer = from == to ? 0.01f : 1;

        animationTimer -= Clock.Delta / AnimDuration;
        var arrived = animationTimer < 0;
        var progress = arrived ? 1 : 1 - animationTimer;
        ResizeButtons(progress, arrived);
        PlacePlate(from, to, AnimCurveHighlight.At(progress));
        if (!arrived)
            return;

        modeHighlighted = modeToHighlight;
    }

    void ResizeButtons(float progress, bool lastFrame)
    {
        List<UIGridColumn> columns = [.. uiGridButtons.ColumnDefinitions];
        for (var slot = 0; slot < Slots.Length; slot++)
        {
            if (buttonRibbon[slot].Update(progress, lastFrame))
                columns[slot].Width = new UIGridLength(buttonRibbon[slot].GetButtonStarWidth(), UIGridUnitType.Star);
        }

        uiGridButtons.ColumnDefinitions = columns;
    }

    void PlacePlate(int from, int to, float share)
    {
        var last = Slots.Length - 1;
        var unit = uiGridButtons.RenderSize.Width / UIManager.DefinitionScalar / (last + 2);
        var place = Maths.LerpUnclamped(from, to, share);
        var left = unit * place + (to > 0 ? HighlightGap : 0);
        var right = unit * (last - place) + (to < last ? HighlightGap : 0);

        uiBorderHighlightBkgnd.Alive?.MarginFloat = Margins(left, 0, right, 0);
        uiBorderHighlightCutout.Alive?.Width =
            Maths.LerpUnclamped(buttonRibbon[from].GetTextWidth(), buttonRibbon[to].GetTextWidth(), share);
    }

    Steps HighlightModeOnAnimFinish_Async(MenuModes mode)
    {
        yield return Wait.While(() => animationTimer >= 0);
        modeToHighlight = mode;
    }

    static Rect Margins(float left, float top, float right, float bottom) => new(left, top, right - left, bottom - top);
}
