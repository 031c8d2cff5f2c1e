/*
 * Loads a scene with two linked buildings, checks what their overrides changed, then moves a
 * camera around them and checks that a label stays over its gun. The label is drawn by the UI
 * camera and the building by the eye, so both positions are turned into screen points before they
 * are compared.
 */
namespace Dravon.Game.Tests;

/// <summary>Real models behind nested links, with labels over them. Leaves battery-*.png to look at.</summary>
public sealed class LinkedBuildingTests
{
    static readonly Vector3 AboveTheGun = new(0, 3.6f, 0);

    [Fact]
    public void Linked_buildings_show_their_overrides_and_keep_their_labels_while_the_camera_circles()
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(
            new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });
        UIManager.Create();
        Scene.Load("Battery");
        loop.Step();

        var top = SceneObject.Named("Battery")!;
        var (plain, changed) = (top.Below("Plain")!, top.Below("Changed")!);
        // Both have the same kind of gun; the 200 degrees of the second come from its override.
        Assert.Equal((90, 200), (HeadingOfGun(plain), HeadingOfGun(changed)));
        Assert.NotNull(changed.Below("Mount")!.Below("Torch"));

        var (eye, uiCamera) = (top.Below<Camera>("Eye")!, top.Below<Camera>("Camera: UI")!);
        var template = Packaged.Find<UIBorder>("GunLabel")!;
        UICanvasDrawerHelper.AttachCanvasDrawer(plain, template, AboveTheGun);
        var label = UICanvasDrawerHelper.AttachCanvasDrawer(changed, template, AboveTheGun).DrawableElement!;
        for (var i = 0; i < 3; i++)
        {
            eye.Transform.Position = Quaternion.Euler(0, 50 * i, 0) * new Vector3(0, 15 + 3 * i, -17);
            eye.Transform.LookAt(Vector3.Zero);
            loop.Screenshot(Path.Combine(Repository.Pictures, $"battery-{i}.png"));

            // Measured after the picture with no Step between, so the label must have followed the
            // moved eye by then. Its foot lies 17 units below its origin.
            var foot = uiCamera.WorldToScreen(label.Transform.ToWorld(new(0, -17, 0)));
            var anchor = eye.WorldToScreen(changed.Transform.Position + AboveTheGun);
            Assert.InRange(Vector2.Distance(foot.XY, anchor.XY), 0, 1);
        }

        Assert.Empty(log.Problems);
    }

    /// <summary>
    /// Rounded, since angles read back from a rotation are seldom whole.
    /// </summary>
    static float HeadingOfGun(SceneObject building) => MathF.Round(building.Below("Gun")!.Transform.EulerAngles.Y);
}
