using System.Globalization;

namespace Dravon;

public partial class UITextBlock
{
    /// <summary>An inline picture: <c>&lt;?SpriteName&gt;</c> or <c>&lt;?SpriteName:0.5&gt;</c>.</summary>
    /// <param name="tokenText">With its brackets.</param>
    public sealed class TextTokenInfo(
        int startIndex, int endIndex, string tokenText, UIAtlas? atlas = null, float width = 0, float height = 0)
    {
        public int TokenIndex => startIndex;

        public int TokenSkipLength => endIndex - startIndex + 1;

        public string Token { get; } = tokenText[2..^1];

        public UIAtlas? Atlas => atlas;

        public float Width => width;

        public float Height => height;

        /// <summary>What shows the picture, once the block is decomposed.</summary>
        public UIElement? Element { get; set; }

        internal int LastIndex => endIndex;
    }

    /// <summary>The code that the reader gives for an inline picture.</summary>
    const int SpecialCharacterImage = 17;

    /// <summary>Asian keyboards and translations type this for "#".</summary>
    const char WideHash = '＃';

    /// <summary>The open colour tags of whichever block is being read.</summary>
    static readonly Stack<Colour> ColourStack = new();

    /// <summary>Reads one glyph, and the tags in front of it, which open and close colours.</summary>
    /// <param name="index">Is left on the last code unit that was read.</param>
    /// <param name="code">0 when only tags were left; <see cref="SpecialCharacterImage"/> for a picture.</param>
    /// <returns>The glyph's text, or the whole token of a picture.</returns>
    internal ReadOnlySpan<char> GetCharacter(ref int index, out int code, int endIndex)
    {
        while (LengthOfMarkup(index, endIndex) is > 0 and var length)
        {
            var markup = Shown.Slice(index, length);
            index += length - 1;
            if (markup[1] == '?')
            {
                code = SpecialCharacterImage;
                return markup;
            }

            if (markup[1] == '/')
                ColourStack.TryPop(out _);
            else
                OpenColour(markup[2..^1]);

            if (index == endIndex)
            {
                code = 0;
                return [];
            }

            index++;
        }

        var cluster = UIFontManager.SplitMultiCodePointString(Shown, ref index, out code, endIndex);
        return cluster.IsEmpty ? Shown.Slice(index, 1) : cluster;
    }

    /// <returns>0 when there is no tag or token at the index, or it is never closed.</returns>
    int LengthOfMarkup(int index, int endIndex)
    {
        if (Shown[index] != '<')
            return 0;

        var rest = Shown.Slice(index, endIndex - index + 1);
        return rest is [_, '#' or WideHash or '/' or '?', ..] ? rest.IndexOf('>') + 1 : 0;
    }

    /// <summary>Six digits are RRGGBB, eight are AARRGGBB.</summary>
    static void OpenColour(ReadOnlySpan<char> digits)
    {
        if (!uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var bits))
            return;

        var alpha = digits.Length == 8 ? (byte)(bits >> 24) : 255;
        ColourStack.Push(Colour.FromBytes((byte)(bits >> 16), (byte)(bits >> 8), (byte)bits, alpha));
    }

    static TextTokenInfo ReadToken(ReadOnlySpan<char> token, int endIndex)
    {
        var startIndex = endIndex - token.Length + 1;
        var parts = token[2..^1].ToString().Split(':');
        var scale = 1f;
        if (parts is [_, { Length: > 0 } number, ..])
        {
            var readable = float.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out scale);
            scale = readable && float.IsFinite(scale) ? MathF.Max(0, scale) : 0;
        }

        var atlas = UIManager.Instance.FindAltlasContainingSprite(parts[0], out var sprite);
        if (atlas == null || atlas.GetSpriteUVs(sprite) is not { } uvs)
            return new(startIndex, endIndex, token.ToString());

        var size = atlas.GetSizeInPixels(uvs);
        return new(startIndex, endIndex, token.ToString(), atlas, size.Width * scale, size.Height * scale);
    }
}
