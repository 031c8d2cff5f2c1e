/*
 * Converts pictures between encoded files and raw RGBA rows. Skia puts the top row first, so
 * Decode flips the rows after reading and EncodePng flips a copy before writing. SizeOfPng reads
 * the size from the header without decoding. Both readers return null for a size that Fits
 * refuses.
 */
using System.Buffers.Binary;
using SkiaSharp;

namespace Dravon.Engine;

/// <summary>Between picture files, whose top row comes first, and RGBA rows from the bottom.</summary>
static unsafe class ImageFile
{
    // A few bytes can claim any size.
    const int LongestSide = 8192;

    static ReadOnlySpan<byte> PngSignature => [0x89, (byte)'P', (byte)'N', (byte)'G'];

    public static (int Width, int Height)? SizeOfPng(ReadOnlySpan<byte> file)
    {
        // The signature takes 8 bytes, then come the first chunk's length and type with 4 each, so
        // width lies at 16 and height at 20.
        if (file.Length < 24 || !file.StartsWith(PngSignature))
            return null;

        var (width, height) =
            (BinaryPrimitives.ReadInt32BigEndian(file[16..]), BinaryPrimitives.ReadInt32BigEndian(file[20..]));
        return Fits(width, height) ? (width, height) : null;
    }

    public static (int Width, int Height, byte[] Rows)? Decode(ReadOnlySpan<byte> file)
    {
        if (file.IsEmpty)
            return null;

        using var data = SKData.CreateCopy(file);
        using var codec = SKCodec.Create(data);
        // Checked before the buffer is allocated, which keeps it to 8192 * 8192 * 4 bytes, or 256
        // MiB.
        if (codec == null || !Fits(codec.Info.Width, codec.Info.Height))
            return null;

        var shape = Shape(codec.Info.Width, codec.Info.Height);
        var rows = new byte[shape.BytesSize];
        fixed (byte* first = rows)
        {
            // A file cut short gives another result than Success, so a partly decoded picture is
            // dropped too.
            if (codec.GetPixels(shape, (nint)first) != SKCodecResult.Success)
                return null;
        }

        Flip(rows, shape.Height);
        return (shape.Width, shape.Height, rows);
    }

    public static byte[] EncodePng(int width, int height, ReadOnlySpan<byte> rows)
    {
        var flipped = rows.ToArray();
        Flip(flipped, height);
        fixed (byte* first = flipped)
        {
            using var picture = new SKPixmap(Shape(width, height), (nint)first);
            using var png = picture.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, zLibLevel: 3));
            return png!.ToArray();
        }
    }

    public static void Flip(Span<byte> rows, int height)
    {
        // Height must not be zero here, and the length should be a multiple of it.
        var line = rows.Length / height;
        Span<byte> spare = new byte[line];
        // With an odd height the middle row stays: of 5 rows, 0 swaps with 4 and 1 with 3.
        for (var y = 0; y < height / 2; y++)
        {
            Span<byte> low = rows.Slice(y * line, line), high = rows.Slice((height - 1 - y) * line, line);
            low.CopyTo(spare);
            high.CopyTo(low);
            spare.CopyTo(high);
        }
    }

    static bool Fits(int width, int height) => width is > 0 and <= LongestSide && height is > 0 and <= LongestSide;

    static SKImageInfo Shape(int width, int height) => new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
}
