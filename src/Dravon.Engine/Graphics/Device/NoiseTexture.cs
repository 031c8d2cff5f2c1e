/*
 * Fills a lattice with random values in four channels, then blends the four nearest lattice points
 * for each pixel into a repeating texture. It is made by one call, and shaders read it through
 * Noise in the prelude.
 */
namespace Dravon.Engine;

/// <summary>
/// Four independent fields of smooth noise that tile. Looking noise up is far cheaper than computing it.
/// </summary>
static class NoiseTexture
{
    /// <summary>
    /// Noise in the prelude divides by the same 32, so one unit there spans one cell; change both
    /// together.
    /// </summary>
    public const int Cells = 32;

    const int CellPixels = 8, Size = Cells * CellPixels;

    public static Texture Make()
    {
        var chance = new QOR.Rand.RandClass(7);
        var lattice = new Vector4[Cells * Cells];
        foreach (ref var value in lattice.AsSpan())
            value = new Vector4(chance.RandomFloat(), chance.RandomFloat(), chance.RandomFloat(), chance.RandomFloat());

        var pixels = new Colour[Size * Size];
        for (var i = 0; i < pixels.Length; i++)
        {
            var ((column, x), (row, y)) = (Math.DivRem(i % Size, CellPixels), Math.DivRem(i / Size, CellPixels));
            var low = Vector4.Lerp(At(column, row), At(column + 1, row), Eased(x));
            var high = Vector4.Lerp(At(column, row + 1), At(column + 1, row + 1), Eased(x));
            pixels[i] = Vector4.Lerp(low, high, Eased(y));
        }

        var texture = new Texture(Size, Size) { Wrap = Wrap.Repeat };
        texture.SetPixels(pixels);
        return texture;

        // Wraps at the last column and row, so opposite edges meet without a seam.
        Vector4 At(int column, int row) => lattice[row % Cells * Cells + column % Cells];

        static float Eased(int pixel)
        {
            // Flat at both ends, which hides the cell borders: pixel 4 of 8 gives 0.5, pixel 2
            // gives about 0.156.
            var share = (float)pixel / CellPixels;
            return share * share * (3 - 2 * share);
        }
    }
}
