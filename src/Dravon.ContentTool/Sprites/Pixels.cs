using System.Runtime.InteropServices;
using SkiaSharp;

namespace Dravon.ContentTool;

/// <summary>A picture as plain RGBA with its top row first. Colours are not multiplied by alpha.</summary>
sealed class Pixels(int width, int height)
{
    const int BleedReach = 4;

    readonly uint[] rgba = new uint[width * height];

    public int Width => width;

    public int Height => height;

    SKImageInfo Format => new(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);

    public static Pixels Read(string file)
    {
        using var codec = SKCodec.Create(file) ?? throw new InvalidDataException($"{file} is missing or no picture");
        var pixels = new Pixels(codec.Info.Width, codec.Info.Height);
        if (codec.GetPixels(pixels.Format, out var bytes) != SKCodecResult.Success)
            throw new InvalidDataException($"{file} is damaged");

        bytes.CopyTo(MemoryMarshal.AsBytes(pixels.rgba.AsSpan()));
        return pixels;
    }

    public void Write(string file)
    {
        using var bitmap = new SKBitmap(Format);
        MemoryMarshal.AsBytes(rgba.AsSpan()).CopyTo(bitmap.GetPixelSpan());
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.ToArray());
    }

    /// <summary>
    /// Clear pixels take the colour of what is near, or filtering would give every white shape a dark fringe.
    /// </summary>
    public Pixels WithColourBled()
    {
        var bled = new Pixels(width, height);
        rgba.CopyTo(bled.rgba, 0);
        for (var round = 0; round < BleedReach; round++)
        {
            var before = bled.rgba.ToArray();
            for (var i = 0; i < before.Length; i++)
            {
                if (before[i] != 0)
                    continue;

                int x = i % width, y = i / width;
                var near = uint.Max(
                    uint.Max(before[IndexOf(x - 1, y)], before[IndexOf(x + 1, y)]),
                    uint.Max(before[IndexOf(x, y - 1)], before[IndexOf(x, y + 1)]));
                bled.rgba[i] = near & 0x00FFFFFF;
            }
        }

        return bled;
    }

    /// <param name="rim">How far the picture's edge is repeated around it.</param>
    public void Paste(Pixels picture, int left, int top, int rim)
    {
        for (var y = -rim; y < picture.Height + rim; y++)
        {
            for (var x = -rim; x < picture.Width + rim; x++)
                rgba[IndexOf(left + x, top + y)] = picture.rgba[picture.IndexOf(x, y)];
        }
    }

    int IndexOf(int x, int y) => int.Clamp(y, 0, height - 1) * width + int.Clamp(x, 0, width - 1);
}
