using System.Text;

namespace Dravon;

public sealed partial class UIFontManager
{
    const int ZeroWidthNonJoiner = 0x200C;
    const int ZeroWidthJoiner = 0x200D;

    /// <summary>The letters of bidirectional class R and AL in Unicode 6.0.</summary>
    static readonly (int First, int Last)[] RightToLeftLetters =
    [
        (0x05BE, 0x05BE), (0x05C0, 0x05C0), (0x05C3, 0x05C3), (0x05C6, 0x05C6), (0x05D0, 0x05EA),
        (0x05F0, 0x05F4), (0x0608, 0x0608), (0x060B, 0x060B), (0x060D, 0x060D), (0x061B, 0x061B),
        (0x061E, 0x064A), (0x066D, 0x066F), (0x0671, 0x06D5), (0x06E5, 0x06E6), (0x06EE, 0x06EF),
        (0x06FA, 0x070D), (0x070F, 0x0710), (0x0712, 0x072F), (0x074D, 0x07A5), (0x07B1, 0x07B1),
        (0x07C0, 0x07EA), (0x07F4, 0x07F5), (0x07FA, 0x07FA), (0x0800, 0x0815), (0x081A, 0x081A),
        (0x0824, 0x0824), (0x0828, 0x0828), (0x0830, 0x083E), (0x0840, 0x0858), (0x085E, 0x085E),
        (0x200F, 0x200F), (0xFB1D, 0xFB1D), (0xFB1F, 0xFB28), (0xFB2A, 0xFB36), (0xFB38, 0xFB3C),
        (0xFB3E, 0xFB3E), (0xFB40, 0xFB41), (0xFB43, 0xFB44), (0xFB46, 0xFBC1), (0xFBD3, 0xFD3D),
        (0xFD50, 0xFD8F), (0xFD92, 0xFDC7), (0xFDF0, 0xFDFC), (0xFE70, 0xFE74), (0xFE76, 0xFEFC),
        (0x10800, 0x10805), (0x10808, 0x10808), (0x1080A, 0x10835), (0x10837, 0x10838), (0x1083C, 0x1083C),
        (0x1083F, 0x10855), (0x10857, 0x1085F), (0x10900, 0x1091B), (0x10920, 0x10939), (0x1093F, 0x1093F),
        (0x10A00, 0x10A00), (0x10A10, 0x10A13), (0x10A15, 0x10A17), (0x10A19, 0x10A33), (0x10A40, 0x10A47),
        (0x10A50, 0x10A58), (0x10A60, 0x10A7F), (0x10B00, 0x10B35), (0x10B40, 0x10B55), (0x10B58, 0x10B72),
        (0x10B78, 0x10B7F),
    ];

    public static bool IsRandALCat(int codePoint)
    {
        foreach (var (first, last) in RightToLeftLetters)
        {
            if (codePoint <= last)
                return codePoint >= first;
        }

        return false;
    }

    /// <summary>
    /// Reads the glyph at <paramref name="index"/>: one code point, a flag, or an emoji with all that is joined to it.
    /// </summary>
    /// <param name="index">Is left on the glyph's last code unit.</param>
    /// <param name="charID">The glyph's key.</param>
    /// <param name="endIndex">The last index that may be read.</param>
    /// <returns>The glyph's text if it has several code units, else nothing.</returns>
    public static ReadOnlySpan<char> SplitMultiCodePointString(
        ReadOnlySpan<char> text, ref int index, out int charID, int endIndex)
    {
        charID = index > endIndex ? 0 : text[index];
        if (charID < ZeroWidthNonJoiner)
            return [];

        var rest = text[index..(endIndex + 1)];
        var glyph = rest[..LengthOfGlyph(rest)];
        if (glyph.Length == 1)
            return [];

        index += glyph.Length - 1;
        charID = KeyOf(glyph);
        return glyph;
    }

    /// <summary>
    /// The first code point, or for three code units and more a hash, which is negative and so no code point.
    /// </summary>
    static int KeyOf(ReadOnlySpan<char> glyph)
    {
        if (glyph.Length < 3)
            return glyph.Length == 1 ? glyph[0] : CodePointAt(glyph, 0, out _);

        var hash = 0;
        foreach (var unit in glyph)
            hash = unchecked(31 * hash + unit);
        return hash | int.MinValue;
    }

    static int LengthOfGlyph(ReadOnlySpan<char> text)
    {
        var length = 0;
        var halfAFlag = false;
        while (length < text.Length)
        {
            var code = CodePointAt(text, length, out var units);
            if (IsEmojiBase(code))
            {
                length += units;
                if (length == text.Length || !JoinsEmoji(CodePointAt(text, length, out units)))
                    break;
            }
            else if (code is >= 0x1F1E6 and <= 0x1F1FF)
            {
                if (halfAFlag)
                    return length + units;
                halfAFlag = true;
            }
            else if (code is not (ZeroWidthJoiner or ZeroWidthNonJoiner))
            {
                return units > 1 || length == 0 ? length + units : length;
            }

            length += units;
        }

        return length;
    }

    static int CodePointAt(ReadOnlySpan<char> text, int index, out int units)
    {
        _ = Rune.DecodeFromUtf16(text[index..], out var rune, out units);
        return rune.Value;
    }

    static bool IsEmojiBase(int code) =>
        code is (>= 0x2600 and <= 0x27BF) or (>= 0x1F300 and <= 0x1F77F) or (>= 0x1F900 and <= 0x1F9FF);

    /// <summary>A skin tone, a variation selector or the joiner.</summary>
    static bool JoinsEmoji(int code) =>
        code is (>= 0x1F3FB and <= 0x1F3FF) or (>= 0xFE00 and <= 0xFE0F) or ZeroWidthJoiner;
}
