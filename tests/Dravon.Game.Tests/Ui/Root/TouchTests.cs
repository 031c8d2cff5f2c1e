namespace Dravon.Game.Tests;

public class TouchTests
{
    /// <summary>"a" covers (100, 100) to (300, 200), "b" lies over its right half and beyond.</summary>
    const string Buttons = """
        <UIGrid name="grid">
          <UIButton name="a" size="200,100" margin="100" hAlign="Left" vAlign="Top" pivot="0.2,1" />
          <UIButton name="b" size="200,100" margin="200,0,100,0" hAlign="Left" vAlign="Top" />
        </UIGrid>
        """;

    const string Dialog = """
        <UIRoot name="dialog" cameraUI="Camera" modal="true" active="false">
          <UIButton name="ok" size="100" margin="0,0,500,0" vAlign="Top" />
        </UIRoot>
        """;

    [Theory]
    [InlineData(150, 150, 0, "a:click a:release")]
    [InlineData(150, 190, 0, "a:click a:release")]
    [InlineData(150, 300, 0, "a:click a:leave")]
    [InlineData(150, 150, 70, "a:click a:long a:release")]
    public void A_button_tells_how_the_touch_on_it_went(float x, float y, int held, string expected)
    {
        foreach (var hd in new[] { false, true })
        {
            using var screen = new Screen(Buttons, hd: hd);
            var events = screen.Watch("a", "b");

            screen.Down(150, 150).Step(held).Move(x, y).Up();

            Assert.Equal(expected, string.Join(' ', events));
        }
    }

    [Fact]
    public void A_wobble_off_the_edge_is_a_tap_and_a_touch_from_outside_is_nothing()
    {
        using var screen = new Screen(Buttons);
        var events = screen.Watch("a");

        screen.Down(101, 150).Move(98, 150).Up().Down(50, 150).Move(150, 150).Up();

        Assert.Equal(["a:click", "a:release"], events);
    }

    [Fact]
    public void What_is_drawn_on_top_gets_the_touch()
    {
        using var screen = new Screen(Buttons);
        var events = screen.Watch("a", "b");

        screen.Tap(250, 150)["a"].ZIndex = 1;
        screen.Step(30).Tap(250, 150)["a"].Visibility = UIElement.VisibilityType.Hidden;
        screen.Step(30).Tap(250, 150);

        Assert.Equal(["b:release", "a:release", "b:release"], events.Where(name => name.Contains("release")));
        Assert.Equal(
            (UIControl.StateType.Normal, UIControl.StateType.Focus),
            (screen.Get<UIButton>("a").State, screen.Get<UIButton>("b").State));
    }

    [Fact]
    public void Fingers_that_come_down_together_touch_what_lies_between_them()
    {
        using var screen = new Screen(Buttons);
        var events = screen.Watch("a", "b");

        Input.SimulateFinger(0, new(150, 810), down: true);
        Input.SimulateFinger(1, new(450, 810), down: true);
        screen.Step(2);

        Assert.Equal(["b:click"], events);
    }

    [Fact]
    public void Handlers_get_positions_from_the_corner_and_each_class_is_heard_once()
    {
        using var screen = new Screen(Buttons, hd: true);
        List<Vector2> heard = [];
        UIUtility.AddClickEvent(screen["a"].Host, Hear);
        UIUtility.AddClickEvent(screen["a"].Host, position => heard.Add(-position));
        UIUtility.AddLeaveEvent(screen["a"].Host, Hear);

        screen.Down(110, 130).Move(50, 50).Up();
        UIUtility.RemoveClickEvent(screen["a"].Host, Hear);
        screen.Tap(110, 130);

        Assert.Equal([new(20, 60), new(-100, -100)], heard);

        void Hear(Vector2 position) => heard.Add(Vector2.Round(position));
    }

    [Fact]
    public void A_hard_press_replaces_the_release()
    {
        using var screen = new Screen(Buttons);
        var events = screen.Watch("a");
        screen.Get<UIButton>("a").OnPressureTouchEvent += _ => events.Add("hard");

        screen.Down(150, 150, hard: true).Up().Step(30).Tap(150, 150);

        Assert.Equal(["a:click", "hard", "a:click", "a:release"], events);
    }

    [Fact]
    public void A_button_does_nothing_and_is_not_left_pressed_when_disabled_or_while_events_are_off()
    {
        using var screen = new Screen(Buttons);
        var events = screen.Watch("a", "b");
        screen.Get<UIButton>("b").Disabled = true;

        screen.Tap(250, 150).Down(150, 150);
        new ControlHold().Take();
        screen.Up().Tap(150, 150).Step(90);

        Assert.Equal(["a:click", "a:leave"], events); // or what was drawn as pressed would stay so
        Assert.Equal(UIControl.StateType.Normal, screen.Get<UIButton>("a").State);
    }

