/*
 * Checks what changes over time in the UI: fades, easing curves, labels tied to objects in the
 * world, and damage numbers. A UiStage holds the elements and, where needed, a small world with
 * its own camera; Step advances it by sixtieths of a second, so counts of steps stand for
 * durations. Expected values are read after a chosen number of steps, which places a check in the
 * middle of a fade or just past its end. Labels and numbers are compared with the projection of
 * their world point.
 */
using static QOR.EasingFunctions;

namespace Dravon.Game.Tests;

public class FaderAndLabelTests
{
    const string World = """
        <Camera name="Eye" orthographic="true" orthographicSize="10" position="0,0,-5" cullingMask="1" />
        <Object name="Building" />
        <UIBorder name="Label" width="100" height="40" horizontalAlignment="Center" verticalAlignment="Bottom" />
        """;

    [Fact]
    public void A_fade_scales_each_alpha_and_switching_off_gives_them_back()
    {
        using var stage = new UiStage("""
            <UIBorder name="Panel" vertexColour="1,1,1,0.5">
              <UITextBlock name="Text" text="Hi" fontStyle="Ingame_Plain" />
            </UIBorder>
            """);
        var (panel, text) = (stage.Get<UIBorder>("Panel"), stage.Get<UITextBlock>("Text"));
        var model = UIModelFrame.Create(panel.Host).Get<UIModelFrame>()!;
        var fader = panel.Host.Add<UIFader>();
        var completions = 0;

        // The fade runs from 1 to 0 in half a second, so 15 steps are its middle. The share
        // multiplies what each element had: the panel's 0.5 becomes 0.25, the text's 1 becomes
        // 0.5.
        fader.BeginFade(EaseType.Linear, 1, 0, 0.5f, 0, refresh: true);
        fader.OnComplete(() => completions++);
        stage.Step(15);
        Assert.Equal(0.25f, panel.VertexColour.A, 0.001f);
        Assert.Equal(0.5f, text.FontColour.A, 0.001f);
        Assert.Equal(0.5f, model.Share, 0.001f);

        // Runs far beyond the end, to show that the completion is reported once and not again in
        // later steps.
        stage.Step(60);
        Assert.Equal((1, 0), (completions, text.FontColour.A));

        // Switching off the host must restore each element's own alpha, 0.5 for the panel, and not
        // simply set them to 1.
        panel.Host.Active = false;
        Assert.Equal((0.5f, 1, 1), (panel.VertexColour.A, text.FontColour.A, model.Share));
    }

    [Fact]
    public void A_text_that_takes_itself_apart_during_a_fade_ends_at_full_strength()
    {
        using var stage = new UiStage("""
            <UIImage atlas="UIElements" atlasSprite="commodityGem" />
            <UIGrid name="Panel"><UITextBlock name="Text" fontStyle="Ingame_Plain" decomposeMethod="Native" /></UIGrid>
            """);
        // The text contains a picture, so it splits into separate blocks and an image while the
        // fade is under way. These parts did not exist when it began and must still end at full
        // alpha.
        stage.Get<UITextBlock>("Text").Text = "5 <?commodityGem:0.5>";

        stage.Get<UIGrid>("Panel").Host.Add<UIFader>().BeginFade(EaseType.CubicEaseOut, 0, 1, 0.1f, 0, refresh: true);
        stage.Step(10);

        Assert.All(
            stage.Get<UIGrid>("Panel").Host.AllBelow<UITextBlock>(), block => Assert.Equal(1, block.FontColour.A));
        Assert.Equal(1, stage.Get<UIImage>("Image:commodityGem:0.5").VertexColour.A);
    }

    [Fact]
    public void Every_easing_curve_runs_from_its_begin_to_its_end()
    {
        Assert.All(Enum.GetValues<EaseType>(), type =>
        {
            // The arguments are time, begin, change and duration: at time 0 the value is 3, at
            // time 2 of 2 it is 3 + 4 = 7.
            Assert.Equal(3, new EaseValue(type).Calculate(0, 3, 4, 2), 0.01f);
            Assert.Equal(7, new EaseValue(type).Calculate(2, 3, 4, 2), 0.01f);
        });
        // Back easing first swings below its begin, hence the negative value. The cubic one gives
        // 1 - 0.5³ = 0.875 halfway.
        Assert.Equal(-0.0464f, new EaseValue(EaseType.BackEaseIn).Calculate(0.2f, 1), 0.0001f);
        Assert.Equal(0.875f, new EaseValue(EaseType.CubicEaseOut).Calculate(0.5f, 1));
    }

