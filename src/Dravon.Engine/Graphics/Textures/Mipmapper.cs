using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>
/// Prepares pixels for being blended with their neighbours. It runs once a picture, so it is compiled in full at once.
/// </summary>
static class Mipmapper
{
    /// <summary>
    /// Clear pixels take the colour of a neighbour that is not, or their black would seep into the edge.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static void Bleed(byte[] rgba, int width, int height)
    {
        const uint Colours = 0xffffff;
        var pixels = MemoryMarshal.Cast<byte, uint>(rgba.AsSpan());
        for (var y = 0; y < height; y++)
        {
            for (int x = 0, at = y * width; x < width; x++, at++)
            {
                if (pixels[at] > Colours)
                    continue;

                // Alpha is the highest byte, so the greatest number is the most opaque neighbour.
                var beside = Math.Max(x > 0 ? pixels[at - 1] : 0, x < width - 1 ? pixels[at + 1] : 0);
                var strongest =
                    Math.Max(beside, Math.Max(y > 0 ? pixels[at - width] : 0, y < height - 1 ? pixels[at + width] : 0));
                if (strongest > Colours)
                    pixels[at] = strongest & Colours;
            }
        }
    }

    /// <summary>The picture and all its halvings, down to one pixel.</summary>
    public static byte[][] Chain(byte[] largest, int width, int height, int pixelBytes)
    {
        var levels = new byte[int.Log2(Math.Max(width, height)) + 1][];
        levels[0] = largest;
        for (var level = 1; level < levels.Length; level++)
        {
            levels[level] = Halve(levels[level - 1], Math.Max(width >> (level - 1), 1),
                Math.Max(height >> (level - 1), 1), pixelBytes);
            if (pixelBytes == 4)
                Bleed(levels[level], Math.Max(width >> level, 1), Math.Max(height >> level, 1));
        }

        return levels;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    static byte[] Halve(byte[] from, int width, int height, int pixelBytes)
    {
        var (columns, rows, alpha) = (Math.Max(width / 2, 1), Math.Max(height / 2, 1), pixelBytes - 1);
        var (right, up) = (width > 1 ? pixelBytes : 0, height > 1 ? width * pixelBytes : 0);
        var half = new byte[columns * rows * pixelBytes];
        for (int y = 0, to = 0; y < rows; y++)
        {
            for (int x = 0, at = y * 2 * up; x < columns; x++, at += 2 * right, to += pixelBytes)
            {
                int a = from[at + alpha], b = from[at + right + alpha];
                int c = from[at + up + alpha], d = from[at + up + right + alpha];
                var sum = a + b + c + d;
                if (sum == 0)
                    continue;

                half[to + alpha] = (byte)((sum + 2) / 4);
                for (var i = 0; i < alpha; i++)
                {
                    var weighted = from[at + i] * a + from[at + right + i] * b + from[at + up + i] * c
                        + from[at + up + right + i] * d;
                    half[to + i] = (byte)((weighted + sum / 2) / sum);
                }
            }
        }

        return half;
    }
}
