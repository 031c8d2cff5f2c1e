namespace Dravon.Engine.Tests;

public sealed class GraphicsWithoutDeviceTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples] });

    public void Dispose() => loop.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Points_rays_matrices_and_planes_of_a_camera_agree(bool orthographic)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Viewport) =
            (orthographic, 20, new Rect(0.25f, 0, 0.75f, 0.5f));
        camera.Transform.SetLocal(new Vector3(3, 20, -10), Quaternion.Euler(50, 20, 5), new Vector3(2));
        var point = camera.Transform.Position + camera.Transform.DirectionToWorld(new Vector3(4, 2, 25));

        var pixel = camera.WorldToScreen(point);
        var clip = Vector4.Transform(point, camera.View * camera.Projection);
        var ray = camera.ScreenRay(pixel.XY);
        var planes = new Plane[6];
        camera.Frustum(planes);

        Assert.True(pixel is { X: > 337.5f, Y: > 240 and < 480, Z: > 24.99f and < 25.01f });
        Assert.True(camera.ScreenToWorld(pixel).Near(point, 0.01f));
        Assert.True((clip.AsVector2() / clip.W / 2 + new Vector2(0.5f)).Near(camera.WorldToViewport(point).XY, 0.001f));
        Assert.True(ray.At(Vector3.Distance(ray.Origin, point)).Near(point, 0.01f));
        Assert.All(planes, plane => Assert.True(Plane.DotCoordinate(plane, point) > 0));
        Assert.True(camera.WorldToScreen(camera.Transform.Position - camera.Transform.Forward).Z < 0);
    }

    [Fact]
    public void A_renderers_own_material_is_a_copy_that_goes_with_it_and_not_with_its_twin()
    {
        var shared = Packaged.Find<Material>("World")!;
        var renderer = Studio.Quad(shared, Rect.Unit);
        MemberTable.Path(typeof(MeshRenderer), "material._TintColor.G")!.Setter<float>()!(renderer, 0.25f);
        var own = renderer.Material!;
        var twin = renderer.Host.Copy().Get<MeshRenderer>()!;
        own.Shader = Shader.Named("QOR/SeeThrough")!;
        Assert.Equal((0.25f, "World", 2700), (own.GetColour("_TintColor").G, own.Name, own.Queue));

        EngineObject.DestroyNow(renderer.Host);

        Assert.True(own == null);
        Assert.Equal(Colour.Parse("#ff8b1f"), shared.GetColour("_TintColor"));
        Assert.Equal(0.25f, twin.SharedMaterial!.GetColour("_TintColor").G);
    }

    [Fact]
    public void A_model_is_mirrored_into_our_frame_with_its_faces_outwards()
    {
        var soldier = Packaged.Load<SceneObject>("Picture/sample_soldier.glb")!.Copy();
        var mesh = new Mesh(Packaged.Load<Mesh>("Picture/sample_soldier.glb#soldier_rifle")!);
        var authored = mesh.Normals.ToArray();
        mesh.RecalculateNormals();

        Assert.True(soldier.Below("R_Hand")!.Transform.Position.X > 0);
        var agreeing = authored.Where((normal, i) => Vector3.Dot(normal, mesh.Normals[i]) > 0).Count();
        Assert.True(agreeing > authored.Length * 0.95);
        Assert.True(soldier.Below<SkinnedRenderer>()!.Bounds.Contains(new Vector3(0, 1.8f, 0)));
    }

    [Fact]
    public void Bytes_that_are_no_whole_picture_give_none_and_content_is_not_readable()
    {
        var png = Packaged.ReadBytes("Picture/sample_FX_Puff.png")!;

        Assert.All([[], [1, 2, 3], png[..(png.Length / 2)]], (byte[] bytes) =>
            Assert.True(Texture.FromImage(bytes) == null));
        Assert.Throws<InvalidOperationException>(() => Packaged.Load<Texture>("Picture/sample_FX_Puff")!.GetPixels());
    }

    [Fact]
    public void An_effect_bursts_once_stands_still_with_time_and_ends_with_its_last_particle()
    {
        var effect = new SceneObject("Sparks").Add<ParticleEffect>();
        (effect.Loop, effect.Duration, effect.EmissionRate, effect.Bursts, effect.Limit) =
            (false, 0.5f, 0, [new(0, 8), new(0.2f, 8)], 12);
        loop.Step();
        Assert.Equal(8, effect.Count);

        Clock.Scale = 0;
        loop.Step(200);
        Clock.Scale = 1;
        loop.Step(40);
        Assert.Equal((12, true), (effect.Count, effect.IsPlaying));

        loop.Step(40);
        Assert.True(effect.IsStopped);

        effect.Play();
        loop.Step();
        Assert.Equal(8, effect.Count);
    }

    [Theory]
    [InlineData(1920, 1080, 1920, 1080, 0)]
    [InlineData(2560, 1080, 2560, 1080, 0)]
    [InlineData(2600, 900, 2160, 900, 220)]
    [InlineData(540, 1200, 540, 960, 0)]
    [InlineData(506, 898, 506, 898, 0)] // a window manager's rounding
    public void Only_a_very_tall_or_wide_window_has_bars(int width, int height, int gameWidth, int gameHeight, int left)
    {
        var told = 0;
        Window.Resized += () => told++;

        Window.Fit(width, height);

        Assert.Equal((gameWidth, gameHeight, left), (Window.Width, Window.Height, Window.Area.X));
        Assert.Equal(gameHeight == 960 ? 0 : 1, told);
    }
}
