/*
 * Checks the timeline's clock, ranges, jumps, events and threads on small timelines written in
 * each test. Play, from the base class, builds the timeline and sets a callback that notes each
 * event; the loop is then stepped and the noted text compared. A test that puts in its own
 * callback has to call the earlier one if events are still to be noted. Default steps are about a
 * sixtieth of a second, so 90 of them make some 1.5 seconds. Disposal fails the test if an
 * unexpected problem was logged.
 */
using Answer = QOR.TimelineEventCallbackData.ReturnType;

namespace Dravon.Game.Tests;

public sealed class TimelineTests : TimelineTest
{
    /// <summary>
    /// The clock runs 2.2 seconds over a length of 1, so Loop ends 0.2 into its third round, before
    /// a at 0.25. On the way back PingPong meets the end of b at 0.85 first, hence b- before b+.
    /// </summary>
    [Theory]
    [InlineData("Linear", "a+ a- b+ b-")]
    [InlineData("Loop", "a+ a- b+ b- a+ a- b+ b-")]
    [InlineData("PingPong", "a+ a- b+ b- b- b+ a- a+")]
    public void Events_come_in_the_order_in_which_the_clock_passes_them(string mode, string expected)
    {
        // The event b is written before a, so the order has to come from the times and not from
        // the template.
        Play($"""
            <TimelineController endTime="1">
              <Component type="TimeModifier" clampMode="{mode}" />
              <TimelineEvent name="b" from="0.65" to="0.85" eventType="OnStartTime, OnEndTime" />
              <TimelineEvent name="a" from="0.25" to="0.45" eventType="OnStartTime, OnEndTime" />
            </TimelineController>
            """);

        Loop.Step(22, 0.1f);

        Assert.Equal(expected, Events);
    }

    [Fact]
    public void A_range_leads_on_to_the_next_which_holds_and_a_loop_goes_round()
    {
        Play("""
            <TimelineController endTime="4" defaultRange="In">
              <TimelineRange name="In" from="0" to="1" endAction="Continue" endPlayRange="Hold" />
              <TimelineRange name="Hold" from="2" to="2.5" endAction="Pause" />
              <TimelineRange name="Idle" from="3" to="3.5" />
              <TimelineEvent name="skipped" from="1.4" to="1.6" eventType="OnStartTime" />
              <TimelineEvent name="tick" from="3.25" to="3.35" eventType="OnStartTime" />
            </TimelineController>
            """);
        // Only In adds an entry: Hold pauses at its end and Idle goes round, and neither is
        // expected to report completion.
        Timeline.RangeCallback = news =>
        {
            if (news.CallbackType == TimelineRangeCallbackData.CallbackTypes.OnComplete)
                Noted.Add($"{news.TimelineThread!.Name}.");
        };

        Loop.Step(180);
        Assert.Equal(("Hold", 2.5f), (Timeline.ActiveRange!.Identifier, Timeline.Time));

        Timeline.PlayRange("Idle");
        Loop.Step(90);
        // Idle is half a second long, so 1.5 seconds pass its tick three times. The event at 1.4
        // is missing, as the lead from 1 to 2 jumps over it.
        Assert.Equal("In. tick+ tick+ tick+", Events);
        Assert.False(Timeline.PlayRange("Unknown"));
    }

