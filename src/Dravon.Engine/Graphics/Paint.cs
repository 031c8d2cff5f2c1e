namespace Dravon.Engine;

/// <summary>One corner of what <see cref="Paint.Quads"/> draws.</summary>
public readonly record struct PaintVertex(Vector3 Position, Vector2 Uv, Colour Colour);

/// <summary>
/// Draws at once. In <see cref="Camera.Rendered"/> it paints into that camera's view of the world. Elsewhere it paints
/// over everything, or into the active target, and positions are pixels from the bottom left.
/// </summary>
public static class Paint
{
    static readonly Mesh Scratch = new() { Dynamic = true };

    /// <summary>From 0 to 1 in x and y, with the whole texture.</summary>
    internal static Mesh UnitSquare => field = field.Alive ?? Square(new Mesh(), Colour.White);

    /// <summary>The camera whose <see cref="Camera.Rendered"/> is being told.</summary>
    internal static Camera? Camera { get; set; }

    public static void Mesh(Mesh mesh, Matrix4x4 where, Material material) =>
        Engine.Screen.Current?.Paint(mesh, where, material, Camera);

    /// <param name="vertices">Four for each quad, in order around it.</param>
    public static void Quads(Material material, ReadOnlySpan<PaintVertex> vertices)
    {
        var quads = QuadBuilder.Begin();
        foreach (var vertex in vertices)
            quads.AddCorner(vertex.Position, vertex.Uv, vertex.Colour);
        quads.Fill(Scratch);
        Mesh(Scratch, Matrix4x4.Identity, material);
    }

    /// <summary>Covers the whole picture with the material, its vertices in one colour.</summary>
    public static void Screen(Material material, Colour colour)
    {
        var target = RenderTarget.Active.Alive ?? Camera.Alive?.Target.Alive;
        Cover(material, new Rect(0, 0, target.Alive?.Width ?? Window.Width, target.Alive?.Height ?? Window.Height),
            colour);
    }

    /// <summary>Blends a texture, or without one a plain colour, over the picture. It needs no content.</summary>
    public static void Picture(Texture? texture, Rect pixels, Colour colour)
    {
        BuiltInMaterials.Picture.MainTexture = texture;
        Cover(BuiltInMaterials.Picture, pixels, colour);
    }

    static void Cover(Material material, Rect pixels, Colour colour)
    {
        var where =
            Matrix4x4.CreateScale(pixels.Width, pixels.Height, 1) * Matrix4x4.CreateTranslation(pixels.X, pixels.Y, 0);
        Engine.Screen.Current?.Paint(Square(Scratch, colour), where, material, Camera, inPixels: true);
    }

    static Mesh Square(Mesh mesh, Colour colour)
    {
        var quads = QuadBuilder.Begin();
        quads.Add(Rect.Unit, Rect.Unit, colour);
        quads.Fill(mesh);
        return mesh;
    }
}
