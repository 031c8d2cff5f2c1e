using static Dravon.Engine.Tests.Studio;

namespace Dravon.Engine.Tests;

public sealed class DrawingTests
{
    static readonly Rect All = new(0, 0, Size, Size), Corner = new(0, 0, 16, 16);

    [Fact]
    public void See_through_things_go_by_queue_then_depth_then_order_then_enabling()
    {
        using var studio = new Studio();
        var (red, green) = (Quad(Flat(Colour.Red), All), Quad(Flat(Colour.Green), All));
        studio.Shoot().Shows(Colour.Green, 8, 8);

        red.Order = 1;
        studio.Shoot().Shows(Colour.Red, 8, 8);

        green.Transform.Position = new Vector3(0, 0, -0.001f);
        studio.Shoot().Shows(Colour.Green, 8, 8);

        red.SharedMaterial!.Queue = 3001;
        studio.Shoot().Shows(Colour.Red, 8, 8);
    }

    [Fact]
    public void Every_kind_of_change_shows_in_the_next_picture()
    {
        using var studio = new Studio();
        studio.Camera.CullingMask = 1;
        var quad = Quad(Flat(Colour.Red), Corner);
        var parent = new SceneObject("Parent");
        quad.Transform.SetParent(parent.Transform);
        studio.Shoot().Shows(Colour.Red, 8, 8).Shows(Colour.Black, 40, 8);

        parent.Transform.Position = new Vector3(32, 0, 0);
        studio.Shoot().Shows(Colour.Black, 8, 8).Shows(Colour.Red, 40, 8);

        Shape(quad.Get<MeshHolder>()!.SharedMesh!, new Vector2(16, 64));
        quad.Material!.Set("_TintColor", Colour.Blue);
        studio.Shoot().Shows(Colour.Blue, 40, 60);

        parent.Transform.LocalScale = new Vector3(2, 1, 1);
        studio.Shoot().Shows(Colour.Blue, 60, 60);

        quad.Host.Layer = 5;
        studio.Shoot().Shows(Colour.Black, 40, 8);

        quad.Host.Layer = 0;
        studio.Shoot().Shows(Colour.Blue, 40, 8);

        EngineObject.Destroy(quad.SharedMaterial);
        studio.Shoot().Shows(Colour.Black, 40, 8);
        Assert.Empty(studio.Problems);
    }

    [Fact]
    public void Tints_and_atlases_share_a_draw_and_labels_beside_each_other_share_another()
    {
        using var studio = new Studio();
        Texture[] atlases = [Filled(Colour.Red, 256), Filled(Colour.Green, 256), Filled(Colour.White, 256)];
        Array.ForEach(atlases, atlas => atlas.Readable = false);
        var label = Flat(Colour.White, Filled(Colour.Cyan));
        for (var row = 0; row < 3; row++)
        {
            Quad(Flat(row == 2 ? Colour.Blue : Colour.White, atlases[row]), new Rect(0, row * 20, Size, 16));
            Quad(label, new Rect(32, row * 20, 16, 16));
            studio.Shoot();
        }

        studio.Shows(Colour.Red, 8, 8).Shows(Colour.Green, 8, 28).Shows(Colour.Blue, 8, 48).Shows(Colour.Cyan, 40, 48);
        Assert.Equal(2, studio.Draws);

        // This one lies on a label, so it cannot go with the other plates.
        Quad(Flat(Colour.White, atlases[0]), new Rect(36, 20, 8, 16));
        studio.Shoot().Shows(Colour.Red, 40, 28);
        Assert.Equal(3, studio.Draws);
    }

    [Fact]
    public void The_picture_stays_right_while_thousands_of_renderers_come_and_go()
    {
        using var studio = new Studio();
        var (red, green) = (Flat(Colour.Red), Flat(Colour.Green));
        var early = Quad(red, Corner);
        Quad(green, Corner with { X = 32 });
        EngineObject.Destroy(early.Host);
        for (var round = 0; round < 4; round++)
        {
            var many = Enumerable.Range(0, 2500).Select(_ => Quad(red, new Rect(0, 32, 2, 2))).ToList();
            studio.Shoot().Shows(Colour.Green, 40, 8).Shows(Colour.Red, 1, 33).Shows(Colour.Black, 8, 8);
            many.ForEach(quad => EngineObject.Destroy(quad.Host));
        }

        studio.Shoot().Shows(Colour.Green, 40, 8).Shows(Colour.Black, 1, 33);
    }

