/*
 * Runs the scene HudGallery in a headless loop and checks its HUD parts, found by name, after a
 * set number of frames. xUnit builds the class anew for each test, so each begins with a freshly
 * loaded scene that has already run two frames; the frames stepped in a test come on top of those.
 * Input goes through Driver scripts on the same loop. Dispose also judges the run: a test whose
 * own checks pass still fails if the log holds a problem.
 */
namespace Dravon.Game.Tests;

public sealed class HudGalleryTests : IDisposable
{
    /// <summary>
    /// Stands before the loop because field initialisers run in this order: the log is already
    /// watched while the loop starts.
    /// </summary>
    readonly LogWatch log = new();
    readonly LoopSession loop =
        GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });

    readonly SceneObject gallery;

    public HudGalleryTests()
    {
        Scene.Load("HudGallery");
        gallery = SceneObject.Named("Gallery")!;
        InputManager.Create();
        loop.Step(2);
    }

    public void Dispose()
    {
        // The loop goes first, so that problems logged while it shuts down still reach the last
        // check.
        loop.Dispose();
        log.Dispose();
        Assert.Empty(log.Problems);
    }

    [Fact]
    public void The_builders_make_their_meshes_and_a_burst_ends_by_itself()
    {
        loop.Step(15);
        loop.Screenshot(Path.Combine(Repository.Pictures, "hud-gallery.png"));

        Assert.Equal(new Vector3(-1.6f, -0.6f, 0), gallery.Need<MeshHolder>("Button").SharedMesh!.Vertices[8]);
        Assert.Equal(36, gallery.Need<MeshHolder>("Header").SharedMesh!.Triangles().Length);
        Assert.True(gallery.Need<Renderer>("Sparks").Enabled);
        // The burst is still drawn after 17 frames; 60 more, one second, are enough for the
        // renderer to be switched off without a call from here.
        loop.Step(60);
        Assert.False(gallery.Need<Renderer>("Sparks").Enabled);
    }

    [Fact]
    public void A_press_that_strays_and_returns_clicks_once_and_hides_the_finger_from_the_fight()
    {
        var (button, driver) = (gallery.Need<HUD_3DPressHandling>("Button"), new Driver(loop));
        List<string> heard = [];
        button.OnClickEvent += _ => heard.Add("click");
        button.OnLeaveEvent += _ => heard.Add("leave");
        button.OnReleaseEvent += _ => heard.Add("release");

        driver.Run("press 0.5 0.5\nwait 0.1");
        Assert.True(HUD_3DPressHandling.MouseOverButton());
        driver.Run("move to 0.5 0.9\nwait 0.1\nmove to 0.5 0.5\nwait 0.1\nrelease\nwait 0.1");

        // The handlers append as they are raised, so the list proves the order as well as the
        // number: the click comes before the leave, and the return to the button adds no second
        // one.
        Assert.Equal(["click", "leave", "release"], heard);
    }

    [Fact]
    public void Toggles_of_one_group_release_each_other()
    {
        var (a, b) = (gallery.Need<HUD_PressHandlingSimple>("Toggle A"), gallery.Need<HUD_PressHandlingSimple>("Toggle B"));
        var presses = 0;
        Click(0.32f); // nobody listens yet
        Assert.False(a.ToggleDown);

        a.OnPressEvent += _ => presses++;
        b.OnPressEvent += _ => presses++;
        Click(0.32f);
        Assert.Equal("Down", a.Host.Below<TimelineController>()!.ActiveRange?.Identifier);
        Click(0.68f);
        // Two presses in all, one for each toggle clicked: A goes up because B went down, and that
        // raises no press of its own.
        Assert.Equal((2, false, true), (presses, a.ToggleDown, b.ToggleDown));
        Assert.Equal("ButtonOff", a.Host.Below<TimelineController>()!.ActiveRange?.Identifier);

        void Click(float x) => new Driver(loop).Run($"press {x} 0.35\nwait 0.1\nrelease\nwait 0.1");
    }

    [Fact]
    public void A_bar_keeps_to_its_corner_and_moves_by_steps_to_its_least_value()
    {
        var (bar, drawn) = (gallery.Need<HUD_3DProgressBarBase>("Corner"), gallery.Need<Renderer>("Corner"));
        var camera = HUD_3DHUDPositioner.GetHUDCamera()!;
        // A left edge at 0.75 and a right edge at 1 mean that the bar fills the last quarter of
        // the width, from the bottom up.
        Near(new(0.75f, 0), camera.WorldToViewport(drawn.Bounds.Min).XY);
        Assert.Equal(1, camera.WorldToViewport(drawn.Bounds.Max).X, 0.001);

        // Forcing sets the value at once, while the plain assignment only sets the goal. From 1
        // the bar is at 0.5 after 10 frames and at 0.1 after 30, its least value, although 0.01
        // was asked for.
        bar.ForceNormalisedValue(1);
        bar.NormalisedValue = 0.01f;
        loop.Step(10);
        Assert.Equal(0.5, drawn.Material!.GetFloat("_Health"), 0.001);
        loop.Step(20);
        Assert.Equal(0.1, drawn.Material!.GetFloat("_Health"), 0.001);
    }

    [Fact]
    public void A_prompt_loops_until_it_is_hidden_and_texts_go_to_their_blocks()
    {
        var prompt = gallery.Need<HUD_3DTextBase>("Prompt");
        var drifting = gallery.Need<HUD_3DDamageHitPoints>("Drifting");
        drifting.SetMoveDirection(new(0, 5, 0));
        prompt.Show(true);
        loop.Step(120);
        Assert.Equal(2, drifting.Get<HUD_3DHUDWorldPositioner>()!.WorldTargetPosition.Y, 0.01);
        Assert.Equal(
            [("Low on oil", Colour.Red), ("Low on oil", Colour.Black), ("one", Colour.White), ("two", Colour.White)],
            gallery.AllBelow<UITextBlockCustom>(inactive: false).Select(block => (block.Text, block.FontColour)));

        prompt.Activate(false);
        // Hiding takes time: the host is still active right after the call and goes inactive
        // within the next 60 frames.
        prompt.Hide();
        Assert.True(prompt.Host.Active);
        loop.Step(60);
        Assert.False(prompt.Host.Active);
    }

    [Fact]
    public void Drivers_turn_scales_into_colours()
    {
        loop.Step(28); // half a second since the start
        Colour dimmed = new(0.5f, 0.5f, 0.5f, 0.05f);

        Assert.Equal(dimmed, gallery.Need<UIBorder>("Child").Colour);
        Assert.Equal(dimmed, gallery.Need<UIImage>("Listed").TintColour);
        Assert.Equal(dimmed, gallery.Need<UIBorder>("Dimmed").Colour);
        Assert.Equal(Colour.White.WithAlpha(0.05f), gallery.Need<UIImage>("Faded").TintColour);
        Assert.Equal(0.25f, gallery.Need<UIBorder>("Frame").Colour.A);
        Assert.Equal(0.4, MaterialOf("ZAlpha").GetColour("_TintColor").A, 0.001);
        Assert.Equal(Colour.Red, MaterialOf("Tint").GetColour("_TintColor"));
        // A fade is still moving at this moment, hence the wide tolerance: one that lasts a second
        // changes by about 0.017 a frame, so 0.04 allows for two frames.
        Assert.Equal(0.5, MaterialOf("Fade").GetColour("_TintColor").R, 0.04);
        Assert.Equal(1, MaterialOf("TextFade").GetColour("_TintColor").A, 0.04);
        Assert.Equal((0.25f, 0.25f), (MaterialOf("Blend").GetColour("_LerpColor").A, MaterialOf("Blend").GetFloat("_SheenScroll")));
        loop.Step(40);
        Assert.False(gallery.Need<Renderer>("Fade").Enabled);
    }

    [Fact]
    public void Drivers_turn_poses_into_layout()
    {
        loop.Step(3);
        var (driven, shifted) = (gallery.Need<UIGrid>("Driven"), gallery.Need<UIGrid>("Shifted"));
        // Pixels divided by DefinitionScalar give layout units, and the cast drops the fraction. A
        // window 540 pixels wide with a scalar of 2 would give 10 + 0.25 * 270 = 77.5, so 77.
        var (root, left) = (driven.Root!.RenderSize, (int)(10 + 0.25f * Window.Width / UIManager.DefinitionScalar));

        // Opposite margins of the same size move the grid sideways without changing the width left
        // to it.
        Assert.Equal((60, left, -left), (driven.Height, driven.Margin.Left, driven.Margin.Right));
        Assert.Equal((50, 50), (shifted.Margin.Left, shifted.Margin.Top));
        Near(new(0, root.Height / 2 / UIManager.DefinitionScalar), driven.Offset);
        Near(new(root.Width / UIManager.DefinitionScalar, 0), gallery.Need<UIGrid>("Away").Offset);
        Near(new(1, 2), driven.Scale);
        Assert.Equal(30, driven.Rotation.Z, 0.01);
        Assert.Equal(150, gallery.Need<UIGrid>("Wide").Width);
        Assert.False(gallery.Need("Gone").Active);
        Assert.Equal(60, MaterialOf("Tiled").GetFloat("_PanelWidth"));
        Near(new(2.5f), gallery.Need("Fit").Transform.LocalScale.XY);
        // 10f is multiplied first, which keeps the division in floats: a window of 540 by 960
        // gives 5.625.
        Near(new(10f * Window.Width / Window.Height, -10), gallery.Need("Screen").Transform.LocalScale.XY);
        Near(new(-1.5f, 3), gallery.Need("Towards").Transform.Position.XY);
        Near(new(-1.35f, 0), gallery.Need("Between").Transform.Position.XY);
    }

    [Fact]
    public void A_sprite_that_flies_off_begins_each_flight_at_its_authored_place()
    {
        var sprite = gallery.Need("Falling");
        loop.Step(120);
        Assert.InRange(sprite.Transform.LocalPosition.Y, -2.1f, -1.5f);

        // No frame runs between these two lines and the check, so the switching itself must
        // restore the place, not a later update.
        sprite.Active = false;
        sprite.Active = true;
        Near(new(0.2f, 0), sprite.Transform.LocalPosition.XY);
    }

    /// <summary>
    /// Measures the distance between the points, so the tolerance of 0.01 covers both axes
    /// together.
    /// </summary>
    static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.01f, $"{actual} is not {expected}");

    Material MaterialOf(string name) => gallery.Need<Renderer>(name).Material!;
}
