namespace Dravon.Engine.Tests;

public sealed class EffectShaderTests
{
    [Theory]
    [InlineData(RenderProfile.Full)]
    [InlineData(RenderProfile.Software)]
    public void A_building_can_be_seen_through_and_feet_cast_spots(RenderProfile profile)
    {
        using var log = new LogWatch();
        using var loop = GameLoop.Headless(
            new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });
        Quality.Render = profile;
        SampleIsland.Build();
        var camera = Camera.Main!;
        camera.Transform.Position = new(3, 9, 33);
        camera.Transform.LookAt(new(-1, 1, 17));
        camera.FieldOfView = 50;
        var blocker = Packaged.Load<SceneObject>("Assets/Models/Buildings/hq_a.glb")!.Copy();
        blocker.Transform.SetLocal(new(3, 0, 21), Quaternion.Identity, new(0.4f));
        var solid = loop.Picture();

        foreach (var renderer in blocker.AllBelow<Renderer>())
        {
            renderer.Material!.Shader = Shader.Named("QOR/SeeThrough")!;
            renderer.Material.Set("_TintColor", Colour.White.WithAlpha(0.4f));
        }

        var spots = new Vector3(-1, 0.1f, 24);
        AddShadowPlane(spots);
        loop.Screenshot(Path.Combine(Repository.Pictures, $"see-through-{profile}.png".ToLowerInvariant()));

        var faded = loop.Picture();
        Assert.Empty(log.Problems);
        Assert.True(Change(new(3, 1, 21)) > 0.1f, "what is behind the building shows");
        Assert.True(Change(spots + Vector3.UnitX / 2) > 0.1f, "the ground is darker under a foot");
        Assert.True(Change(spots + Vector3.UnitZ) < 0.02f, "and nowhere else on the plane");

        float Change(Vector3 point)
        {
            var pixel = camera.WorldToScreen(point);
            var (x, y) = ((int)pixel.X, (int)pixel.Y);
            return Vector4.Distance(solid.GetPixel(x, y), faded.GetPixel(x, y));
        }
    }

    [Theory]
    [InlineData(RenderProfile.Full)]
    [InlineData(RenderProfile.Software)]
    public void The_vignette_darkens_the_corners_and_a_cloud_is_not_cut_by_the_ground(RenderProfile profile)
    {
        using var loop = GameLoop.Headless(
            new() { Content = [Repository.Content, Repository.Samples], Display = Display.Offscreen });
        Quality.Render = profile;
        SampleIsland.Build();
        var camera = Camera.Main!;
        camera.Transform.Position = new(3, 9, 33);
        var floor = Square(new(-1, 5, 25), half: 40, "QOR/Ground").Transform.Position;
        camera.Transform.LookAt(floor);
        var even = loop.Picture();
        var (x, y) = (even.Width / 2, even.Height / 2);

        Atmosphere.Vignette = new(0.5f, 0.5f, 0.5f);
        var shaded = loop.Picture();
        Assert.Equal(even.GetPixel(x, y).G, shaded.GetPixel(x, y).G, tolerance: 0.02f);
        Assert.Equal(even.GetPixel(2, y * 2 - 3).G / 2, shaded.GetPixel(2, y * 2 - 3).G, tolerance: 0.05f);

        var cloud = Square(floor - Vector3.UnitY * 0.3f, half: 2, "QOR/Particles/Alpha").Material!;
        cloud.Set("_TintColor", Colour.Black);
        Assert.True(loop.Picture().GetPixel(x, y).G > 0.3f, "it lies under the ground");
        cloud.Set("_Nearer", 2f);
        Assert.True(loop.Picture().GetPixel(x, y).G < 0.1f, "and shows all the same");
    }

    static void AddShadowPlane(Vector3 middle)
    {
        var material = Square(middle, half: 2, "QOR/ShadowPlane").Material!;
        material.Set("_CenterLeft", new Vector4(middle - Vector3.UnitX / 2, 0));
        material.Set("_CenterRight", new Vector4(middle + Vector3.UnitX / 2, 0));
    }

    static MeshRenderer Square(Vector3 middle, float half, string shader)
    {
        var mesh = new Mesh();
        mesh.SetVertices([new(-half, 0, -half), new(-half, 0, half), new(half, 0, half), new(half, 0, -half)]);
        mesh.SetTriangles([0, 1, 2, 2, 3, 0]);

        var square = new SceneObject("Square");
        square.Transform.Position = middle;
        square.Add<MeshHolder>().SharedMesh = mesh;
        var renderer = square.Add<MeshRenderer>();
        renderer.SharedMaterial = new Material(Shader.Named(shader)!);
        return renderer;
    }
}
