using JumpAnswer = QOR.TimelineJumpCallbackData.ReturnType;

namespace Dravon.Game.Tests;

public sealed class TimelineThreadTests : TimelineTest
{
    [Fact]
    public void A_thread_that_was_hidden_with_its_parent_does_not_come_back_before_its_time()
    {
        Play("""
            <TimelineController endTime="2" defaultRange="Round">
              <TimelineRange name="Round" from="0" to="1.5" />
              <TimelineThread name="Parent" to="1">
                <TimelineEvent name="Child" from="0.5" to="1.2" eventType="OnEnable" />
              </TimelineThread>
            </TimelineController>
            """);

        Loop.Step(105);

        Assert.True(Timeline.Host.Below("Parent")!.Active);
        Assert.False(Timeline.Host.Below("Child")!.Active);
        Assert.Equal("Child+", Events);
    }

    [Fact]
    public void A_burst_and_a_sound_come_once_for_each_pass_through_their_span()
    {
        Play("""
            <TimelineController endTime="4" defaultRange="Round">
              <TimelineRange name="Round" from="0" to="4" />
              <TimelineThread name="Bang" from="0.11" to="3.9">
                <Component type="ParticleEffect" playAtStart="false" loop="false" duration="0.1" emissionRate="0"
                           bursts="0:5" life="0.5" />
                <Component type="SoundPlayer" sound="sounds/high.ogg" />
              </TimelineThread>
            </TimelineController>
            """);
        var (sparks, sound) = (Timeline.Host.Below<ParticleEffect>()!, Timeline.Host.Below<SoundPlayer>()!);

        for (var pass = 0; pass < 2; pass++)
        {
            Loop.Step(12);
            Assert.Equal((5, true), (sparks.Count, sound.IsPlaying));
            Loop.Step(198);
            Assert.Equal((true, false), (sparks.IsStopped, sound.IsPlaying));
            Loop.Step(30);
        }
    }

    [Fact]
    public void What_moved_a_part_that_is_gone_moves_nothing_else()
    {
        Play("""
            <TimelineController>
              <TimelineThread name="Boat">
                <animate><Property object="Sail" name="transform.localPosition" x="0:0 1:5" /></animate>
                <Object name="Sail" />
              </TimelineThread>
            </TimelineController>
            """);
        Loop.Step(20);
        var (boat, sail) = (Timeline.Host.Below("Boat")!, Timeline.Host.Below("Sail")!);
        Assert.InRange(sail.Transform.LocalPosition.X, 1, 2);

        EngineObject.DestroyNow(sail);
        Loop.Step(20);

        Assert.Equal(Vector3.Zero, boat.Transform.LocalPosition);
    }

    [Fact]
    public void A_shaders_value_is_animated_on_the_renderers_own_material()
    {
        Content.Write("Glow.mat", """<Material shader="QOR/GUI/Transparent" _TintColor="1,0,0,1" />""");
        Play("""
            <TimelineController>
              <TimelineThread>
                <Component type="MeshRenderer" materials="Glow" />
                <animate><Property component="MeshRenderer" name="material._TintColor" a="0:1 0.5:0.25" /></animate>
              </TimelineThread>
            </TimelineController>
            """);

        Loop.Step(40);

        Assert.Equal(new Colour(1, 0, 0, 0.25f), Timeline.Host.Below<Renderer>()!.Material!.GetColour("_TintColor"));
        Assert.Equal(Colour.Red, Packaged.Load<Material>("Glow")!.GetColour("_TintColor"));
    }

    [Theory]
    [InlineData("""<Component type="TimelineObjectReference" objectReference="Inner" />""")]
    [InlineData("""<Component type="TimelineObjectReference" objectReferencePath="Inner" pathReference="true" />""")]
    [InlineData("""<Component type="TimelineController" /><Use template="Mover" />""")]
    public void A_nested_timeline_keeps_to_the_time_of_its_thread(string nested)
    {
        Content.Write("Mover.prefab", """
            <TimelineThread>
              <animate><Property name="transform.localPosition" x="0:0 10:10" /></animate>
            </TimelineThread>
            """);
        Content.Write("Inner.prefab", """<TimelineController><Use template="Mover" /></TimelineController>""");
        Play($"""<TimelineController><TimelineThread from="1" to="5">{nested}</TimelineThread></TimelineController>""");
        Loop.Step(30);
        Assert.Null(SceneObject.Named("Mover"));

        Timeline.Time = 4;
        Loop.Step(3);

        Assert.Equal(3, SceneObject.Named("Mover")!.Transform.Position.X, 0.1f);
    }

    [Theory]
    [InlineData(null, "after+")]
    [InlineData(JumpAnswer.Default, "early+ late+")]
    [InlineData(JumpAnswer.ProcessJump, "early+ after+")] // decided half-way through the span
    public void A_forward_jump_skips_its_span_when_nobody_objects(JumpAnswer? answer, string expected)
    {
        Play("""
            <TimelineController>
              <TimelineJump from="0.1" to="5" jumpType="Forward" repeatCount="1" />
              <TimelineEvent name="early" from="0.2" eventType="OnStartTime" />
              <TimelineEvent name="late" from="0.7" eventType="OnStartTime" />
              <TimelineEvent name="after" from="5.1" eventType="OnStartTime" />
            </TimelineController>
            """);
        if (answer != null)
            Timeline.JumpCallback = _ => Timeline.Time < 0.5f ? JumpAnswer.Default : answer.Value;

        Loop.Step(60);

        Assert.Equal(expected, Events);
    }

    [Theory]
    [InlineData("defaultRange=\"Bang\"", 2)]
    [InlineData("", 0)]
    public void A_pooled_timeline_begins_anew_with_every_use(string attributes, float start)
    {
        var template = Read($"""
            <TimelineController endTime="2.5" onEndAction="Destroy" {attributes}>
              <Component type="PoolObject" maxInstances="1" />
              <TimelineRange name="Bang" from="2" to="2.5" endAction="Continue" />
            </TimelineController>
            """);

        for (var use = 0; use < 2; use++)
        {
            var effect = Pooled.Show(template, Vector3.Zero)!;
            Loop.Step(6);
            Assert.InRange(effect.Get<TimelineController>()!.Time, start + 0.01f, start + 0.11f);
            Assert.True(Loop.StepUntil(() => !effect.Active));
        }
    }

    [Fact]
    public void What_cannot_be_animated_or_played_is_reported_when_the_file_is_read()
    {
        ProblemsExpected = 4;
        Read("""
            <TimelineController defaultRange="Intro">
              <TimelineThread>
                <animate>
                  <Property name="transform.localPositon" x="0:0 1:1" />
                  <Property name="layer" keys="0:0 1:1" />
                  <Property component="Light" name="intensity" keys="0:0 1:1" />
                </animate>
              </TimelineThread>
            </TimelineController>
            """);

        Assert.All(Watch.Problems, problem => Assert.StartsWith("Timeline.prefab(", problem));
    }
}