    [Fact]
    public void Controls_answer_only_when_all_who_held_them_off_have_let_go()
    {
        using var screen = new Screen(Buttons);
        var events = screen.Watch("a");
        var (first, second) = (new ControlHold().Take(), new ControlHold().Take());

        first.Take().GiveBack();
        first.GiveBack();
        screen.Tap(150, 150);
        Assert.Empty(events);

        second.GiveBack();
        screen.Tap(150, 150);
        Assert.Equal(["a:click", "a:release"], events);
    }

    [Fact]
    public void A_modal_root_rises_above_all_blocks_them_and_hears_of_touches_beside_it()
    {
        using var screen = new Screen(Buttons, Dialog);
        var (events, dialog) = (screen.Watch("a", "ok"), screen.Get<UIRoot>("dialog"));
        (screen["grid"].ZIndex, screen["a"].ZIndex) = (3, 4);
        dialog.Host.Active = true;
        dialog.AddReleaseEvent(dialog, dialog.OnRelease);
        dialog.OnModalCancelReleaseEvent += _ => events.Add("beside");
        screen.Get<UIButton>("ok").OnReleaseEvent += _ => dialog.Host.Active = false;

        screen.Step().Tap(150, 150).Tap(320, 550).Tap(150, 150);

        Assert.Equal(9, dialog.ZIndex);
        Assert.Equal(["beside", "ok:click", "ok:release", "a:click", "a:release"], events);
    }

    [Fact]
    public void A_double_click_on_the_world_leaves_open_what_it_opens()
    {
        using var screen = new Screen(Buttons, Dialog);
        var (events, dialog) = (screen.Watch("a"), screen.Get<UIRoot>("dialog"));
        dialog.AddReleaseEvent(dialog, dialog.OnRelease);
        dialog.OnModalCancelReleaseEvent += _ => events.Add("beside");

        screen.Tap(95, 150).Tap(101, 150);
        Assert.Equal(["a:click", "a:release"], events);

        screen.Step(30).Tap(50, 150);
        dialog.Host.Active = true;
        screen.Loop.Step(1, seconds: 2); // opening took long, and the second press waited for it
        screen.Tap(52, 150).Step(30).Tap(52, 150);
        Assert.Equal("beside", Assert.Single(events[2..]));
    }

    [Fact]
    public void The_driver_finds_only_what_a_finger_would_reach()
    {
        using var screen = new Screen(
            """
            <UIScrollViewer name="list" horizontal="Disabled" height="150" vAlign="Top">
              <UIStackPanel>
                <UIButton name="shown" height="120" /><UIButton name="cut" height="120" />
                <UIButton name="gone" height="120" />
              </UIStackPanel>
            </UIScrollViewer>
            """,
            Dialog);
        var events = screen.Watch("cut");
        var driver = new Driver(screen.Loop, Repository.Pictures);
        string[] names = ["Root", "list", "shown", "cut", "gone", "dialog", "ok"];

        driver.Tap("cut");
        Assert.Equal(["cut:click", "cut:release"], events);
        Assert.Equal(["Root", "list", "shown", "cut"], names.Where(driver.Sees));
        screen["dialog"].Host.Active = true;
        screen.Step();

        Assert.Equal(["dialog", "ok"], names.Where(driver.Sees));
    }

    [Fact]
    public void A_state_modifier_gives_the_pressed_look_and_takes_it_back()
    {
        using var screen = new Screen("""
            <UIButton>
              <UIElement name="face">
                <Component type="UIControlStateModifier">
                  <modifiers>
                    <Item state="Pressed" propertyName="Scale" propertyValue="Vector2 0.5,0.5" />
                    <Item state="Pressed" propertyName="Nothing" propertyValue="Float 1" />
                    <Item state="Focus" propertyName="Scale" propertyValue="Vector2 1,1" />
                    <Item state="Focus" propertyName="Visibility" propertyValue="Enum 1" />
                  </modifiers>
                </Component>
              </UIElement>
            </UIButton>
            """);

        Assert.Equal(new(0.5f), screen.Down(9, 9)["face"].Scale);
        Assert.Equal(
            (Vector2.One, UIElement.VisibilityType.Hidden), (screen.Up()["face"].Scale, screen["face"].Visibility));
    }
}
