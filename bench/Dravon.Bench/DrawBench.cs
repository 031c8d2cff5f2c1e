using Dravon.Engine.Tests;

namespace Dravon.Bench;

/// <summary>What it costs to hand a picture to the driver, and what it costs a processor to draw it.</summary>
static class DrawBench
{
    const int InterfaceLayer = 13;

    const string ModelShader = """
        shader Bench/Model
        each colour _Color 1 1 1 1
        vector _ToSun
        #vertex
        out vec3 normal;
        void main() { gl_Position = ClipPosition(); normal = WorldNormal(); }
        #fragment
        in vec3 normal;
        out vec4 result;
        void main() {
            float sun = max(dot(normalize(normal), _ToSun.xyz), 0.0);
            result = vec4(_Color.rgb * (0.3 + 0.7 * sun), 1.0);
        }
        """;

    const string QuadShader = """
        shader Bench/Quad
        queue 3000   blend premultiplied   cull off   depth off   write off
        texture _MainTex white
        #vertex
        out vec2 uv;
        out vec4 shade;
        void main() { gl_Position = ClipPosition(); uv = Uv0(); shade = VertexColour(); }
        #fragment
        in vec2 uv;
        in vec4 shade;
        out vec4 result;
        void main() { result = texture(_MainTex, uv) * shade; }
        """;

    [Measurement("draw")]
    static void Draw()
    {
        using var loop =
            GameLoop.Headless(new() { Display = Display.Window, PictureSize = (DrawScene.Width, DrawScene.Height) });
        Quality.Render = RenderProfile.Full;
        AddCameras();
        var (models, quads) = (AddModels(), AddQuads());
        var corners = Enumerable.Range(0, quads.Length).Select(i => quads[i].LocalPosition).ToArray();
        var probe = new FrameProbe();
        long draws;
        do
        {
            if (probe.Frame == 20)
                Window.Screenshot(Path.Combine(Repository.Pictures, "draw.png"));

            probe.Begin();
            for (var i = 0; i < models.Length; i++)
                models[i].LocalRotation = Quaternion.AngleAxis(DrawScene.HeadingOf(i, probe.Frame), Vector3.Up);
            for (var i = 0; i < quads.Length; i++)
                quads[i].LocalPosition = corners[i] + new Vector3(DrawScene.ShiftOf(i, probe.Frame), 0, 0);
            draws = Frame(probe).Draws;
        }
        while (!probe.End());

        Probe.Report("draws", draws);
    }

