/*
 * Checks the small services that a level leans on: fades, pausing, the physics clock, trails,
 * debugging callbacks and the screen log. The test framework builds a new instance of the class
 * for each test and disposes it afterwards, so each one has a headless loop of its own. A test
 * calls a service, advances the game with loop.Step and then reads either the service's state or
 * pixels of the offscreen picture. The camera's plain background makes those pixels easy to judge.
 */
namespace Dravon.Game.Tests;

public sealed class LevelServiceTests : IDisposable
{
    const TransitionManager.Type Fade = TransitionManager.Type.Fade;

    readonly LoopSession loop =
        GameLoop.Headless(new() { Content = [Repository.Content], Display = Display.Offscreen });

    public void Dispose() => loop.Dispose();

    [Fact]
    public void A_held_fade_keeps_the_screen_black_and_drops_other_starts()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Clear, camera.Background) = (Clearing.Colour, Colour.White);

        TransitionManager.StartTransitionOutAndHold(Fade);
        // Fourteen steps end near the middle of the fade, where white has dropped to about half.
        // The range leaves room for the exact curve.
        loop.Step(14);
        Assert.InRange(Brightness(), 0.4f, 0.6f);
        Assert.False(TransitionManager.TransitionComplete());

        loop.Step(20);
        // This start must be dropped because the fade out is still held: 60 steps later the screen
        // is still black, and the transition counts as complete although it covers everything.
        TransitionManager.StartTransitionIn(Fade);
        loop.Step(60);
        Assert.Equal((0, true), (Brightness(), TransitionManager.TransitionComplete()));

        TransitionManager.ForceStopTransition();
        Assert.Equal(1, Brightness());

        // With a time scale of 0 the fade in stays at its black beginning however many steps pass.
        // Back at 1, the same fade ends within 32 steps, so no second start is needed.
        TransitionManager.Instance.SetTimeScale(0);
        TransitionManager.StartTransitionIn(Fade);
        loop.Step(60);
        Assert.Equal((0, false), (Brightness(), TransitionManager.TransitionComplete()));

        TransitionManager.Instance.SetTimeScale(1);
        loop.Step(32);
        Assert.Equal((1, true), (Brightness(), TransitionManager.TransitionComplete()));
    }

    [Fact]
    public void A_fade_that_takes_over_at_the_end_of_a_frame_covers_that_frame()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Clear, camera.Background) = (Clearing.Colour, Colour.White);
        TransitionManager.StartTransitionOutAndHold(Fade);
        loop.Step(40);

        // Stopping the hold by itself would let the white background through. The fade in that
        // follows at once begins at black, so the picture must still read 0.
        camera.Host.Add<Listener>().Run(TakeOver());
        Assert.Equal(0, Brightness());

        static Steps TakeOver()
        {
            yield return Wait.EndOfFrame;
            TransitionManager.ForceStopTransition();
            TransitionManager.StartTransitionIn(Fade);
        }
    }

    [Fact]
    public void A_pause_is_told_to_what_is_active_and_its_end_to_those_of_them_that_still_live()
    {
        Listener stays = Listen(), dies = Listen(), asleep = Listen();
        asleep.Host.Active = false;

        PauseManager.PauseGame(true);
        // A pause takes hold in the next step, not in the call, so the scale is still 1 here.
        Assert.Equal(1, Clock.Scale);
        loop.Step();
        Assert.Equal(0, Clock.Scale);

        var late = Listen();
        EngineObject.DestroyNow(dies.Host);
        PauseManager.PauseGame(false);
        loop.Step();

        Assert.Equal(1, Clock.Scale);
        // One entry for each listener: the first hears both calls, the second is destroyed before
        // the end, the third was inactive at the start, and the last was made during the pause and
        // so is not told of its end.
        Assert.Equal(
            ["True False", "True", "", ""], new[] { stays, dies, asleep, late }.Select(one => string.Join(' ', one.Heard)));

        static Listener Listen() => new SceneObject("Listener").Add<Listener>();
    }

    [Fact]
    public void Physics_comes_back_as_it_was_however_often_it_was_switched_off()
    {
        var usual = (Clock.FixedDelta, Clock.MaxDelta);

        // The second call must not take the already changed values for the usual ones, or the
        // single EnablePhysics would bring back the wrong deltas.
        IslandPhysicsManager.Instance.DisablePhysics();
        IslandPhysicsManager.Instance.DisablePhysics();
        IslandPhysicsManager.Instance.EnablePhysics();

        Assert.Equal(usual, (Clock.FixedDelta, Clock.MaxDelta));
    }

    [Fact]
    public void Trails_beyond_the_fiftieth_are_dropped_and_each_step_begins_anew()
    {
        var shaders = ShaderManager.Instance;
        for (var i = 0; i < 60; i++)
        {
            shaders.SetVertexPosition(3, Vector3.One);
            shaders.SetVertexColour(3, Colour.White);
            shaders.NextTrail();
        }

        loop.Step();
        Assert.Equal(50, shaders.NumTrailsToRender);
        loop.Step();
        Assert.Equal(0, shaders.NumTrailsToRender);
    }

    [Fact]
    public void A_debugging_callback_may_remove_itself()
    {
        var calls = 0;
        OnGUIManager.Add(Once);
        // Over three steps the callback may run only once, so neither the double registration nor
        // the removal from within the call may lead to a second one.
        OnGUIManager.Add(Once);

        loop.Step(3);
        Assert.Equal(1, calls);

        void Once()
        {
            calls++;
            OnGUIManager.Remove(Once);
        }
    }

    [Fact]
    public void The_screen_log_is_painted_from_the_top()
    {
        new SceneObject("Camera").Add<Camera>().Background = Colour.Black;
        new SceneObject("Log").Add<MobileDebug>();
        MobileDebug.Log("Hello");

        // The strip starts 30 rows below Window.Height and is 60 wide. On a black background, a
        // bright pixel in it can only come from the text.
        var corner = loop.Picture().GetPixels(new RectInt(0, Window.Height - 30, 60, 30));

        Assert.Contains(corner, pixel => pixel.R > 0.9f);
    }

    float Brightness() => loop.Picture().GetPixel(10, 10).R;

    sealed class Listener : Script, IPauseable
    {
        public List<bool> Heard { get; } = [];

        public void OnPause(bool doPause) => Heard.Add(doPause);
    }
}