    [Fact]
    public void Cameras_draw_by_depth_each_into_its_viewport_and_paint_lies_over_them()
    {
        using var studio = new Studio();
        studio.Camera.Background = Colour.Blue;
        var inset = AddCamera();
        (inset.Viewport, inset.Background) = (new Rect(0.5f, 0.5f, 0.5f, 0.5f), Colour.Green);
        Camera.Rendered += camera =>
        {
            if (camera == inset)
                Paint.Mesh(Paint.UnitSquare, Matrix4x4.CreateScale(16), Flat(Colour.Red));
        };
        studio.Shoot().Shows(Colour.Blue, 8, 8).Shows(Colour.Green, 56, 56).Shows(Colour.Red, 36, 36);

        inset.Depth = -1;
        var fader = new SceneObject("Fader").Add<Fader>();
        fader.Run(fader.Cover());
        studio.Shoot().Shows(new Colour(0.5f, 0.5f, 1), 56, 56);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void A_switched_off_camera_renders_into_its_target_which_keeps_alpha(int samples)
    {
        using var studio = new Studio();
        var target = RenderTarget.Borrow(Size, Size, samples);
        (studio.Camera.Enabled, studio.Camera.Target, studio.Camera.Background) = (false, target, Colour.Clear);
        Quad(Flat(Colour.Red.WithAlpha(0.5f)), Corner);

        studio.Camera.Render();
        var read = new Texture(32, 32);
        read.Read(target, new RectInt(8, 8, 32, 32));
        var decoded = Texture.FromImage(read.ToPng())!;

        Same(new Colour(0.5f, 0, 0, 0.5f), decoded.GetPixel(2, 2));
        Same(Colour.Clear, decoded.GetPixel(2, 30));
    }

    [Fact]
    public void A_picture_can_be_grabbed_in_a_step_that_was_not_to_be_drawn()
    {
        using var studio = new Studio();
        Quad(Flat(Colour.Green), Corner);
        studio.Loop.Step();

        Same(Colour.Green, RenderTarget.Grab().GetPixel(8, 8));
    }

    [Fact]
    public void A_texture_shows_what_was_applied_and_its_new_size()
    {
        using var studio = new Studio();
        var glyphs = new Texture(4, 4, PixelFormat.Alpha8);
        Quad(Flat(Colour.Red, glyphs), All);
        studio.Shoot().Shows(Colour.Black, 60, 60);

        glyphs.SetBytes(new RectInt(2, 2, 2, 2), [255, 255, 255, 255]);
        glyphs.Apply();
        studio.Shoot().Shows(Colour.Red, 60, 60).Shows(Colour.Black, 60, 4);

        glyphs.Resize(1, 1);
        glyphs.SetPixels([Colour.White]);
        glyphs.Apply();
        studio.Shoot().Shows(Colour.Red, 60, 4);
    }

    [Fact]
    public void Lines_and_particles_are_drawn_and_effects_of_one_material_share_a_draw()
    {
        using var studio = new Studio();
        var line = new SceneObject("Line").Add<LineStrip>();
        (line.StartWidth, line.EndWidth, line.StartColour, line.EndColour) = (8, 8, Colour.Red, Colour.Red);
        line.SetPoints([new(0, 56, 0), new(32, 56, 0), new(64, 56, 0)]);
        foreach (var x in new[] { 16, 48 })
        {
            var effect = new SceneObject("Effect").Add<ParticleEffect>();
            effect.Transform.Position = new Vector3(x, 16, 0);
            effect.Write([new Particle(1, default, default, 5, 5, 8, Colour.Green)]);
            effect.Emitting = false;
        }

        studio.Shoot().Shows(Colour.Red, 50, 58).Shows(Colour.Black, 50, 50).Shows(Colour.Green, 16, 16)
            .Shows(Colour.Green, 50, 18);
        Assert.Equal(1, studio.Draws);
    }

    [Fact]
    public void What_is_missing_or_broken_shows_a_stand_in_and_is_told_once()
    {
        using var folder = new TempFolder();
        folder.Write("lost.mat", """<Material shader="QOR/Particles/Alpha" _MainTex="nowhere.png" />""");
        folder.Write("junk.glb", "no model");
        using var studio = new Studio(folder.Path);
        Quad(new Material(Shader.Named("No/Such")), Corner);
        Quad(new Material(Shader.FromText("shader Broken\n#vertex\nnonsense\n#fragment\nmore")),
            Corner with { X = 16 });
        Quad(Packaged.Load<Material>("lost")!, new Rect(0, 32, 32, 32));
        Packaged.Load<SceneObject>("junk")!.Copy(new Vector3(48, 0, 0), Quaternion.Identity).Transform.LocalScale =
            new Vector3(16);
        _ = Shader.Named("No/Such");

        studio.Shoot().Shoot();

        studio.Shows(Colour.Magenta, 8, 8).Shows(Colour.Magenta, 24, 8).Shows(Colour.Magenta, 12, 36)
            .Shows(Colour.Magenta, 48, 8);
        Assert.Equal(4, studio.Problems.Count);
    }

    sealed class Fader : Script
    {
        public Steps Cover()
        {
            yield return Wait.EndOfFrame;
            Paint.Screen(new Material(Shader.Named("QOR/Unlit/VertexColourAlpha")), Colour.White.WithAlpha(0.5f));
        }
    }
}
