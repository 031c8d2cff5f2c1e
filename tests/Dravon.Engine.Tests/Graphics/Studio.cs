/*
 * Gives graphics tests a headless loop that really draws, a camera and helpers for materials,
 * textures and quads. A test places its objects, calls Shoot to take a picture, then reads pixels
 * with At or Shows; both need a picture, so Shoot comes first. The static helpers also serve tests
 * that run a loop of their own.
 */
namespace Dravon.Engine.Tests;

/// <summary>A real device with one orthographic camera, whose units are the pixels of a picture of 64 by 64.</summary>
sealed class Studio : IDisposable
{
    public const int Size = 64;

    /// <summary>
    /// A field initialiser runs before the constructor's body, so the log is already watched while
    /// the loop starts.
    /// </summary>
    readonly LogWatch log = new();
    Texture? picture;

    public Studio(params string[] moreContent)
    {
        Loop = GameLoop.Headless(new()
        {
            Content = [Repository.Content, Repository.Samples, .. moreContent],
            Display = Display.Offscreen,
            PictureSize = (Size, Size),
        });
        Camera = AddCamera();
    }

    public LoopSession Loop { get; }

    public Camera Camera { get; }

    public IReadOnlyList<string> Problems => log.Problems;

    /// <summary>Of the last picture.</summary>
    public long Draws { get; private set; }

    public static Camera AddCamera()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Orthographic, camera.OrthographicSize) = (true, Size / 2);
        camera.Transform.Position = new Vector3(Size / 2, Size / 2, -100);
        return camera;
    }

    public static Material Flat(Colour colour, Texture? texture = null)
    {
        var material = new Material(Shader.Named("QOR/Particles/Alpha")) { MainTexture = texture };
        material.Set("_TintColor", colour);
        return material;
    }

    public static Texture Filled(Colour colour, int size = 1)
    {
        var texture = new Texture(size, size);
        texture.SetPixels([.. Enumerable.Repeat(colour, size * size)]);
        return texture;
    }

    /// <summary>
    /// The mesh begins at its own origin and the object carries the area's corner, so area is in
    /// pixels under the standard camera. A smaller z is nearer to it.
    /// </summary>
    public static MeshRenderer Quad(Material material, Rect area, float z = 0)
    {
        var (host, mesh) = (new SceneObject("Quad"), new Mesh());
        Shape(mesh, area.Size);
        host.Transform.Position = area.Min.WithZ(z);
        host.Add<MeshHolder>().SharedMesh = mesh;
        var renderer = host.Add<MeshRenderer>();
        renderer.SharedMaterial = material;
        return renderer;
    }

    public static void Shape(Mesh mesh, Vector2 size)
    {
        var quads = QuadBuilder.Begin();
        quads.Add(new Rect(Vector2.Zero, size), Rect.Unit, Colour.White);
        quads.Fill(mesh);
    }

    /// <summary>
    /// The limit holds for all channels together: one channel off by 7/255 (0.027) passes, by 8/255
    /// (0.031) fails.
    /// </summary>
    public static void Same(Colour expected, Colour found) =>
        Assert.True(Vector4.Distance(expected, found) < 0.03f, $"expected {expected}, found {found}");

    public Studio Shoot()
    {
        // The device's counter runs on from picture to picture, so the difference belongs to this
        // one.
        var before = GraphicsDevice.Current!.Draws;
        picture = Loop.Picture();
        Draws = GraphicsDevice.Current.Draws - before;
        return this;
    }

    public Colour At(int x, int y) => picture!.GetPixel(x, y);

    public Studio Shows(Colour expected, int x, int y)
    {
        Same(expected, At(x, y));
        return this;
    }

    public void Dispose()
    {
        // The loop goes first, so that the log still watches while it closes.
        Loop.Dispose();
        log.Dispose();
    }
}
