namespace Dravon;

/// <summary>The one text in the middle of a fight: a lesson's hint, or the warning that time is running out.</summary>
/// <remarks>It keeps its speed in slow motion.</remarks>
sealed class HintBox(SceneObject hud)
{
    readonly UIGrid uiGridOnboarding = hud.Need<UIGrid>("Grid:Onboarding");
    readonly UITextBlock uiTextBlockOnboarding = hud.Need<UITextBlock>("TextBlock:Onboarding");
    readonly TimelineController timelineOnboarding = hud.Need<TimelineController>("Timeline:Onboarding");
    float secondsLeft;

    public bool IsOpen { get; private set; }

    /// <summary>From the top of the screen.</summary>
    public int Top
    {
        set
        {
            var margin = uiGridOnboarding.Margin;
            if (margin.Top != value)
                uiGridOnboarding.Margin = new(margin.Left, margin.Right, value, margin.Bottom);
        }
    }

    /// <param name="seconds">Without them it stays until it is hidden, or another text takes its place.</param>
    public void Show(string text, float seconds = float.PositiveInfinity)
    {
        (IsOpen, secondsLeft) = (true, seconds);
        uiGridOnboarding.SetDrawn(true);
        uiTextBlockOnboarding.Text = text;
        timelineOnboarding.PlayRange("Range:In", forceUpdate: true);
    }

    /// <summary>While other words stand over it.</summary>
    public void Cover(bool covered) => uiTextBlockOnboarding.SetDrawn(!covered);

    public void Hide()
    {
        if (IsOpen)
            timelineOnboarding.PlayRange("Range:Out");
        IsOpen = false;
    }

    public void Update()
    {
        timelineOnboarding.GetTimeModifierComponent().TimeScale = HUD_UI2D.RealSpeed;
        if (IsOpen && (secondsLeft -= Clock.UnscaledDelta) <= 0)
            Hide();
    }
}
