namespace Dravon.Game.Tests;

public class ScrollTests
{
    /// <summary>A viewport of 400 over 2000: a row of cards, 1500 wide, and 19 buttons.</summary>
    static readonly string Lists = $"""
        <UIScrollViewer name="list" horizontal="Disabled" vertical="Hidden" height="400" vAlign="Top">
          <UIStackPanel name="content">
            <UIScrollViewer name="cards" horizontal="Hidden" vertical="Disabled">
              <UIStackPanel orientation="Horizontal">{Many(10, "card", """size="150,100" """)}</UIStackPanel>
            </UIScrollViewer>
            {Many(19, "row", """height="100" """)}
          </UIStackPanel>
        </UIScrollViewer>
        """;

    static readonly string Pages = $"""
        <UIScrollViewer name="list" horizontal="Hidden" vertical="Disabled" height="400" vAlign="Top"
            snapToNearestChild="true" detectSwipeSnap="true" snapLocation="HorizontalLeft">
          <UIStackPanel orientation="Horizontal" paginate="true">{Many(4, "page", "")}</UIStackPanel>
        </UIScrollViewer>
        """;

    static readonly string Reorderable = $"""
        <UIScrollViewer name="list" horizontal="Disabled" vertical="Hidden" height="400" vAlign="Top">
          <UIStackPanel name="content" dragToReorder="true">
            {Many(8, "item", """height="80" margin="10" dragAxis="Y" dragZOffset="1" """, "UIDragControl")}
          </UIStackPanel>
        </UIScrollViewer>
        """;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_drag_that_begins_on_a_button_scrolls_and_presses_nothing(bool hd)
    {
        using var screen = new Screen(Lists, hd: hd);
        var events = screen.Watch("row2");

        screen.Down(300, 350).Move(300, 330).Rest();
        Assert.Equal(["row2:click"], events);
        screen.Move(300, 320, steps: 1).Rest().Move(300, 170).Rest().Up().Step(30);

        Assert.Equal(["row2:click", "row2:leave"], events);
        Assert.Equal(150, screen.Box("row2").Y, 1f);
    }

    [Theory]
    [InlineData(-200, 0, -200, 0)]
    [InlineData(0, -80, 0, -80)]
    public void A_row_inside_a_list_scrolls_across_and_hands_other_drags_to_the_list(
        float x, float y, float left, float top)
    {
        using var screen = new Screen(Lists);
        var start = new Vector2(400, 90);
        var decided = start + Vector2.Normalize(new(x, y)) * 45;

        screen.Down(start.X, start.Y).Move(decided.X, decided.Y, steps: 45).Rest();
        var before = screen.Box("card0").Min;
        screen.Move(decided.X + x, decided.Y + y).Rest().Up();

        Assert.Equal(left, screen.Box("card0").X - before.X, 0.2f);
        Assert.Equal(top, screen.Box("card0").Y - before.Y, 0.2f);
    }

    [Fact]
    public void A_flick_coasts_equally_far_at_half_the_rate()
    {
        var (fast, slow) = (Coast(60), Coast(30));

        Assert.InRange(fast, 170, 230);
        Assert.InRange(slow / fast, 0.9f, 1.12f);

        static float Coast(int rate)
        {
            using var screen = new Screen(Lists);
            var list = screen.Get<UIScrollViewer>("list");
            screen.Down(300, 390).Move(300, 150, steps: rate / 5, 1f / rate);
            Input.SimulateFinger(0, new(300, 810), down: false);
            screen.Loop.Step(2, 1f / rate);
            Assert.True(list.Moving);
            var start = list.ScrollPosition.Y;
            screen.Loop.Step(3 * rate, 1f / rate);
            return (start - list.ScrollPosition.Y) / MathF.Pow(0.9f, 60f / rate);
        }
    }

    [Fact]
    public void Touching_a_coasting_list_stops_it_without_pressing_anything()
    {
        using var screen = new Screen(Lists);
        var events = screen.Watch([.. Enumerable.Range(0, 19).Select(i => $"row{i}")]);
        screen.Down(300, 390).Move(300, 100, steps: 6).Up().Down(300, 200).Step(2);
        var stopped = screen.Box("content").Y;

        screen.Up().Step(30);

        Assert.Equal(stopped, screen.Box("content").Y);
        Assert.DoesNotContain(events, name => name.EndsWith("release", StringComparison.Ordinal));
    }

