namespace Dravon;

// The pointer of the lessons.
public sealed partial class HUD_UI2D
{
    const int ArrowZIndex = 45;

    /// <summary>A clock cannot be stopped outright.</summary>
    const float Standstill = 0.00001f;

    UIGrid uiGridTutorialArrow = null!;
    TimelineController uiTimelineControllerArrow = null!;
    UIElement? elementToTrack;
    bool trackMoving;
    float trackTimer, tweakArrowY = -130;

    /// <param name="element">Null hides the arrow.</param>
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
        if (elementToTrack == null)
            return;

        var size = uiGridTutorialArrow.RenderSize;
        var place = UIUtility.CalculateRenderRect(elementToTrack, uiSpace: true).Center
            + new Vector2(-size.Width / 2, UIUtility.AdjustForDefinition(tweakArrowY) - size.Height);
        if (trackMoving)
        {
            trackTimer += Clock.UnscaledDelta;
            place += new Vector2(MathF.Sin(2 * trackTimer) * 200, MathF.Sin(4 * trackTimer) * 100 + 100);
        }

        uiGridTutorialArrow.OffsetXY = place;
        uiTimelineControllerArrow.GetTimeModifierComponent().TimeScale = trackMoving ? Standstill : RealSpeed;
    }
}
