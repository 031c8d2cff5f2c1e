namespace Dravon.Bench;

/// <summary>
/// The picture of `draw`: 3,000 interface quads in painter's order, from 20 pictures in 3 atlases, over 500 models of
/// 12 kinds with 300 triangles each. All of it moves in every frame. draw.png shows frame 20.
/// </summary>
public static class DrawScene
{
    public const int Width = 540, Height = 960, Quads = 3000, Models = 500, Kinds = 12;
    public const int AtlasSize = 512, Cell = 128;

    const int PerWidget = 20, Bands = 15, Segments = 10;

    // The camera looks from Eye to the origin. Surfaces have 0.3 of their colour, and up to 0.7 more from the sun.
    public static readonly Vector3 Eye = new(0, 26, -34), ToSun = new(0.5f, 0.7f, -0.5f);
    public const float FieldOfView = 57.29578f, Near = 1, Far = 200; // degrees, upright

    public static readonly Vector3 Background = new(0.1f, 0.2f, 0.3f);

    /// <summary>PART=quads or PART=models draws one half of the picture, to see what each costs.</summary>
    public static readonly bool DrawQuads = Environment.GetEnvironmentVariable("PART") != "models";
    public static readonly bool DrawModels = Environment.GetEnvironmentVariable("PART") != "quads";

    /// <summary>Place and size in pixels from the top left; U and V are the picture's corner in its atlas, likewise.</summary>
    public record struct Quad(float X, float Y, float W, float H, int Atlas, int U, int V, byte R, byte G, byte B, byte A);

    /// <summary>150 widgets of 6 frame pieces, 4 icons and 10 letters each: atlases change as they do on a real screen.</summary>
    public static Quad MakeQuad(int i)
    {
        int widget = i / PerWidget, part = i % PerWidget;
        var atlas = part < 6 ? 0 : part < 10 ? 1 : 2;
        var picture = (widget + part) % (atlas == 2 ? 6 : 7);
        var (w, h) = atlas switch { 0 => (24, 24), 1 => (20, 20), _ => (8, 12) };
        return new Quad(
            widget % 10 * 54 + part * 7 % 40, widget / 10 * 64 + part * 5 % 44, w, h,
            atlas, picture % 4 * Cell, picture / 4 * Cell,
            (byte)(128 + widget % 128), (byte)(255 - part * 6), 200, 230);
    }

    /// <summary>How far a quad has moved to the right.</summary>
    public static float ShiftOf(int quad, int frame) => (frame + quad / PerWidget) % 16 - 8;

    /// <summary>RGBA from the top row, colours already multiplied by alpha.</summary>
    public static byte[] MakeAtlas(int atlas)
    {
        var pixels = new byte[AtlasSize * AtlasSize * 4];
        for (int y = 0, at = 0; y < AtlasSize; y++)
        {
            for (var x = 0; x < AtlasSize; x++, at += 4)
            {
                int dx = x % Cell - Cell / 2, dy = y % Cell - Cell / 2;
                if (dx * dx + dy * dy >= Cell * Cell / 5)
                    continue;

                pixels[at] = (byte)(80 * (atlas + 1));
                pixels[at + 1] = (byte)(x / 2);
                pixels[at + 2] = (byte)(y / 2);
                pixels[at + 3] = 255;
            }
        }

        return pixels;
    }

    /// <summary>A turned body. Its triangles are clockwise seen from outside.</summary>
    public static (Vector3[] Points, Vector3[] Normals, int[] Triangles) MakeModel(int kind)
    {
        var points = new Vector3[(Bands + 1) * (Segments + 1)];
        var normals = new Vector3[points.Length];
        for (int band = 0, at = 0; band <= Bands; band++)
        {
            for (var segment = 0; segment <= Segments; segment++, at++)
            {
                var (sinDown, cosDown) = MathF.SinCos(MathF.PI * band / Bands);
                var (sin, cos) = MathF.SinCos(MathF.Tau * segment / Segments);
                var radius = sinDown * (0.6f + 0.3f * MathF.Sin(band * (1 + kind % 4)) + 0.02f * kind);
                points[at] = new Vector3(radius * cos, cosDown, -radius * sin);
                normals[at] = new Vector3(sinDown * cos, cosDown, -sinDown * sin);
            }
        }

        var triangles = new List<int>(Bands * Segments * 6);
        for (var band = 0; band < Bands; band++)
        {
            for (var segment = 0; segment < Segments; segment++)
            {
                var above = band * (Segments + 1) + segment;
                var below = above + Segments + 1;
                triangles.AddRange([above, below, above + 1, below, below + 1, above + 1]);
            }
        }

        return (points, normals, [.. triangles]);
    }

    /// <summary>Models come sorted by kind.</summary>
    public static int KindOf(int model) => model * Kinds / Models;

    public static Vector3 PlaceOf(int model) =>
        new((model * 7 % 25 - 12) * 1.6f, 0, (10 - model * 7 / 25 % 20) * 2.2f);

    /// <summary>Degrees.</summary>
    public static float HeadingOf(int model, int frame) => -float.RadiansToDegrees((frame + model) * 0.02f);

    public static Vector3 ColourOf(int model) => new Vector3(224 + model % 32, 192, 64) / 255;
}
