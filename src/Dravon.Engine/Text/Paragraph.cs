using System.Globalization;
using System.Text;
using HarfBuzzSharp;

namespace Dravon.Engine;

/// <summary>A text without hard breaks, cut into letters that each know their font, direction and glyphs.</summary>
sealed class Paragraph
{
    const string NeverFirst = "、。，．：；？！）」』】〕》〉ー…‥々ぁぃぅぇぉっゃゅょァィゥェォッャュョ,.:;?!)]%";
    const string NeverLast = "（「『【〔《〈([";

    static readonly HarfBuzzSharp.Buffer Shaping = new();

    readonly string text;
    readonly List<Letter> letters = [];

    public Paragraph(string text, in TextStyle style)
    {
        this.text = text;
        for (var at = 0; at < text.Length;)
        {
            var length = StringInfo.GetNextTextElementLength(text, at);
            Rune.DecodeFromUtf16(text.AsSpan(at), out var first, out _);
            letters.Add(new Letter(at, length, first, FontShelf.For(text.AsSpan(at, length), style.Font)));
            at += length;
        }

        FindLevels();
        for (int from = 0, to; from < letters.Count; from = to)
        {
            to = from + 1;
            while (to < letters.Count && letters[to].Font == letters[from].Font
                && letters[to].Level == letters[from].Level)
            {
                to++;
            }

            Shape(from, to, style.Size);
        }
    }

    enum Direction
    {
        None,
        LeftToRight,
        RightToLeft,
        Digit,
    }

    /// <summary>At least one line; the letters of each stand from left to right.</summary>
    public IEnumerable<List<Letter>> Lines(float width)
    {
        var from = 0;
        do
        {
            var to = EndOfLine(from, width);
            var end = to;
            while (to < letters.Count && end > from && letters[end - 1].IsSpace)
                end--;
            yield return InVisualOrder(letters[from..end]);
            from = to;
        }
        while (from < letters.Count);
    }

    static Direction DirectionOf(Rune rune) => rune.Value switch
    {
        _ when Rune.IsDigit(rune) => Direction.Digit,
        (>= 0x590 and <= 0x8FF) or (>= 0xFB1D and <= 0xFDFF) or (>= 0xFE70 and <= 0xFEFC) or 0x200F =>
            Direction.RightToLeft,
        _ => Rune.IsLetter(rune) || rune.Value == 0x200E ? Direction.LeftToRight : Direction.None,
    };

    static List<Letter> InVisualOrder(List<Letter> line)
    {
        for (var level = 2; level > 0; level--)
        {
            for (var from = 0; from < line.Count; from++)
            {
                var to = from;
                while (to < line.Count && line[to].Level >= level)
                    to++;
                line.Reverse(from, to - from);
                from = to;
            }
        }

        return line;
    }

    // Unicode's rules for mixed directions, without explicit embeddings. Odd levels run from right to left.
    void FindLevels()
    {
        var kinds = letters.ConvertAll(letter => DirectionOf(letter.First));
        if (!kinds.Contains(Direction.RightToLeft))
            return;

        var main = kinds.Find(kind => kind is Direction.LeftToRight or Direction.RightToLeft);
        var strong = main;
        for (var i = 0; i < kinds.Count; i++)
        {
            var inNumber = i > 0 && kinds[i - 1] == Direction.Digit
                && (letters[i].First.Value == '%' || (",.:/+-".Contains(text[letters[i].Start])
                    && i + 1 < kinds.Count && kinds[i + 1] == Direction.Digit));
            if (inNumber || kinds[i] == Direction.Digit)
                kinds[i] = strong == Direction.LeftToRight ? strong : Direction.Digit;
            else if (kinds[i] != Direction.None)
                strong = kinds[i];
        }

        var openBrackets = new Stack<Direction>();
        for (var i = 0; i < kinds.Count; i++)
        {
            var (kind, first) = (kinds[i], letters[i].First.Value);
            if (first is ')' or ']' && openBrackets.Count > 0)
                kind = kinds[i] = openBrackets.Pop();
            else if (kind == Direction.None)
                kind = Neighbour(i, -1) == Neighbour(i, 1) ? Neighbour(i, 1) : main;
            if (first is '(' or '[')
                openBrackets.Push(kind);
            letters[i].Level = kind == Direction.RightToLeft ? 1 : kind == main ? 0 : 2;
        }

        Direction Neighbour(int at, int step)
        {
            while (at >= 0 && at < kinds.Count && kinds[at] == Direction.None)
                at += step;
            if (at < 0 || at == kinds.Count)
                return main;
            return kinds[at] == Direction.Digit ? Direction.RightToLeft : kinds[at];
        }
    }

