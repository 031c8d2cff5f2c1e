namespace Dravon.Game.Tests;

public class PressTests
{
    /// <summary>All three lie at one place.</summary>
    const string Buttons = """
        <UIGrid>
          <UIButton name="under" size="200,100" margin="100" hAlign="Left" vAlign="Top" />
          <UIButton name="over" size="200,100" margin="100" hAlign="Left" vAlign="Top" />
        </UIGrid>
        """;

    const string Dialog = """
        <UIRoot name="dialog" cameraUI="Camera" modal="true" active="false">
          <UIButton name="yes" size="200,100" margin="100" hAlign="Left" vAlign="Top" />
        </UIRoot>
        """;

    /// <param name="first">What the first click does.</param>
    /// <param name="pause">Seconds until the second.</param>
    /// <param name="moved">How far from the first that is.</param>
    [Theory]
    [InlineData("nothing", 0.3f, 0, "")]
    [InlineData("nothing", 0.5f, 0, "over")]
    [InlineData("nothing", 0.3f, 40, "over")]
    [InlineData("one step", 0.1f, 0, "over")]
    [InlineData("hides it", 0.3f, 2, "")]
    [InlineData("hides it", 0.5f, 2, "under")]
    [InlineData("closes the dialog", 0.3f, 2, "")]
    [InlineData("closes the dialog", 0.5f, 2, "over")]
    [InlineData("opens the dialog", 0.6f, 2, "")]
    [InlineData("opens the dialog", 0.9f, 2, "yes")]
    [InlineData("opens the dialog", 0.3f, 40, "yes")]
    [InlineData("brings the dialog unasked", 0.6f, 40, "")]
    [InlineData("brings the dialog unasked", 0.9f, 40, "yes")]
    public void A_second_click_reaches_only_what_it_was_meant_for(string first, float pause, int moved, string heard)
    {
        using var screen = new Screen(Buttons, Dialog);
        var (over, dialog) = (screen.Get<UIButton>("over"), screen.Get<UIRoot>("dialog"));
        dialog.Host.Active = first == "closes the dialog";
        over.TakesEveryClick = first == "one step";
        over.OnReleaseEvent += _ =>
        {
            over.SetShown(first != "hides it");
            dialog.Host.Active = first.Contains("the dialog");
            if (first.Contains("unasked"))
                Press.Renew(dialog, unasked: true);
        };
        screen.Get<UIButton>("yes").OnReleaseEvent += _ => dialog.Host.Active = false;
        screen.Step(60).Tap(150, 150).Step((int)(pause * Clock.Rate));

        var events = screen.Watch("under", "over", "yes");
        screen.Tap(150 + moved, 150);

        Assert.Equal(heard.Length == 0 ? [] : [$"{heard}:click", $"{heard}:release"], events);
    }

    [Fact]
    public void Who_clicks_on_while_a_screen_comes_has_to_pause()
    {
        using var screen = new Screen(Buttons);
        screen.Step(60).Tap(150, 150);
        Press.Renew(null);

        var events = screen.Watch("over");
        for (var i = 0; i < 4; i++)
            screen.Step((int)(0.6f * Clock.Rate)).Tap(150, 150);
        Assert.Empty(events);

        screen.Step(Clock.Rate).Tap(150, 150);
        Assert.Equal(["over:click", "over:release"], events);
    }
}
