/*
 * Carries a colour as four floats and does its arithmetic through Vector4, so the operators treat
 * opacity like the other channels and clamp nothing. Text comes in through Parse, which hands hex
 * digits to TryParseHex and leaves plain numbers unscaled. ToRgba8 leads back to bytes and cuts
 * each channel to the range from 0 to 1.
 */
using System.Globalization;

namespace Dravon.Engine;

/// <summary>Red, green, blue and opacity. 1 is full, but values may exceed it.</summary>
public record struct Colour(float R, float G, float B, float A = 1)
{
    public static Colour White => new(1, 1, 1);

    public static Colour Black => new(0, 0, 0);

    /// <summary>
    /// The default skips the constructor, so opacity is 0 here and not the 1 that the parameter
    /// would give.
    /// </summary>
    public static Colour Clear => default;

    public static Colour Grey => new(0.5f, 0.5f, 0.5f);

    public static Colour Red => new(1, 0, 0);

    public static Colour Green => new(0, 1, 0);

    public static Colour Blue => new(0, 0, 1);

    public static Colour Yellow => new(1, 0.92f, 0.016f);

    public static Colour Cyan => new(0, 1, 1);

    public static Colour Magenta => new(1, 0, 1);

    public static implicit operator Vector4(Colour c) => new(c.R, c.G, c.B, c.A);

    public static implicit operator Colour(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    public static Colour operator +(Colour a, Colour b) => (Vector4)a + (Vector4)b;

    public static Colour operator -(Colour a, Colour b) => (Vector4)a - (Vector4)b;

    public static Colour operator *(Colour a, Colour b) => (Vector4)a * (Vector4)b;

    /// <summary>
    /// Opacity is scaled too: White * 0.5f is half transparent. WithAlpha can set it back.
    /// </summary>
    public static Colour operator *(Colour c, float factor) => (Vector4)c * factor;

    public static Colour operator *(float factor, Colour c) => c * factor;

    public static Colour operator /(Colour c, float divisor) => (Vector4)c / divisor;

    public static Colour Lerp(Colour from, Colour to, float share) => Vector4.Lerp(from, to, Maths.Clamp01(share));

    public static Colour FromBytes(int r, int g, int b, int a = 255) => new Vector4(r, g, b, a) / 255;

    /// <summary>Reads "#rrggbb", "#rrggbbaa", or three or four numbers.</summary>
    public static Colour Parse(string text)
    {
        if (!text.StartsWith('#'))
        {
            return NumberList.Parse(text) switch
            {
                [var r, var g, var b] => new Colour(r, g, b),
                [var r, var g, var b, var a] => new Colour(r, g, b, a),
                _ => throw new FormatException("a colour is #rrggbb, #rrggbbaa, or three or four numbers"),
            };
        }

        return TryParseHex(text, out var colour)
            ? colour
            : throw new FormatException("# takes six or eight hex digits");
    }

    /// <summary>Reads six or eight hex digits, with or without "#".</summary>
    public static bool TryParseHex(ReadOnlySpan<char> text, out Colour colour)
    {
        colour = default;
        text = text.TrimStart('#');
        // The hex style admits no blanks, so the length is the number of digits.
        if (text.Length is not (6 or 8) || !uint.TryParse(text, NumberStyles.AllowHexSpecifier, null, out var bits))
            return false;

        // Six digits move up one byte to make room for full opacity: ff8000 becomes ff8000ff, and
        // both lengths unpack alike.
        if (text.Length == 6)
            bits = bits << 8 | 0xff;
        colour = FromBytes((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits);
        return true;
    }

    public readonly Colour WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>Four bytes with red in the lowest, as a graphics card reads them.</summary>
    public readonly uint ToRgba8()
    {
        // Clamping first keeps a channel from spilling into its neighbour's byte. The cast cuts
        // off fractions, so the added half rounds: 0.5 becomes 127.5, then 128.
        var bytes = Vector4.Clamp(this, Vector4.Zero, Vector4.One) * 255 + new Vector4(0.5f);
        return (uint)bytes.X | (uint)bytes.Y << 8 | (uint)bytes.Z << 16 | (uint)bytes.W << 24;
    }
}