    void Shape(int from, int to, float size)
    {
        var (first, last) = (letters[from], letters[to - 1]);
        var backwards = first.Level % 2 == 1;
        Shaping.ClearContents();
        Shaping.AddUtf16(text, first.Start, last.Start + last.Length - first.Start);
        Shaping.Direction = backwards ? HarfBuzzSharp.Direction.RightToLeft : HarfBuzzSharp.Direction.LeftToRight;
        Shaping.GuessSegmentProperties();
        var unit = first.Font.Shape(Shaping, size);

        ReadOnlySpan<GlyphInfo> glyphs = Shaping.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> places = Shaping.GetGlyphPositionSpan();
        var owner = backwards ? to - 1 : from;
        for (var i = 0; i < glyphs.Length; i++)
        {
            while (glyphs[i].Cluster < letters[owner].Start)
                owner--;
            while (glyphs[i].Cluster >= letters[owner].Start + letters[owner].Length)
                owner++;

            var letter = letters[owner];
            var offset = new Vector2(letter.Advance + places[i].XOffset * unit, -places[i].YOffset * unit);
            letter.Glyphs.Add(((ushort)glyphs[i].Codepoint, offset));
            letter.Advance += places[i].XAdvance * unit;
        }
    }

    int EndOfLine(int from, float width)
    {
        var (best, bestRating, used) = (from, 0, 0f);
        for (var i = from; i < letters.Count; i++)
        {
            if (i > from && MayBreakBefore(i))
            {
                var rating = letters[i - 1].IsSpace
                    ? JapanesePhrases.Best
                    : JapanesePhrases.Rate(text[letters[i].Start], text[letters[i - 1].Start]);
                if (JapanesePhrases.Prefer(rating, i - from, bestRating, best - from))
                    (best, bestRating) = (i, rating);
            }

            used += letters[i].Advance;
            if (used > width && i > from && !letters[i].IsSpace)
                return best > from ? best : i;
        }

        return letters.Count;
    }

    bool MayBreakBefore(int at)
    {
        var (before, after) = (letters[at - 1], letters[at]);
        if (after.IsSpace || NeverFirst.Contains(text[after.Start]) || NeverLast.Contains(text[before.Start]))
            return false;
        return before.IsSpace || before.First.Value is '-' or 0x200B || before.StandsAlone || after.StandsAlone;
    }

    /// <summary>What a reader sees as one letter; it may be several characters and several glyphs.</summary>
    public sealed class Letter(int start, int length, Rune first, FontFile font)
    {
        public int Start => start;

        public int Length => length;

        public Rune First => first;

        public FontFile Font => font;

        public int Level { get; set; }

        public float Advance { get; set; }

        public List<(ushort Id, Vector2 Offset)> Glyphs { get; } = new(1);

        public bool IsSpace => first.Value is ' ' or 0x3000;

        /// <summary>Chinese, Japanese and emoji need no space to begin a new line.</summary>
        public bool StandsAlone => first.Value is (>= 0x2E80 and <= 0x9FFF) or (>= 0xFF00 and <= 0xFFEF) or >= 0x1F000;
    }
}
