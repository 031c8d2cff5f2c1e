namespace Dravon.Game.Tests;

public sealed class HudGalleryTests : IDisposable
{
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

        Assert.Equal(["click", "leave", "release"], heard);
    }
}