    [Theory]
    [InlineData("step")]
    [InlineData("routine")]
    [InlineData("callback")]
    public void Playing_a_range_raises_nothing_that_lies_on_the_way(string from)
    {
        Play("""
            <Object>
              <TimelineController endTime="9">
                <TimelineRange name="Out" from="5" to="6" endAction="Pause" />
                <TimelineEvent name="between" from="2" to="3" eventType="OnStartTime, OnEndTime" />
                <TimelineEvent name="inside" from="5.5" to="5.6" eventType="OnStartTime" />
              </TimelineController>
              <TimelineController name="Other">
                <TimelineEvent from="0.1" to="0.2" eventType="OnStartTime" />
              </TimelineController>
            </Object>
            """);
        // The timeline is already under way, at about 0.05, when Out is asked for, so the jump to
        // 5 leaps over the event between 2 and 3.
        Loop.Step(3);
        var caller = new SceneObject("Caller").Add<EarlyCaller>();
        if (from == "step")
            caller.Once = PlayOut;
        else if (from == "routine")
            caller.CallLater(PlayOut, 0.1f);
        else
            SceneObject.Named("Other")!.Get<TimelineController>()!.EventCallback =
                _ => Timeline.PlayRange("Out") ? Answer.Continue : Answer.Restart;

        Loop.Step(90);

        Assert.Equal("inside+", Events);

        void PlayOut() => Timeline.PlayRange("Out");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // inside the callback
    public void An_event_can_lead_back_to_another_range(bool shownAtOnce)
    {
        Play("""
            <TimelineController defaultRange="Out">
              <TimelineRange name="In" from="1" to="1.5" endAction="Pause" />
              <TimelineRange name="Out" from="2" to="2.5" endAction="Pause" />
              <TimelineEvent name="in" from="1.2" to="1.4" eventType="OnStartTime" />
              <TimelineEvent name="out" from="2.2" to="2.4" eventType="OnStartTime" />
            </TimelineController>
            """);
        var record = Timeline.EventCallback!;
        Timeline.EventCallback = data =>
        {
            // Noted before the count is looked at, so the count is 1 only at the first event. At
            // the second it is 2, and the timeline is not sent back again.
            record(data);
            if (Noted.Count == 1)
                Timeline.PlayRange("In", shownAtOnce);
            return Answer.Continue;
        };

        Assert.True(Loop.StepUntil(() => Noted.Count > 0));
        // Exactly 1: what was left of the step is not spent in the new range.
        Assert.Equal(("out+", 1), (Events, Timeline.Time));

        Loop.Step(60);
        Assert.Equal("out+ in+", Events);
    }

    /// <summary>
    /// The times 0.12, 0.15, 0.18 and 0.2 give the common part. With Passing, the lead from 0.32 to
    /// 2 also leaves late, which ends at 1.9, and reaches next at 2.1. In the other cases late is
    /// still on at the end, and a timeline that disables itself reports no end for it.
    /// </summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("defaultRange=\"Holding\"", "")] // all of it in the range's first step
    [InlineData("defaultRange=\"Passing\"", " late- next+")]
    [InlineData("endTime=\"0.33\" onEndAction=\"Disable\"", "")]
    public void What_lies_within_a_long_step_happens_in_order(string attributes, string further)
    {
        Play($"""
            <TimelineController {attributes}>
              <TimelineRange name="Holding" from="0.1" to="0.32" endAction="Pause" />
              <TimelineRange name="Passing" from="0.1" to="0.32" endAction="Continue" endPlayRange="Next" />
              <TimelineRange name="Next" from="2" to="2.2" endAction="Pause" />
              <TimelineEvent name="early" from="0.12" to="0.2" eventType="OnEnable, OnDisable" />
              <TimelineEvent name="late" from="0.15" to="1.9" eventType="OnEnable, OnDisable" />
              <TimelineEvent name="start" from="0.18" eventType="OnStartTime" />
              <TimelineEvent name="next" from="2.1" eventType="OnEnable" />
            </TimelineController>
            """);

        Loop.Step(4, Clock.MaxDelta);

        Assert.Equal("early+ late+ start+ early-" + further, Events);
    }

    [Fact]
    public void A_jump_repeats_as_often_as_it_says_and_an_event_can_hold_the_time()
    {
        Play("""
            <TimelineController endTime="3" onEndAction="Disable">
              <TimelineJump from="0.5" to="1" repeatCount="2" />
              <TimelineEvent name="beat" from="0.7" to="0.8" eventType="OnStartTime" />
              <TimelineEvent name="gate" from="2" to="2.1" eventType="OnStartTime" />
            </TimelineController>
            """);
        var (open, record) = (false, Timeline.EventCallback!);
        // While the gate is shut it answers Pause without noting the event. The variable is
        // captured, so setting it later opens the gate for this same callback.
        Timeline.EventCallback = data => data.TimelineThread!.Name == "gate" && !open ? Answer.Pause : record(data);

        Loop.Step(400);
        // One passage and two repeats make three beats. The time stays exactly on the event that
        // holds it.
        Assert.Equal(("beat+ beat+ beat+", 2), (Events, Timeline.Time));

        open = true;
        Loop.Step(70);
        // The held event is raised again once it is let through, and the second that remains until
        // 3 fits into 70 steps.
        Assert.EndsWith("beat+ gate+", Events);
        Assert.False(Timeline.Host.Active);
    }

    [Fact]
    public void Threads_show_and_animate_within_their_span_on_a_slowed_parent_clock()
    {
        Content.Write("Spark.prefab", "<Object />");
        Play("""
            <TimeModifier timeScale="0.5">
              <TimelineController>
                <TimelineThread name="Panel" from="1" to="3" position="0,7,0">
                  <Component type="Light" colour="0,1,0" />
                  <Component type="TimelineObjectReference" objectReference="Spark" />
                  <animate>
                    <Property name="transform.localPosition" x="0:0 2:10" />
                    <Property component="Light" name="colour" r="0:0 2:1" ease="QuadEaseIn" />
                  </animate>
                </TimelineThread>
              </TimelineController>
            </TimeModifier>
            """);
        var panel = Timeline.Host.Below("Panel")!;
        // About 1.7 seconds at half speed are 0.83 on the timeline, short of the thread's start at
        // 1.
        Loop.Step(100);
        Assert.False(panel.Active);

        Assert.True(Loop.StepUntil(() => Timeline.Time >= 2));
        // At half speed, 2 seconds of the timeline take 4 of the clock.
        Assert.InRange(Clock.Now, 4, 4.1f);
        // The thread is 1 second into its 2, so x is halfway to 10, while y has no keys and keeps
        // its 7. The eased red is 0.5 * 0.5 = 0.25.
        Assert.True(panel.Transform.Position.Near(new Vector3(5, 7, 0), 0.1f));
        Assert.Equal((0.25f, 1), (MathF.Round(panel.Get<Light>()!.Colour.R, 2), panel.Get<Light>()!.Colour.G));
        Assert.NotNull(panel.Below("Spark"));

        // Ten steps of a running animation may not allocate a single byte on this thread.
        var before = GC.GetAllocatedBytesForCurrentThread();
        Loop.Step(10);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());

        // With the ten before, about 1.17 seconds of the timeline, which takes it past 3. The
        // referenced object must go along with the thread.
        Loop.Step(130);
        Assert.False(panel.Active);
        Assert.Null(panel.Below("Spark"));
    }

    [Fact]
    public void A_pooled_clock_waits_out_its_delay_again()
    {
        Play("""<TimelineController><Component type="TimeModifier" startDelay="1" /></TimelineController>""");
        var clock = Timeline.GetTimeModifierComponent();
        Loop.Step(90);
        // About 1.5 seconds less the delay of 1.
        Assert.InRange(clock.Time, 0.4f, 0.5f);

        clock.PoolObject_Start();
        // Some 0.83 seconds, less than the delay, so a clock that did not wait again would be
        // above 0.
        Loop.Step(50);
        Assert.Equal(0, clock.Time);
    }

    /// <summary>
    /// Runs an action from inside its own OnStep, and only once: the field is cleared after the
    /// call, so an action set during the call is dropped as well.
    /// </summary>
    [StepOrder(-500)]
    sealed class EarlyCaller : Script
    {
        public Action? Once;

        protected override void OnStep()
        {
            Once?.Invoke();
            Once = null;
        }
    }
}
