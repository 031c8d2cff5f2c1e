/*
 * Checks the notification badge and the slide helper on a small screen built from markup, without
 * a running game. The badge is tested for its text and for its place over a scrolled list; the
 * slide is advanced by hand, one Update at a time. The test runner creates the class anew for each
 * case, so each has its own screen, which Dispose releases.
 */
using static Dravon.XUIElementTransitionHelper;
using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon.Game.Tests;

public sealed class BadgeAndSlideTests : IDisposable
{
    readonly Screen screen = new("""
        <UIGrid>
          <UIScrollViewer name="List" horizontal="Hidden" vertical="Disabled">
            <UIStackPanel orientation="Horizontal">
              <UIBorder width="700" /> <UIBorder name="Tab" width="100" /> <UIBorder width="900" />
            </UIStackPanel>
          </UIScrollViewer>
          <UICanvas><Use template="Assets/Interface/Widgets/Badge" name="Badge" margin="0" /></UICanvas>
        </UIGrid>
        """);

    public void Dispose() => screen.Dispose();

    [Theory]
    [InlineData(7, true, "7")]
    [InlineData(10, true, "!")]
    [InlineData(7, false, "!")]
    public void A_badge_has_room_for_one_digit(int count, bool showActualCount, string text)
    {
        var badge = new NotificationIcon(screen["Badge"]);
        Assert.False(screen["Badge"].Host.Active);

        badge.Update(count, showActualCount);

        Assert.True(screen["Badge"].Host.Active);
        Assert.Equal(text, screen.Get<UITextBlock>("TextBlock").Text);
    }

    /// <summary>
    /// Unhindered, the badge would stand at 764 less the scrolled distance. Scrolled by 400 it
    /// stands at 364; at 0 it is held back to 604, and at 900, where -136 would result, to 0.
    /// </summary>
    [Theory]
    [InlineData(0, 604)]
    [InlineData(400, 364)]
    [InlineData(900, 0)]
    public void A_badge_follows_its_tab_as_far_as_the_edges(float scrolled, float x)
    {
        var list = screen.Get<UIScrollViewer>("List");
        var badge = new NotificationIcon(screen["Badge"], list, screen["Tab"]);
        list.ScrollPosition = new(scrolled, 0);

        badge.Update(hasPending: true);

        Assert.Equal(x, screen["Badge"].OffsetX);
    }

    [Fact]
    public void A_slide_waits_for_both_delays_never_overshoots_and_reports_after_it_has_arrived()
    {
        var (tab, arrivals, progress) = (screen["Tab"], 0, 0f);
        var slide = new XUIElementTransitionHelper();
        slide.Add(new(
            tab, Orientation.Vertical, 0.3f, -100, 0, null, 0, 0.2f, () => arrivals++, share => progress = share,
            EaseType.Linear, EaseType.BackEaseOut));
        slide.SetOffScreen();

        slide.TransitionOnScreen(0.5f);
        // At sixty steps a second, 40 steps are 0.67 seconds, still short of the two delays of 0.5
        // and 0.2.
        Pass(40);
        Assert.Equal(new(0, -100), tab.Offset);
        Pass(17);
        // After 57 steps the 0.3-second slide is not over, but its easing has passed the target.
        // The offset is held at zero, and the arrival is not yet reported.
        Assert.Equal((Vector2.Zero, true, 0), (tab.Offset, slide.GetTransitionIsActive(), arrivals));
        Pass(10);
        Assert.Equal((1, false, 1), (progress, slide.GetTransitionIsActive(), arrivals));

        void Pass(int steps)
        {
            for (var i = 0; i < steps; i++)
                slide.Update();
        }
    }
}
