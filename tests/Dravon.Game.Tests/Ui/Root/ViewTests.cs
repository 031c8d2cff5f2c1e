namespace Dravon.Game.Tests;

public class ViewTests
{
    [Fact]
    public void Authored_canvas_offsets_are_reference_units_and_those_of_code_are_scaled_ones()
    {
        using var screen = new Screen(
            """<UICanvas name="c"><UIElement name="a" size="10" offsetX="30" offsetY="40" /></UICanvas>""", hd: true);
        var (element, canvas) = (screen["a"], screen["c"].Host);

        element.Host.Copy(canvas).Name = "authored";
        element.OffsetX += 20;
        element.Host.Copy(canvas).Name = "moved";
        screen.Step();

        Assert.Equal(new(30, 40), screen.Box("authored").Min);
        Assert.Equal(new(40, 40), screen.Box("a").Min);
        Assert.Equal(new(40, 40), screen.Box("moved").Min);
    }

    [Fact]
    public void A_viewport_that_has_left_the_screen_is_pushed_back_with_its_camera()
    {
        using var screen = new Screen("<UIElement />");
        var camera = screen.Get<Camera>("Camera");
        var before = camera.Transform.LocalPosition;

        screen.Root.ViewportClipAdjust = true;
        camera.Viewport = new(-0.1f, 0, 1, 1);
        screen.Step(3);

        Assert.Equal(new(0, 0, 1, 1), camera.Viewport);
        Assert.Equal(before.X + 64, camera.Transform.LocalPosition.X, precision: 2);
    }

    [Fact]
    public void An_attached_root_stays_in_front_of_its_camera_until_it_is_let_go()
    {
        using var screen = new Screen("");
        var eye = new SceneObject("Eye", typeof(Camera)).Add<UICamera>();
        var root = new SceneObject("Sign").Add<UIRoot>();
        root.DisplayMode = UIRoot.DisplayModeType.Perspective;

        eye.AttachUIRoot(root);
        eye.Transform.Position = new(5, 0, 0);
        eye.Transform.EulerAngles = new(0, 90, 0);
        screen.Step(2);
        Assert.True(root.Transform.Position.Near(new(40, 0, 0), within: 0.01f), $"{root.Transform.Position}");

        eye.DetatchUIRoot(root);
        Assert.Null(root.Transform.Parent);
    }

    [Fact]
    public void A_root_scaler_halves_its_root_once_in_HD()
    {
        using var screen = new Screen("", """<UIRoot name="r"><Component type="UIRootScaler" /></UIRoot>""", hd: true);

        screen["r"].Host.Active = false;
        screen["r"].Host.Active = true;

        Assert.Equal(new(0.5f), screen.Step()["r"].Scale);
    }

    [Fact]
    public void A_model_takes_the_size_that_its_panel_names_and_stays_as_deep_as_it_is_wide()
    {
        using var screen = new Screen("""
            <UIGrid name="Shelf" renderScale="2">
              <UI3DPanelSpecificScaler name="model">
                <panelScales>
                  <Item panel="top" scale="3" />
                  <Item panel="Top" subPanel="shelf" scale="5" offset="1,2,3" />
                  <Item panel="Top" subPanel="Floor" scale="7" />
                </panelScales>
                <Component type="UI3DUniformScaler" />
              </UI3DPanelSpecificScaler>
            </UIGrid>
            """);
        var model = screen.Get<UI3DPanelSpecificScaler>("model");

        model.UpdateTransforms();
        screen.Step(3);

        Assert.Equal(new(10), model.Transform.WorldScale);
        Assert.Equal(new(1, 2, 3), model.Transform.LocalPosition);
    }

    [Theory]
    [InlineData(false, "")]
    [InlineData(true, "b:click b:release")]
    public void A_second_finger_counts_only_where_the_root_allows_it(bool allowed, string expected)
    {
        using var screen = new Screen("""<UIButton name="b" size="100" hAlign="Left" vAlign="Top" />""");
        screen.Root.AllowMultiTouch = allowed;
        var events = screen.Watch("b");

        screen.Down(400, 400);
        Input.SimulateFinger(1, new(50, 910), down: true);
        screen.Step(3);
        Input.SimulateFinger(1, new(50, 910), down: false);
        screen.Step(3).Up();

        Assert.Equal(expected, string.Join(' ', events));
        Assert.False(UIManager.HasInputControl());
    }

    [Fact]
    public void A_border_that_drew_nothing_for_a_while_still_follows_its_visibility()
    {
        using var screen = new Screen("""<UIBorder name="b" />""");
        var border = screen.Get<UIBorder>("b");

        border.Visibility = UIElement.VisibilityType.Hidden;
        border.Type = UIBorder.BorderType.None;
        border.Visibility = UIElement.VisibilityType.Visible;
        border.Type = UIBorder.BorderType.Solid;

        Assert.True(screen.Step().Get<MeshRenderer>("b").Enabled);
    }

    [Fact]
    public void A_button_whose_long_click_switched_the_events_off_comes_up_again()
    {
        using var screen = new Screen("""<UIButton name="b" longClickTime="0.1" />""");
        var button = screen.Get<UIButton>("b");
        button.OnLongClickEvent += _ => new ControlHold().Take();

        screen.Down(50, 50).Rest().Up();

        Assert.Equal(UIControl.StateType.Normal, button.State);
    }
}
