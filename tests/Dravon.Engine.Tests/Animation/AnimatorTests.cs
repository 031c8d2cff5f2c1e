namespace Dravon.Engine.Tests;

public sealed class AnimatorTests : IDisposable
{
    const string Clips = """
        <Parameter name="Mode" type="int" /> <Parameter name="Hit" type="trigger" />
        <Parameter name="X" /> <Parameter name="Y" /> <Parameter name="Aim" curve="true" />
        <Clip name="idle" length="1"><Bone name="Spine" rotation="0,0,0" /></Clip>
        <Clip name="bow" length="1"><Bone name="Spine" rotation="40,0,0" /><Bone name="Head" rotation="10,0,0" /></Clip>
        <Clip name="nod" length="1"><Bone name="Spine" rotation="0:5,0,0 1:25,0,0" /><Bone name="Head" rotation="0:0,0,0 1:60,0,0" /></Clip>
        <Clip name="walk" length="0.5" travel="0 0 1"><Event at="0" call="Foot" text="left" /><Event at="0.5" call="Foot" number="2" /></Clip>
        <Clip name="side" length="0.5" travel="1 0 0" />
        <Clip name="curve" length="1" turn="90"><Bone name="GameRoot" position="0:0,0,0 1:1,0,1" /></Clip>
        <Clip name="shoot" length="0.5" loop="false"><Curve parameter="Aim" keys="0:0 1:1" /><Event at="1" call="Foot" text="end" /></Clip>
        """;

    static readonly int Mode = Animator.Hash("Mode"), Hit = Animator.Hash("Hit"), X = Animator.Hash("X"),
        Y = Animator.Hash("Y");

    readonly TempFolder content = new();
    readonly LogWatch log = new();
    readonly LoopSession loop;
    readonly SceneObject figure;
    readonly Animator animator;

    public AnimatorTests()
    {
        loop = GameLoop.Headless(new() { Content = [content.Path] });
        figure = new SceneObject("Figure");
        var spine = Bone("Spine", figure.Transform, new(0, 1, 0));
        Bone("Head", Bone("Neck", spine, new(0, 0.4f, 0)), new(0, 0.1f, 0));
        Bone("L_Hand", Bone("L_Forearm", Bone("L_Arm", spine, new(-0.3f, 0.3f, 0)), new(0, -0.3f, 0)),
            new(0, -0.3f, 0));
        animator = figure.Add<Animator>();
    }

    public void Dispose()
    {
        loop.Dispose();
        content.Dispose();
        log.Dispose();
    }

    [Fact]
    public void Transitions_fade_in_written_order_and_a_trigger_waits_until_it_is_used()
    {
        Use("""
            <State name="Idle" clip="idle" /> <State name="Bow" clip="bow" /> <State name="Body.Shoot" clip="shoot" />
            <Go from="Idle" to="Bow" when="Mode >= 2 and !Hit or Mode == 7" blend="0.5" />
            <Go from="Idle" to="Body.Shoot" when="Mode == 2" />
            <Go from="Bow" to="Body.Shoot" when="Hit" blend="0" /> <Go from="Body.Shoot" to="Idle" after="0.9" blend="0" />
            """);
        animator.SetInt(Mode, 2);
        loop.Step(15);
        Assert.Equal((Animator.Hash("Base Layer.Idle"), Animator.Hash("Bow")),
            (animator.Current().Path, animator.Next().Name));
        Assert.Equal(20, Pitch("Spine"), 0.1f);

        animator.SetTrigger(Hit);
        animator.SetInt(Mode, 0);
        loop.Step(10);
        Assert.True(animator.GetBool(Hit));
        loop.Step(20);
        Assert.Equal((Animator.Hash("Body.Shoot"), default(AnimatorState), false),
            (animator.Current().Path, animator.Next(), animator.GetBool(Hit)));
        Assert.Equal(animator.Current().Time, animator.GetFloat(Animator.Hash("Aim")), 1e-3f);

        loop.Step(20);
        Assert.Equal((Animator.Hash("Idle"), 0), (animator.Current().Name, animator.GetFloat(Animator.Hash("Aim"))));
    }

