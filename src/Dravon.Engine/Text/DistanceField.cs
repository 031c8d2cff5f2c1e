namespace Dravon.Engine;

/// <summary>Turns the coverage of letters into each pixel's distance from their edge.</summary>
static class DistanceField
{
    const float Far = 1e12f;

    /// <param name="fine">The letters, <paramref name="scale"/> times as large as the field; scale is odd.</param>
    /// <returns>128 on the edge, 255 at <paramref name="spread"/> pixels inside, 0 as far outside.</returns>
    public static byte[] FromCoverage(byte[] fine, int width, int height, int scale, float spread)
    {
        var reach = (int)(spread * scale) + 1;
        var toInk = SquaredDistances(fine, width, height, scale, reach, ink: true);
        var toPaper = SquaredDistances(fine, width, height, scale, reach, ink: false);
        var field = new byte[width * height];
        for (var i = 0; i < field.Length; i++)
        {
            var inside = (MathF.Sqrt(toPaper[i]) - MathF.Sqrt(toInk[i])) / scale;
            field[i] = (byte)Math.Clamp(128 + 128 * inside / spread, 0, 255);
        }

        return field;
    }

    // Squared distances add up by axis, so one pass along the rows and one along the columns find the nearest.
    static float[] SquaredDistances(byte[] fine, int width, int height, int scale, int reach, bool ink)
    {
        var row = new float[width * scale];
        var columns = new float[width * height * scale];
        for (var y = 0; y < height * scale; y++)
        {
            for (var x = 0; x < row.Length; x++)
            {
                // A partly covered pixel tells how far from its middle the edge runs.
                var share = (ink ? fine[y * row.Length + x] : 255 - fine[y * row.Length + x]) / 255f;
                row[x] = share == 0 ? Far : share < 0.5f ? (0.5f - share) * (0.5f - share) : 0;
            }

            for (var x = 0; x < width; x++)
                columns[x * height * scale + y] = Nearest(row, x * scale + scale / 2, reach);
        }

        var squares = new float[width * height];
        for (var x = 0; x < width; x++)
        {
            var column = columns.AsSpan(x * height * scale, height * scale);
            for (var y = 0; y < height; y++)
                squares[y * width + x] = Nearest(column, y * scale + scale / 2, reach);
        }

        return squares;
    }

    static float Nearest(ReadOnlySpan<float> squares, int at, int reach)
    {
        var least = squares[at];
        for (var way = 1; way <= reach && way * way < least; way++)
        {
            if (at >= way && squares[at - way] + way * way < least)
                least = squares[at - way] + way * way;
            if (at + way < squares.Length && squares[at + way] + way * way < least)
                least = squares[at + way] + way * way;
        }

        return least;
    }
}
