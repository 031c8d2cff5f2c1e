namespace Dravon;

// The pointer of the lessons.
public sealed partial class HUD_UI2D
{
    const int ArrowZIndex = 45;

    /// <summary>
    /// Of the hint, from the top: its usual place, between a gun's health and the guards' heads, the end of its text there,
    /// and its place below high cards.
    /// </summary>
    const int HintTop = 310, HintEnd = 435, LowHintTop = 640;

    /// <summary>A clock cannot be stopped outright.</summary>
    const float Standstill = 0.00001f;

    UIGrid uiGridTutorialArrow = null!;
    TimelineController uiTimelineControllerArrow = null!;
    UIElement? elementToTrack;
    bool trackMoving;
    float trackTimer, tweakArrowY = -130;

    /// <summary>They, or the hand over them, would hide the hint in its usual place.</summary>
    bool CardsAreHigh =>
        SquadSelectShows && uiGridSquadSelect.OffsetXY.Y - uiGridSlowMoTop.DesiredSize.Height < HintEnd;

    /// <param name="element">Null hides the arrow.</param>
    /// <param name="tweakY">From the element's middle down to the arrow's end. Below the element it points upwards.</param>
    public void ArrowTrack(UIElement? element, float tweakY) =>
        (elementToTrack, trackMoving, tweakArrowY) = (element, false, tweakY);

    /// <summary>It circles about the member, as a finger should.</summary>
    public void ArrowTrackMoving() => (elementToTrack, trackMoving) = (uiGridHealth, true);

    public void RemoveArrow() => (elementToTrack, trackMoving) = (null, false);

    void BindArrow()
    {
        uiGridTutorialArrow = Host.Need<UIGrid>("Grid:TutorialArrow");
        uiTimelineControllerArrow = uiGridTutorialArrow.Host.Need<TimelineController>("Timeline Controller");
        uiGridTutorialArrow.ZIndex = ArrowZIndex;
    }

    void UpdateArrow()
    {
        uiGridTutorialArrow.SetDrawn(elementToTrack != null);
        hintBox.Top = CardsAreHigh ? LowHintTop : HintTop;
        if (elementToTrack == null)
            return;

        var size = uiGridTutorialArrow.RenderSize;
        var place = UIUtility.CalculateRenderRect(elementToTrack, uiSpace: true).Center
            + new Vector2(-size.Width / 2, UIUtility.AdjustForDefinition(tweakArrowY) - size.Height);

        if (trackMoving)
        {
            trackTimer += Clock.UnscaledDelta;
            place += new Vector2(MathF.Sin(2 * trackTimer) * 200, MathF.Sin(4 * trackTimer) * 100 + 100);
            var window = uiGridTutorialArrow.Parent!.RenderSize;
            place.X = MathF.Max(0, MathF.Min(place.X, window.Width - size.Width));
            place.Y = MathF.Min(place.Y, window.Height - 2 * size.Height); // its finger hangs lower
        }

        uiGridTutorialArrow.OffsetXY = place;
        uiGridTutorialArrow.Angle = tweakArrowY > 0 ? 180 : 0;
        uiTimelineControllerArrow.GetTimeModifierComponent().TimeScale = trackMoving ? Standstill : RealSpeed;
    }
}