    [Fact]
    public void Pulled_past_its_end_it_gives_half_a_viewport_and_springs_back()
    {
        using var screen = new Screen(Lists);

        Assert.Equal(200, screen.Down(300, 150).Move(300, 900, steps: 30).Rest().Box("content").Y);
        Assert.InRange(screen.Up().Step(5).Box("content").Y, 50, 150);
        Assert.Equal(0, screen.Step(120).Box("content").Y);
    }

    [Theory]
    [InlineData("", 0, -1600)]
    [InlineData("""verticalLimitMin="100" verticalLimitMax="1500" """, -500, -1500)]
    [InlineData("""contentIsTopAligned="true" """, 0, -1600)]
    [InlineData("""contentIsTopAligned="true" verticalLimitMin="900" verticalLimitMax="100" """, -100, -500)]
    [InlineData("""extentSizeOverride="0,5000" extentSizeOverrideValid="true" """, 0, -4600)]
    public void It_stays_within_its_limits_without_laying_out_again(string limits, float top, float bottom)
    {
        using var screen = new Screen(Lists.Replace("name=\"list\"", $"name=\"list\" {limits}"));
        var list = screen.Get<UIScrollViewer>("list");

        list.SetTargetPosition(new(50, 9999, 0), immediate: true);
        Assert.Equal(new(0, top), list.ScrollPosition);
        list.SetTargetPosition(new(0, -9999, 0), immediate: true);

        Assert.Equal(0, screen.Root.MeasureQueue.Count + screen.Root.ArrangeQueue.Count);
        Assert.Equal(bottom, screen.Step().Box("content").Y);
    }

    [Theory]
    [InlineData(80, 5, 1)] // a swipe
    [InlineData(620, 4, 1)] // however hard
    [InlineData(-80, 5, 0)]
    [InlineData(200, 60, 0)] // too slow: back to the nearest
    [InlineData(450, 60, 1)]
    public void Pages_turn_one_at_a_time(float distance, int steps, int page)
    {
        using var screen = new Screen(Pages, hd: true);
        var start = distance > 0 ? 630 : 100;

        screen.Down(start, 200).Move(start - 26 * MathF.Sign(distance), 200, steps: 1);
        screen.Move(start - distance, 200, steps).Up().Step(200);

        Assert.Equal(new Rect(0, 0, 640, 400), screen.Box($"page{page}"));
    }

    [Fact]
    public void Scrolling_makes_no_garbage()
    {
        using var screen = new Screen(Lists);
        var (list, root) = (screen.Get<UIScrollViewer>("list"), screen.Root);
        ScrollTo(-30);

        var before = GC.GetAllocatedBytesForCurrentThread();
        ScrollTo(-40);

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        void ScrollTo(float y)
        {
            list.SetTargetPosition(new(0, y, 0), immediate: true);
            root.ForceUpdate();
        }
    }

    [Fact]
    public void The_wheel_turns_the_list_under_the_pointer_as_far_as_it_goes()
    {
        using var screen = new Screen(Lists);

        Assert.Equal(0, screen.Wheel(300, 600, -1).Box("content").Y);
        Assert.Equal(-240, screen.Wheel(300, 50, -2).Box("content").Y);
        Assert.Equal(-120, screen.Wheel(300, 50, 50).Wheel(300, 50, -1).Box("content").Y);
    }

    [Fact]
    public void The_wheel_turns_pages()
    {
        using var screen = new Screen(Pages);

        Assert.Equal(0, screen.Step().Wheel(300, 50, -1).Step(90).Box("page1").X);
    }

