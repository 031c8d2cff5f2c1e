using System.Text;

namespace Dravon;

public sealed partial class UIFont
{
    /// <summary>A font in one definition, in its pixels.</summary>
    public sealed class FontInformation
    {
        public float LineHeight = 32;
        public float Ascent;

        /// <summary>Moves the glyphs down so that they stand in the middle of their line.</summary>
        public float MidlineAdjust;

        // The size of the texture that holds the glyphs.
        public float ScaleW = 1;
        public float ScaleH = 1;

        public float MaxNumericWidth;
        public float MaxCharacterWidth;

        /// <summary>
        /// A bitmap font's glyphs. A system font may list what it covers here, so that its fallbacks take the rest.
        /// </summary>
        public CharInformation[] CharacterInfo = [];

        public Dictionary<int, CharInformation> CharacterMap { get; } = [];

        public StringBuilder RequestString { get; } = new();
    }

    /// <summary>One glyph: where it lies in its texture and how it stands to the pen.</summary>
    public sealed class CharInformation
    {
        public int CharID = -1;
        public int UvX;
        public int UvY;
        public float W;
        public int H;
        public float OffsetX;

        /// <summary>Downwards.</summary>
        public int OffsetY;

        public float AdvanceX;

        // The characters that may follow, and what each adds to the advance.
        public int[]? KerningKeys;
        public int[] KerningValues = [];

        [Runtime] public short UvW;
        [Runtime] public short UvH;

        /// <summary>It lies transposed in its texture.</summary>
        [Runtime] public bool Flipped;

        [Runtime] public Dictionary<int, float>? KerningInfo;

        /// <summary>
        /// Builds the kerning look-up from a stored table. Of two entries for one character the first counts.
        /// </summary>
        internal void TakeKerning(CharInformation table, float scale)
        {
            if (table.KerningKeys is not { Length: > 0 } keys)
                return;

            KerningInfo = [];
            foreach (var (key, value) in keys.Zip(table.KerningValues))
                KerningInfo.TryAdd(key, (int)(scale * value));
        }
    }

    /// <summary>A rendered image, outline and shadow included, and the room it takes in a texture.</summary>
    /// <param name="BearingY">From the baseline up to the image's top.</param>
    public readonly record struct GlyphMetrics(
        int GlyphWidth, int GlyphHeight, int BearingX, int BearingY, int TextureWidth, int TextureHeight);

    public enum TextMetrics
    {
        Height,
        Ascent,
        Descent,
        AdvanceX,
    }

    public enum Alignment
    {
        Left,
        Center,
        Right,
    }
}
