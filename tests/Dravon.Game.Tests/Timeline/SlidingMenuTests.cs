/*
 * Plays a menu's timeline from a sample scene and follows the panel's horizontal offset through
 * its ranges: in from the left, a hold at 0, and out on the right once Out is asked for. Film
 * steps the loop, saves pictures and returns the offsets, while the callback collects event names,
 * so place and events can be checked together after each phase.
 */
namespace Dravon.Game.Tests;

public class SlidingMenuTests
{
    [Fact]
    public void A_menu_slides_in_holds_and_slides_out_on_its_ranges()
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content, Repository.Samples],
            Display = Display.Offscreen,
        });
        Scene.Load("SlidingMenu");
        var timeline = SceneObject.First<TimelineController>()!;
        var panel = SceneObject.Named("Panel")!.Get<UIElement>()!;
        var (events, pictures) = (new List<string>(), 0);
        timeline.EventCallback = data =>
        {
            events.Add(((TimelineEventData)data.TimelineEvent!.EventDataComponent!).EventID);
            return TimelineEventCallbackData.ReturnType.Continue;
        };

        var coming = Film(6);
        Assert.True(coming[0] < -300 && coming.Max() > 0, "it comes from the left, and swings past its place");

        // A long wait, after which the panel must still be at 0 and no further event may have
        // come.
        loop.Step(120);
        Assert.Equal([0], Film(1));
        Assert.Equal(["OnTransitionInEnd"], events);

        timeline.PlayRange("Out");
        var going = Film(5);
        // Equal to its own sorted copy, so the panel never moves back on its way out.
        Assert.Equal(going.Order(), going);
        Assert.Equal((640, true), (going[^1], timeline.RangeComplete("Out")));
        Assert.Equal(["OnTransitionInEnd", "OnTransitionOutEnd"], events);
        Assert.Empty(log.Problems);

        // A picture every fifth step, and where the panel is in each.
        float[] Film(int count)
        {
            var places = new float[count];
            for (var i = 0; i < count; i++)
            {
                loop.Step(4);
                // The counter runs on from one call to the next, so later pictures do not
                // overwrite earlier ones.
                loop.Screenshot(Path.Combine(Repository.Pictures, $"sliding-menu-{pictures++:00}.png"));
                places[i] = panel.Offset.X;
            }

            return places;
        }
    }
}
