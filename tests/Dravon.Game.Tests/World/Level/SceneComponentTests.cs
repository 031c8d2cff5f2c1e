/*
 * Runs small scenery and lighting components in a headless loop and checks their effect on the
 * objects around them. One test applies lighting presets and sees which objects are switched on
 * and which are released. The other puts a set of adjusting components on a bare object and on a
 * full model, where the first must cause no logged problem and the second must show the changes.
 */
namespace Dravon.Game.Tests;

/// <summary>The small components that content puts on lights and scenery.</summary>
public sealed class SceneComponentTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless();

    public void Dispose() => loop.Dispose();

    [Theory]
    [InlineData("dawn", true, false)]
    [InlineData("noon", false, true)]
    [InlineData("dusk", true, false)]
    [InlineData("unknown", false, false)]
    public void A_preset_switches_objects_by_its_place_or_by_its_name(string preset, bool lampOn, bool birdOn)
    {
        var scene = new SceneObject("Scene");
        // The settings lie three levels down, while lamp and bird hang directly below the scene,
        // so the enablers must be found outside the settings' own branch.
        var settings = Child(Child(Child(scene))).Add<LightingSettings>();
        settings.Presets = [new() { Name = "dawn" }, new() { Name = "noon" }, new() { Name = "dusk" }];
        var (lamp, bird) = (Child(scene), Child(scene));
        // Each bit stands for a place in the preset list: 0b101 has bits 0 and 2 set, so the lamp
        // is on for dawn and dusk and off for noon.
        lamp.Add<LightingEnabler>().Flags = 0b101;
        bird.Add<LightingEnabler>().PresetName = "noon";

        settings.TryApply(preset);
        // An unknown preset switches both objects off and must leave the fog off too.
        Assert.Equal((lampOn, birdOn, preset != "unknown"), (lamp.Active, bird.Active, Atmosphere.Fog));

        settings.ReleaseUnused(preset);
        loop.Step();
        // What the preset had switched off is destroyed by now, and comparing with null shows it.
        // The step before lets the destruction take effect.
        Assert.Equal((lampOn, birdOn), (lamp != null, bird != null));
    }

    [Fact]
    public void Adjustments_are_made_at_the_start_and_bear_objects_that_have_nothing_to_adjust()
    {
        using var log = new LogWatch();
        Type[] adjusters =
        [
            typeof(SwapCubemaps), typeof(SetBoundingBox), typeof(MeshOptimizer), typeof(FontColorChanger),
            typeof(CarLightProbeAnchor), typeof(CityMapCarsController), typeof(SunPosition), typeof(FogScript),
        ];
        _ = new SceneObject("Bare", adjusters);
        var model = new SceneObject("Model", [typeof(Camera), typeof(MeshRenderer), .. adjusters]);
        var mesh = new Mesh();
        model.Add<MeshHolder>().SharedMesh = mesh;
        // Set before the first step, because the fog script has to pick up this 60 as the first of
        // its camera parameters.
        model.Get<Camera>()!.FieldOfView = 60;

        loop.Step(2);

        Assert.False(model.Get<MeshRenderer>()!.CastShadows);
        Assert.Equal(new Vector3(2.5f), mesh.Bounds.Extents);
        // The holder now hands out a mesh of its own, while the shared one stays a separate
        // object.
        Assert.NotSame(mesh, model.Get<MeshHolder>()!.Mesh);
        Assert.Equal(new Vector4(60, 0.008f, 0, 0), model.Get<FogScript>()!.QOR_cameraParams);
        Assert.Empty(log.Problems);
    }

    static SceneObject Child(SceneObject parent)
    {
        var child = new SceneObject("Child");
        child.Transform.SetParent(parent.Transform);
        return child;
    }
}