    [Fact]
    public void A_label_stands_on_its_building_in_the_very_step_in_which_the_camera_moved()
    {
        using var stage = new UiStage(world: World);
        var (eye, uiCamera) = (stage.Get<Camera>("Eye"), stage.Get<Camera>("Camera: UI"));
        var building = stage.Get<Transform>("Building");
        var template = stage.Get<UIBorder>("Label");
        var label = UICanvasDrawerHelper.AttachCanvasDrawer(building.Host, template, Vector3.UnitY).DrawableElement!;

        // The label must take up its work again after its camera was off for a while.
        eye.Enabled = false; // while a dialog fills the screen
        stage.Step(2);
        eye.Enabled = true;
        stage.Step();
        for (var i = 0; i < 5; i++)
        {
            // Position and zoom change before the step and are compared right after it, so a label
            // that used the camera's previous state would lag behind and fail.
            eye.Transform.Position += new Vector3(0.7f, -0.4f, 0);
            eye.OrthographicSize += 1;
            stage.Step();

            // The label is 40 high, so its lower edge lies 20 below its centre. That edge has to
            // meet the point one unit above the building on screen, though the two are seen by
            // different cameras.
            var foot = uiCamera.WorldToScreen(label.Transform.ToWorld(new(0, -20, 0)));
            Assert.True(Vector2.Distance(foot.XY, eye.WorldToScreen(Vector3.UnitY).XY) < 0.1f);
        }
    }

    [Fact]
    public void A_damage_number_starts_over_its_point_rises_and_is_gone()
    {
        using var stage = new UiStage(world: """
            <Camera name="Eye" tag="MainCamera" orthographic="true" orthographicSize="10" position="0,0,-5" />
            <HUDManager name="Hud" hudCamera="Camera: UI" /> <UITextSpawner name="Numbers" fontStyle="Ingame_Numbers" />
            """);
        var viewHeight = 2 * stage.Get<Camera>("Camera: UI").OrthographicSize;

        // Height 5 in a view 20 high is a quarter above the middle. The number rises by a tenth of
        // the view height per second, so after 30 steps it stands at 0.25 + 0.05 = 0.3.
        HUDManager.Instance!.TextSpawner!.SpawnText(
            "4?2", new(0, 5, 0), new(0, 0.1f, 0), KeyCurve.Parse("0:0.2 1:0.2"), new(), new(), 1);
        stage.Step(30);
        var number = stage.MeshOf("Numbers")!;
        // Four vertices a digit: the question mark between the two draws nothing.
        Assert.Equal(8, number.VertexCount);
        Assert.True(Vector3.Distance(new(0, 0.3f * viewHeight, 0), number.Bounds.Center) < 0.1f);
        Assert.InRange(number.Bounds.Size.Y, 50, 66);

        // Together that makes 61 steps, just past the lifetime of one second. The mesh object
        // stays the same and is only emptied.
        stage.Step(31);
        Assert.Equal(0, number.VertexCount);
    }

    [Fact]
    public void Hits_that_follow_closely_share_one_number_and_a_later_one_begins_anew()
    {
        using var stage = new UiStage(world: """
            <Camera name="Eye" tag="MainCamera" orthographic="true" orthographicSize="10" position="0,0,-5" />
            <HUDManager name="Hud" hudCamera="Camera: UI" /> <UITextSpawner name="Numbers" fontStyle="Ingame_Numbers" />
            """);
        var tally = new DamageTally();

        // The input is the number of steps before each hit and the result the count of digits.
        // Three hits of 7 at short distance add up to 21, two digits; after 40 steps the sum
        // starts again at 7, and the old number must be gone too.
        Assert.Equal([1, 2, 2, 1], new[] { 6, 6, 6, 40 }.Select(stepsLater => // 7, 14, 21, 7
        {
            stage.Step(stepsLater);
            tally.Add(
                new() { Damage = 7, AttackDamageHandler = new() }, HUDManager.Instance!.TextSpawner!, Vector3.Zero);
            stage.Step();
            return stage.MeshOf("Numbers")!.VertexCount / 4;
        }));
    }

    [Fact]
    public void A_retired_label_fades_and_stays_away_but_a_lost_one_is_made_again()
    {
        using var stage = new UiStage(world: World);
        var (canvas, building) = (stage.Get<UICanvas>("Canvas"), stage.Get<Transform>("Building").Host);
        var drawer = UICanvasDrawerHelper.AttachCanvasDrawer(building, stage.Get<UIBorder>("Label"));

        // Removes the label behind its drawer's back. The drawer still exists, so it has to supply
        // a new one, and just one.
        canvas.DestroyChild(drawer.DrawableElement);
        stage.Step(2);
        var label = (UIBorder)Assert.Single(canvas.Children);

        // Retiring the drawer itself is the other case: the label is seen partly faded after 3
        // steps, and afterwards nothing may put it back.
        UICanvasDrawerHelper.DestroyCanvasDrawer(building);
        stage.Step(3);
        Assert.InRange(label.VertexColour.A, 0.01f, 0.99f);

        stage.Step(30);
        Assert.Empty(canvas.Children);
    }
}