    [Fact]
    public void A_fade_that_is_cut_short_does_not_jump()
    {
        Use("""<State name="Idle" clip="idle" /> <State name="Bow" clip="bow" /> <Go from="*" to="Idle" when="Hit" blend="0.5" />""");
        animator.CrossFade(Animator.Hash("Bow"), 0.5f);
        loop.Step(15);
        animator.SetTrigger(Hit);
        loop.Step();
        Assert.Equal(19.3f, Pitch("Spine"), 0.2f);
    }

    [Theory]
    [InlineData(0, 1, 0, 2)]
    [InlineData(0, 5, 0, 2)] // beyond the outermost clip
    [InlineData(0.5f, 0.5f, 1, 1)]
    public void A_blend_travels_between_its_clips(float x, float y, float right, float ahead)
    {
        Use("""<Blend name="Move" x="X" y="Y"><At x="0" y="1" clip="walk" /><At x="1" y="0" clip="side" /></Blend>""");
        animator.ApplyRootMotion = true;
        animator.SetFloat(X, x);
        animator.SetFloat(Y, y);
        loop.Step(60);
        Assert.True(figure.Transform.Position.Near(new(right, 0, ahead), 1e-3f), $"{figure.Transform.Position}");
    }

    [Fact]
    public void Root_motion_carries_its_turn_from_pass_to_pass_and_can_move_a_parent()
    {
        Use("""<State name="Round" clip="curve" />""");
        var carrier = new SceneObject("Carrier").Transform;
        figure.Transform.SetParent(carrier);
        (animator.ApplyRootMotion, animator.MotionRoot) = (true, carrier);
        loop.Step(120);

        Assert.True(carrier.Position.Near(new(2, 0, 0), 1e-2f), $"{carrier.Position}");
        Assert.Equal(180, carrier.EulerAngles.Y, 0.1f);
        Assert.Equal(default, figure.Transform.LocalPosition);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Matching_ends_on_the_point_unless_it_is_interrupted(bool interrupted)
    {
        Use("""<State name="Stop" clip="walk" loop="false" speed="0.5" /> <State name="Idle" clip="idle" />""");
        animator.ApplyRootMotion = true;
        animator.MatchTarget(new(1, 7, 2), Quaternion.Euler(0, 90, 0), new(1, 0, 1), 1, 0.1f, 1);
        loop.Step(30);
        Assert.True(animator.Matching);
        var halfway = figure.Transform.Position;
        if (interrupted)
            animator.Play(Animator.Hash("Idle"));
        loop.Step(40);

        Assert.False(animator.Matching);
        Assert.True(figure.Transform.Position.Near(interrupted ? halfway : new(1, 0, 2), 1e-3f),
            $"{figure.Transform.Position}");
        Assert.Equal(interrupted ? 40 : 90, figure.Transform.EulerAngles.Y, 0.5f);
    }

    [Theory]
    [InlineData("mask='Neck'", 40, 30)]
    [InlineData("weight='0.5'", 27.5f, 20)]
    [InlineData("add='true'", 50, 40)]
    public void A_second_layer_lies_over_the_first(string how, float spine, float head)
    {
        Use($"""<State name="Bow" clip="bow" /></Layer><Layer name="Top" {how}><State name="Nod" clip="nod" />""");
        loop.Step(30);
        Assert.Equal(spine, Pitch("Spine"), 0.2f);
        Assert.Equal(head, Pitch("Head"), 0.2f);
    }

    [Fact]
    public void Events_reach_the_own_object_and_the_nearest_above_that_answers_once_a_pass()
    {
        Use("""<State name="Walk" clip="walk" /> <State name="Shoot" clip="shoot" />""");
        var (brain, squad) = (new SceneObject("Brain").Add<FootNotes>(), new SceneObject("Squad").Add<FootNotes>());
        brain.Transform.SetParent(squad.Transform);
        Bone("Between", brain.Transform, default);
        figure.Transform.SetParent(brain.Transform.Child(0));
        var own = figure.Add<FootNotes>();
        loop.Step(40);
        animator.Play(Animator.Hash("Shoot"));
        loop.Step(100);

        Assert.Equal(["left", 2, "left", "end"], own.Heard);
        Assert.Equal(own.Heard, brain.Heard);
        Assert.Empty(squad.Heard);
    }

    [Fact]
    public void Goals_bend_the_arm_and_turn_the_head_for_one_pass()
    {
        Use("""<State name="Idle" clip="idle" />""");
        var (grip, head, hand) =
            (new Vector3(-0.1f, 1.2f, 0.4f), figure.Below("Head")!.Transform, figure.Below("L_Hand")!.Transform);
        animator.SetHand(Hand.Left, grip, Quaternion.Euler(0, 30, 0), 1, 1);
        animator.SetLookAt(new(3, 1.5f, -10), 1, body: 0.25f);
        loop.Step();
        Assert.True(hand.Position.Near(grip, 1e-3f)
            && hand.Rotation.Near(Quaternion.Euler(0, 30, 0), 0.1f), $"{hand.Position}");
        Assert.Equal(90, head.Forward.Heading, 0.1f);
        Assert.Equal(22.5f, figure.Below("Spine")!.Transform.EulerAngles.Y, 0.1f);

        loop.Step();
        Assert.True(hand.Position.Near(new(-0.3f, 0.7f, 0), 1e-4f) && head.Rotation.Near(Quaternion.Identity));
    }

    [Fact]
    public void The_smallest_times_stay_numbers_and_an_object_that_returns_starts_afresh()
    {
        Use("""<State name="Idle" clip="idle" /> <State name="Nod" clip="nod" />""");
        animator.Speed = float.Epsilon;
        animator.CrossFade(Animator.Hash("Nod"), float.Epsilon, at: 0.5f);
        animator.SetInt(Mode, 3);
        animator.SetInt(Animator.Hash("Unknown"), 3);
        loop.Step(2);
        Assert.Equal(15, Pitch("Spine"), 0.1f);

        figure.Active = false;
        figure.Active = true;
        Assert.Equal((Animator.Hash("Idle"), 0), (animator.Current().Name, animator.GetInt(Mode)));

        animator.Speed = 1;
        loop.Step(2);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        animator.CrossFade(Animator.Hash("Nod"), 0.2f);
        loop.Step(30);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - allocated);
    }

