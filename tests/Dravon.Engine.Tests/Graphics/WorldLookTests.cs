/*
 * Checks how the world is drawn: shaders and their lists, shadows, skinned figures, levels of
 * detail and the wrapping of shader time. Most tests open a Studio, set up a small scene, and
 * compare single pixels after each change. Taking a picture also advances the loop by a step,
 * which the tests on shadows and time depend on. Shader faults surface as logged problems, so the
 * tests that compile shaders end by expecting an empty log.
 */
using static Dravon.Engine.Tests.Studio;

namespace Dravon.Engine.Tests;

public sealed class WorldLookTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_shader_of_the_content_compiles_in_all_its_forms(bool plain)
    {
        using var studio = new Studio();
        foreach (var path in Packaged.List(extension: ".shader"))
        {
            var source = Packaged.Load<Shader>(path)!.Source;
            // Taking pages outranks being lit: a shader that does both is compiled in its paged
            // form here.
            var rest =
                source.TakesPages ? VertexSource.Paged : source.Lit ? VertexSource.FourBones : VertexSource.Pooled;
            GraphicsDevice.Current!.ProgramFor(source, new ProgramKind(VertexSource.Instanced, 0, Ink: false, plain));
            GraphicsDevice.Current.ProgramFor(source, new ProgramKind(rest, -1, source.Ink, plain));
        }

        Assert.Empty(studio.Problems);
    }

    /// <summary>After a change of shaders, <c>bench/run shaders</c> brings the lists up to date.</summary>
    [Theory]
    [InlineData("shaders/IslandShaders")]
    [InlineData("shaders/RaidShaders")]
    [InlineData("shaders/MenuShaders")]
    public void What_is_compiled_ahead_is_what_the_game_draws(string list)
    {
        using var studio = new Studio();
        var shaders = Packaged.Load<ShaderList>(list)!;
        Shader.Warm(shaders);

        // A round trip: the variant makes a material, and the variant worked out from that
        // material must equal the one in the list.
        Assert.All(shaders.Variants, variant => Assert.Equal(variant, ShaderVariant.Of(
            variant.MakeMaterial()!.Value.Material, variant.Vertices, variant.Surface, variant.OverEverything)));
        Assert.Empty(studio.Problems);
    }

    [Fact]
    public void Shadows_are_kept_while_their_casters_rest_and_go_where_they_go()
    {
        using var studio = new Studio();
        var world = Packaged.Find<Material>("World")!;
        Shader.Warm([world]);
        // The camera looks straight down, so a pixel's x and y stand for world x and z.
        studio.Camera.Transform.SetLocal(new Vector3(32, 50, 32), Quaternion.Euler(90, 0, 0), Vector3.One);
        // The light falls at 45 degrees towards positive x, so a shadow lands as far along x as
        // its caster is high.
        new SceneObject("Sun").Add<Light>().Transform.Rotation = Quaternion.Euler(45, 90, 0);
        Lying(Quad(world, new Rect(0, 0, Size, Size)), Vector3.Zero);
        // The roof spans 8 to 16 in x and z at height 16. Its shadow covers x 24 to 32 and z 8 to
        // 16, with pixel (28, 12) in the middle.
        var roof = Lying(Quad(world, new Rect(0, 0, 8, 8)), new Vector3(8, 16, 8));

        Assert.True(studio.Shoot().At(28, 12).G < 0.8f && studio.At(28, 44).G > 0.9f);
        var drawsWithCasters = studio.Draws;
        // Nothing has moved since the last picture, so fewer draws show that the shadow was kept
        // and not drawn again.
        Assert.True(studio.Shoot().Draws < drawsWithCasters);

        // The shadow now spans z 40 to 48 around pixel (28, 44), and the old place must be light
        // again.
        roof.Transform.Position += new Vector3(0, 0, 32);
        Assert.True(studio.Shoot().At(28, 12).G > 0.9f && studio.At(28, 44).G < 0.8f);

        var second = Lying(Quad(world, new Rect(0, 0, 8, 8)), new Vector3(8, 16, 8));
        // Each picture is a step, so both shadows are checked before, while and after the new
        // caster counts as settled.
        for (var step = 0; step < DrawRecords.StepsToSettle + 2; step++)
            Assert.True(studio.Shoot().At(28, 12).G < 0.8f && studio.At(28, 44).G < 0.8f);
        EngineObject.DestroyNow(second.Host);
        Assert.True(studio.Shoot().At(28, 12).G > 0.9f && studio.At(28, 44).G < 0.8f);

        (Atmosphere.Fog, Atmosphere.FogDensity, Atmosphere.FogColour) = (true, 1, Colour.Black);
        Assert.True(studio.Shoot().At(28, 12).G < 0.05f);
        Assert.Empty(studio.Problems);

        static Renderer Lying(Renderer quad, Vector3 at)
        {
            quad.Get<MeshHolder>()!.SharedMesh!.RecalculateNormals();
            quad.Transform.SetLocal(at, Quaternion.Euler(90, 0, 0), Vector3.One);
            return quad;
        }
    }

    [Fact]
    public void A_figure_over_the_interface_follows_replaced_bones_and_flashes_only_with_its_keyword()
    {
        using var studio = new Studio();
        (studio.Camera.Background, studio.Camera.CullingMask) = (Colour.Blue, 0);
        AddCamera().Clear = Clearing.Depth;
        var template = Packaged.Load<SceneObject>("Picture/sample_soldier")!;
        var (left, right) = (Stand(16), Stand(48));
        right.Enabled = false;
        left.Material!.Set("_TintColor1", Colour.Red);
        left.Material.Set("_FlashColor", Colour.Green);
        studio.Shoot().Shows(Colour.Blue, 48, 34);
        // The flash colour is already set, yet the figure is red: without the keyword it has no
        // effect.
        Assert.Contains(Enumerable.Range(4, 56), y => studio.At(16, y) is { R: > 0.6f, G: < 0.3f, B: < 0.3f });

        // With the other figure's bones, the left renderer draws at x = 48. The right renderer is
        // still disabled, so whatever shows there is the left one.
        left.Bones = right.Bones;
        left.Material.Keywords = ["FLASH_ON"];
        studio.Shoot().Shows(Colour.Blue, 16, 34);
        // At least 20 of the rows 4 to 59 must be green.
        Assert.InRange(Enumerable.Range(4, 56).Count(y => studio.At(48, y).G > 0.7f), 20, 56);

        SkinnedRenderer Stand(float x)
        {
            var figure = template.Copy(new Vector3(x, 4, 0), Quaternion.Euler(0, 180, 0));
            figure.Transform.LocalScale = new Vector3(28);
            return figure.Below<SkinnedRenderer>()!;
        }
    }

    [Fact]
    public void A_group_shows_the_level_for_its_size()
    {
        using var studio = new Studio();
        // The coarse quad lies behind the fine one, so red would win if both were drawn.
        var (fine, coarse) =
            (Quad(Flat(Colour.Red), new(16, 16, 32, 32)), Quad(Flat(Colour.Green), new(16, 16, 32, 32), z: 1));
        fine.Host.Add<LodGroup>().Levels =
            [new() { Share = 0.4f, Renderers = [fine] }, new() { Share = 0.1f, Renderers = [coarse] }];
        // The quad fills 32 of 64 units, a share of 0.5, which is above the 0.4 of the fine level.
        studio.Shoot().Shows(Colour.Red, 32, 32);

        Quality.Rung = Quality.Ladder.Length - 1; // a slow machine
        studio.Shoot().Shows(Colour.Green, 32, 32);
        // This camera setting brings the fine level back although the quality stays at its last
        // rung.
        studio.Camera.Studio = true;
        studio.Shoot().Shows(Colour.Red, 32, 32);

        // The view is now 128 units high: the share of 0.25 lies between 0.1 and 0.4.
        studio.Camera.OrthographicSize *= 2;
        studio.Shoot().Shows(Colour.Green, 32, 32);

        // At 512 units the share is 0.0625, below the last level. The quad would still cover the
        // middle pixel, so black means that it is not drawn.
        studio.Camera.OrthographicSize *= 4;
        studio.Shoot().Shows(Colour.Black, 32, 32);
    }

    [Fact]
    public void The_sea_flows_as_smoothly_in_a_game_that_has_been_open_for_weeks()
    {
        const float ThreeWeeks = 1814400;
        using var loop = GameLoop.Headless();
        (Clock.MaxDelta, Clock.FixedDelta) = (ThreeWeeks, ThreeWeeks);
        loop.Step(seconds: ThreeWeeks);

        var before = CameraValues.OfPixels(1, 1).Time;
        loop.Step();

        // Near 1.8 million a float moves in steps of 0.125, far coarser than the tolerance here,
        // so a time that simply grew would fail.
        Assert.Equal(1f / Clock.Rate, CameraValues.OfPixels(1, 1).Time - before, 0.001f);
    }

    [Fact]
    public void Sea_and_plants_do_not_jump_when_the_shaders_time_begins_anew()
    {
        using var studio = new Studio();
        (Clock.MaxDelta, Clock.FixedDelta) = (CameraValues.TimeLap, CameraValues.TimeLap);
        Quad(new Material(Shader.Named("QOR/Water")), new Rect(0, 32, Size, 32));
        var plant = new Material(Shader.Named("QOR/PointLights/DiffusePointLightsSway"));
        plant.Set("_Sway", 0.5f);
        Quad(plant, new Rect(24, 0, 16, 24));
        studio.Loop.Step(300);

        var before = Picture();
        // Together with the step taken by the next picture this makes exactly one lap, after which
        // each pixel must match.
        studio.Loop.Step(seconds: CameraValues.TimeLap - 1f / Clock.Rate); // a picture is a step too
        Assert.All(Picture().Zip(before), pair => Same(pair.First, pair.Second));

        studio.Loop.Step(60);
        // The plant fills part of the lowest 24 rows. Some pixel there must change within 60
        // steps, or the equality above would prove nothing.
        Assert.Contains(Picture()[..(Size * 24)].Zip(before), pair => Vector4.Distance(pair.First, pair.Second) > 0.1f);

        Colour[] Picture()
        {
            studio.Shoot();
            return [.. Enumerable.Range(0, Size * Size).Select(i => studio.At(i % Size, i / Size))];
        }
    }
}