    /// <summary>The sample island under the software profile, at one rung of its ladder of detail.</summary>
    [Measurement("island")]
    static void Island(int rung = 0)
    {
        using var loop =
            GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples], Display = Display.Window });
        (Quality.Render, Quality.Rung) = (RenderProfile.Software, rung);
        SampleIsland.Build();
        var probe = new FrameProbe();
        (long Draws, long Triangles) counts;
        do
        {
            probe.Begin();
            counts = Frame(probe);
        }
        while (!probe.End());

        // With all threads of the driver: this, not the clock, tells how a machine with fewer cores will fare.
        var before = Environment.CpuUsage.TotalTime;
        for (var i = 0; i < Clock.Rate; i++)
            Frame(probe);
        Probe.Report("all_cores_us", (Environment.CpuUsage.TotalTime - before).TotalMicroseconds / Clock.Rate);
        Probe.Report("draws", counts.Draws);
        Probe.Report("triangles", counts.Triangles);
        loop.Screenshot(Path.Combine(Repository.Pictures, $"island-{rung}.png"));
    }

    [Measurement("particles")]
    static void Particles()
    {
        using var loop = GameLoop.Headless(new() { Display = Display.Window });
        Quality.Render = RenderProfile.Full;
        AddCameras();
        for (var i = 0; i < 10; i++)
        {
            var effect = new SceneObject("Smoke").Add<ParticleEffect>();
            (effect.EmissionRate, effect.Spin, effect.SizeOverLife) = (100, 90, KeyCurve.EaseInOut(0, 1, 1, 0));
        }

        var probe = new FrameProbe();
        do
        {
            probe.Begin();
            Frame(probe);
        }
        while (!probe.End());
    }

    static (long Draws, long Triangles) Frame(FrameProbe probe)
    {
        var device = GraphicsDevice.Current!;
        var (draws, triangles) = (device.Draws, device.Triangles);
        GameLoop.Step(1f / Clock.Rate, drawn: true);
        probe.Submitted();
        Window.Show();
        device.Gl.Finish();
        return (device.Draws - draws, device.Triangles - triangles);
    }

    static void AddCameras()
    {
        var world = new SceneObject("World").Add<Camera>();
        (world.FieldOfView, world.Near, world.Far, world.CullingMask) =
            (DrawScene.FieldOfView, DrawScene.Near, DrawScene.Far, 1);
        world.Background = new Vector4(DrawScene.Background, 1);
        world.Transform.Position = DrawScene.Eye;
        world.Transform.LookAt(Vector3.Zero);

        var flat = new SceneObject("Interface").Add<Camera>();
        (flat.Orthographic, flat.OrthographicSize, flat.Clear) = (true, DrawScene.Height / 2, Clearing.Nothing);
        (flat.Depth, flat.CullingMask) = (1, 1 << InterfaceLayer);
        flat.Transform.Position = new Vector3(DrawScene.Width / 2, -DrawScene.Height / 2, -400);
    }

    static Transform[] AddModels()
    {
        var shader = Shader.FromText(ModelShader);
        var kinds = Enumerable.Range(0, DrawScene.Kinds).Select(DrawScene.MakeModel).Select(model =>
        {
            var mesh = new Mesh();
            mesh.SetVertices(model.Points);
            mesh.SetNormals(model.Normals);
            mesh.SetTriangles(model.Triangles);
            return mesh;
        }).ToArray();

        return [.. Enumerable.Range(0, DrawScene.DrawModels ? DrawScene.Models : 0).Select(i =>
        {
            var material = new Material(shader) { Colour = new Vector4(DrawScene.ColourOf(i), 1) };
            material.Set("_ToSun", new Vector4(DrawScene.ToSun, 0));
            return Add(kinds[DrawScene.KindOf(i)], material, DrawScene.PlaceOf(i), 0);
        })];
    }

    static Transform[] AddQuads()
    {
        const int Size = DrawScene.AtlasSize;
        var shader = Shader.FromText(QuadShader);
        var atlases = Enumerable.Range(0, 3).Select(atlas =>
        {
            var texture = new Texture(Size, Size);
            texture.SetBytes(new RectInt(0, 0, Size, Size), DrawScene.MakeAtlas(atlas));
            texture.Readable = false;
            return new Material(shader) { MainTexture = texture };
        }).ToArray();

        return [.. Enumerable.Range(0, DrawScene.DrawQuads ? DrawScene.Quads : 0).Select(DrawScene.MakeQuad)
            .Select(quad =>
        {
            // The atlases have their top row first, so v runs down the picture.
            var uv = new Rect(new Vector2(quad.U, quad.V + DrawScene.Cell) / Size,
                new Vector2(DrawScene.Cell, -DrawScene.Cell) / Size);
            var (mesh, builder) = (new Mesh { Dynamic = true }, QuadBuilder.Begin());
            builder.Add(new Rect(0, -quad.H, quad.W, quad.H), uv, Colour.FromBytes(quad.R, quad.G, quad.B, quad.A));
            builder.Fill(mesh);
            return Add(mesh, atlases[quad.Atlas], new Vector3(quad.X, -quad.Y, 0), InterfaceLayer);
        })];
    }

    static Transform Add(Mesh mesh, Material material, Vector3 at, int layer)
    {
        var host = new SceneObject("Thing") { Layer = layer };
        host.Add<MeshHolder>().SharedMesh = mesh;
        host.Add<MeshRenderer>().SharedMaterial = material;
        host.Transform.Position = at;
        return host.Transform;
    }
}