    [Theory]
    [InlineData("""<State name="A" clip="dance" />""", "no clip \"dance\"")]
    [InlineData("""<State name="A" /><Go from="A" to="B" after="1" />""", "no state \"B\"")]
    [InlineData("""<State name="A" /><Go from="A" to="A" when="Mood = 1" />""", "not of the form")]
    [InlineData("""<State name="A" lop="false" />""", "\"lop\"")]
    public void A_fault_in_a_controller_is_told_with_its_line(string layer, string told)
    {
        Use(layer);
        loop.Step();
        Assert.False(animator.Ready);
        Assert.Contains(told, Assert.Single(log.Problems));
        Assert.StartsWith("test.controller(9)", log.Problems[0]);
    }

    [Fact]
    public void A_clip_player_moves_any_member_once_and_can_be_scrubbed()
    {
        content.Write("kick.clip", """
            <Clip length="0.5">
              <Curve object="Spine/Neck" member="LocalPosition.Z" keys="0:0 1:-2" /><Event at="1" call="Foot" text="end" />
            </Clip>
            """);
        var (player, notes, neck) =
            (figure.Add<ClipPlayer>(), figure.Add<FootNotes>(), figure.Below("Neck")!.Transform);
        player.Clip = Packaged.Load<Clip>("kick.clip");
        player.Play();
        loop.Step(60);
        Assert.Equal((new Vector3(0, 0.4f, -2), false), (neck.LocalPosition, player.IsPlaying));
        Assert.Equal(["end"], notes.Heard);

        var state = player.States[0];
        (state.Enabled, state.Speed, state.Time) = (true, 0, 0.125f);
        loop.Step(5);
        Assert.Equal(-0.5f, neck.LocalPosition.Z, 1e-4f);
    }

    static Transform Bone(string name, Transform parent, Vector3 place)
    {
        var bone = new SceneObject(name).Transform;
        bone.SetParent(parent, keepWorld: false);
        bone.LocalPosition = place;
        return bone;
    }

    void Use(string layer)
    {
        content.Write("test.controller",
            $"<AnimatorGraph>{Clips}<Layer name='Base Layer' ik='true'>{layer}</Layer></AnimatorGraph>");
        animator.Controller = Packaged.Load<AnimatorGraph>("test.controller");
    }

    float Pitch(string bone) => Maths.DeltaAngle(0, figure.Below(bone)!.Transform.LocalEulerAngles.X);

    sealed class FootNotes : Script
    {
        public List<object> Heard { get; } = [];

        [Callable]
        void Foot(string which) => Heard.Add(which);

        [Callable]
        void Foot(int number) => Heard.Add(number);
    }
}