    [Fact]
    public void A_list_does_not_follow_the_mouse_after_a_touch_whose_release_was_lost()
    {
        using var screen = new Screen(Lists);
        var list = screen.Get<UIScrollViewer>("list");
        screen.Down(300, 350).Move(300, 300).Rest();

        new ControlHold().Take();
        screen.Up();

        Assert.False(list.HasFocus || list.GetMouseCaptured());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_dragged_item_stays_under_the_finger_and_nothing_jumps_at_the_drop(bool hd)
    {
        using var screen = new Screen(Reorderable, hd: hd);
        var list = screen.Get<UIStackPanel>("content");

        screen.Down(300, 50).Move(340, 230).Step(60);
        Assert.Equal([190, 10, 110, 310], Tops());
        Input.SimulateFinger(0, new Vector2(340, 730) * UIManager.DefinitionScalar, down: false);
        screen.Loop.StepUntil(() => list.Children[2].Name == "item0", most: 5);

        Assert.Equal("item1 item2 item0 item3", string.Join(' ', list.Children.Take(4).Select(child => child.Name)));
        Assert.Equal([190, 10, 110, 310], Tops());
        screen.Step(60);
        Assert.Equal([210, 10, 110, 310], Tops());
        Assert.Equal((10, 0), (screen.Box("item0").X, screen["item0"].ZIndex));

        float[] Tops() => [.. Enumerable.Range(0, 4).Select(i => MathF.Round(screen.Box($"item{i}").Y))];
    }

    [Fact]
    public void An_item_held_at_the_edge_pushes_the_list_to_its_end()
    {
        using var screen = new Screen(Reorderable);

        screen.Down(300, 50).Move(300, 355).Step(20);
        Assert.Equal(315, screen.Box("item0").Y, 0.2f);
        screen.Step(120).Up().Step(60);

        Assert.Equal(-400, screen.Box("content").Y);
        Assert.Equal("item0", screen["content"].Children[^1]!.Name);
    }

    [Fact]
    public void A_knob_stays_on_its_track_and_tells_where_it_is()
    {
        using var screen = new Screen("""
            <UIGrid size="400,40" hAlign="Left" vAlign="Top">
              <UIDragControl name="knob" dragRootElement="." width="40" hAlign="Left" dragAxis="X"
                  releaseReset="false" />
            </UIGrid>
            """);
        var knob = screen.Get<UIDragControl>("knob");

        screen.Down(20, 20).Move(600, 300).Up();
        Assert.Equal((new Vector2(360, 0), Vector2.UnitX), (screen.Box("knob").Min, knob.NormalisedPosition));
        knob.NormalisedPosition = new(0.25f, 0);

        Assert.Equal(90, screen.Step().Box("knob").X);
    }

    [Fact]
    public void A_bar_takes_room_only_when_needed_and_its_slider_follows_the_content()
    {
        using var screen = new Screen("""
            <UIScrollViewer name="list" horizontal="Disabled" vertical="Auto" height="400" vAlign="Top"
                atlas="UIElements" verticalSlider="Bar_Thin">
              <UIElement name="content" height="400" />
            </UIScrollViewer>
            """);
        var list = screen.Get<UIScrollViewer>("list");
        Assert.Equal(640, screen.Box("content").Width);

        screen["content"].Height = 1600;
        screen.Step();
        list.SetTargetPosition(new(0, -400, 0), immediate: true);
        var slider = screen.Step().Get<MeshHolder>("list").SharedMesh!.Vertices.ToArray();

        Assert.Equal(320 + slider.Min(corner => corner.X), screen.Box("content").Width);
        Assert.Equal((100, 0), (slider.Max(corner => corner.Y), slider.Min(corner => corner.Y)));
    }

    [Fact]
    public void The_dot_of_the_page_that_the_view_is_heading_for_is_the_solid_one()
    {
        using var screen = new Screen(Pages.Replace("name=\"list\"", "name='list' atlas='UIElements' pageIndicator='Page_Dot'"));

        screen.Get<UIScrollViewer>("list").SetTargetPosition(new(640, 0, 0), immediate: false);
        var colours = screen.Step().Get<MeshHolder>("list").SharedMesh!.Colours.ToArray();

        // Vertex colours travel halved.
        Assert.Equal([0.5f, 1, 0.5f, 0.5f], colours.Chunk(4).Select(dot => MathF.Round(2 * dot[0].A, 1)));
    }

    static string Many(int count, string name, string attributes, string type = "UIButton") =>
        string.Concat(Enumerable.Range(0, count).Select(i => $"""<{type} name="{name}{i}" {attributes} />"""));
}
