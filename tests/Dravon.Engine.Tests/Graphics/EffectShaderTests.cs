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

    static void AddShadowPlane(Vector3 middle)
    {
        var mesh = new Mesh();
        mesh.SetVertices([new(-2, 0, -2), new(-2, 0, 2), new(2, 0, 2), new(2, 0, -2)]);
        mesh.SetTriangles([0, 1, 2, 2, 3, 0]);
        var material = new Material(Shader.Named("QOR/ShadowPlane")!);
        material.Set("_CenterLeft", new Vector4(middle - Vector3.UnitX / 2, 0));
        material.Set("_CenterRight", new Vector4(middle + Vector3.UnitX / 2, 0));

        var plane = new SceneObject("Shadow");
        plane.Transform.Position = middle;
        plane.Add<MeshHolder>().SharedMesh = mesh;
        plane.Add<MeshRenderer>().SharedMaterial = material;
    }
}
