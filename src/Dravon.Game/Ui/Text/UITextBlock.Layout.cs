using System.Runtime.InteropServices;

namespace Dravon;

public partial class UITextBlock
{
    /// <summary>One laid-out line, in pixels of the definition.</summary>
    /// <param name="EndIndex">Of its last code unit; spaces before a break are outside the line.</param>
    /// <param name="YAdjust">In a packed line: minus the offset of its highest glyph, unscaled.</param>
    public record struct TextLineInfo(
        int StartIndex, int EndIndex, int Words, float Width, float Height, float YAdjust, TextTokenInfo[] TokenInfo);

    /// <summary>A place where the line being read may end, and what it would be like then.</summary>
    readonly record struct LineBreak(int EndIndex, int NextStart, int Words, float Width, int Rating);

    const float WrapTolerance = 0.01f;

    readonly List<TextLineInfo> lineInfo = new(3);
    readonly List<TextTokenInfo> lineTokenInfo = [];

    /// <summary>From the font's pixels to those on screen, fitting included.</summary>
    float calculatedScale = 1;

    float fitScale = 1;

    bool fitted;

    // The lines break where they do in any room that holds the first of these widths but not the second.
    float widestKept;
    float narrowestWrapped;

    /// <summary>The width of the last line and the height of all.</summary>
    public Vector2 LastCharacterExtents =>
        lineInfo.Count == 0 ? default : new(lineInfo[^1].Width, SizeOfLines().Height);

    internal IReadOnlyList<TextLineInfo> LineInfo => lineInfo;

    bool IsSideways => TextOrientation is TextOrientationType.Right or TextOrientationType.Left;

    public static bool HasSpecialCaseForLineBreaks() => LineBreakRule() != null;

    public static bool CanLineBreak(int character, int prevCharacter) =>
        LineBreakRule()?.Invoke(character, prevCharacter) ?? true;

    protected override Size MeasureOverride(Size constraint)
    {
        if (decomposedGrid != null)
            return Size.Zero;

        var size = CalculateRequiredSize(constraint);
        if (DecomposeMethod == DecomposeMethodType.Callback && !inDecompose)
        {
            inDecompose = true;
            PopulateDecomposedStackPanel();
            inDecompose = false;
        }

        return size;
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        if (decomposedGrid != null)
            return Size.Zero;

        var size = LinesSuit(finalSize) ? SizeOfText() : CalculateRequiredSize(finalSize);
        InvalidateMesh();
        if (DecomposeMethod == DecomposeMethodType.Callback)
            return size;
        if (DecomposeMethod == DecomposeMethodType.Native)
            PopulateDecomposedGrid();
        return this.TakeRoom(finalSize, size);
    }

    Size CalculateRequiredSize(Size constraint)
    {
        var room = AlongLines(constraint);
        UpdateLineInfo(room.Width, room.Height, 1);
        return SizeOfText();
    }

    /// <summary>Whether what was measured last is also right for this room, as it is for most texts.</summary>
    bool LinesSuit(Size constraint)
    {
        var room = AlongLines(constraint);
        return !MeasureDirty && !fitted && FactorToFit(room.Width, room.Height) == 1
            && (SingleLine || (widestKept <= room.Width + WrapTolerance
                && narrowestWrapped > room.Width + WrapTolerance));
    }

    Size SizeOfText() => DecomposeMethod == DecomposeMethodType.Callback ? Size.Zero : AlongLines(SizeOfLines());

    /// <summary>Turns a size in the box into one in the direction of the lines, or the other way round.</summary>
    Size AlongLines(Size size) => IsSideways ? new(size.Height, size.Width) : size;

    Size SizeOfLines()
    {
        float width = 0, height = 0;
        foreach (var line in lineInfo)
        {
            width = MathF.Max(width, line.Width);
            height += line.Height;
        }

        return new(width, height);
    }

    internal void UpdateLineInfo(float constraintWidth, float constraintHeight, float fit)
    {
        if (FontStyle.Alive?.ReadyFont(toDraw: false) is not { } font)
            return;

        lineInfo.Clear();
        ColourStack.Clear();
        calculatedScale = FontScale * fit * font.ScaleAdjustment;
        fitScale = 1;
        (widestKept, narrowestWrapped) = (0, float.PositiveInfinity);
        var room = SingleLine ? float.PositiveInfinity : constraintWidth;
        for (var next = 0; next >= 0;)
            next = ReadLine(font, next, room);

        if (fit != 1)
            return;

        var factor = FactorToFit(constraintWidth, constraintHeight);
        fitted = factor != 1;
        if (!fitted)
            return;

        if (SingleLine)
            ScaleLines(factor);
        else
            UpdateLineInfo(constraintWidth, constraintHeight, factor);
    }

    /// <returns>1 for lines that may stay as they are.</returns>
    float FactorToFit(float roomWidth, float roomHeight)
    {
        if (ScaleToFit == ScaleToFitType.None)
            return 1;

        var size = SizeOfLines();
        var factor = roomWidth / size.Width;
        if (SingleLine)
            factor = MathF.Min(factor, roomHeight / size.Height);
        return float.IsFinite(factor) && TextPlacement.Wants(ScaleToFit, factor) ? factor : 1;
    }

    void ScaleLines(float factor)
    {
        calculatedScale *= factor;
        fitScale = factor;
        foreach (ref var line in CollectionsMarshal.AsSpan(lineInfo))
        {
            line.Width *= factor;
            line.Height *= factor;
        }
    }

    /// <summary>
    /// Lays out the line that begins at <paramref name="start"/>. A word wider than the room stays whole.
    /// </summary>
    /// <returns>Where the next line begins; -1 after the last.</returns>
    int ReadLine(UIFont font, int start, float room)
    {
        var breakRule = LineBreakRule();
        var last = Shown.Length - 1;
        LineBreak? bestBreak = null;
        int previous = 0, words = 0, endOfWord = start - 1;
        float width = 0, overhang = 0, wordOverhang = 0;
        var afterSpace = true;
        lineTokenInfo.Clear();

        for (var i = start; i <= last; i++)
        {
            var glyphStart = i;
            var glyph = GetCharacter(ref i, out var code, last);
            if (code == 0)
                continue;

            // A line takes its first glyph whatever its width, or there would be no end.
            if (breakRule != null && previous != 0 && breakRule(code, previous))
            {
                var rating = JapanesePhrases.Rate(code, previous);
                if (bestBreak is not { } best
                    || JapanesePhrases.Prefer(rating, glyphStart - start, best.Rating, best.NextStart - start))
                    bestBreak = new(glyphStart - 1, glyphStart, words, width + overhang, rating);
            }

            var space = code is ' ' or '\n';
            if (space && !afterSpace)
            {
                (endOfWord, wordOverhang) = (i - 1, overhang);
                bestBreak = new(endOfWord, i + 1, ++words, width + overhang, JapanesePhrases.Best);
            }

            afterSpace = space;
            if (code == '\n')
            {
                AddLineInfo(font, start, endOfWord, words, width + wordOverhang);
                return i + 1;
            }

            if (code != SpecialCharacterImage)
            {
                var advance = font.CharacterWidth(code, glyph, previous, FontStyle!, FontSpacing, previous == 0);
                width += advance * calculatedScale;
            }
            else if (glyph.Length > 1)
            {
                lineTokenInfo.Add(ReadToken(glyph, i));
                width += lineTokenInfo[^1].Width;
            }

            overhang = EndAdjust(font, code);
            if (bestBreak is { } wrap)
            {
                if (width + overhang > room + WrapTolerance)
                {
                    narrowestWrapped = MathF.Min(narrowestWrapped, width + overhang);
                    AddLineInfo(font, start, wrap.EndIndex, wrap.Words, wrap.Width);
                    return wrap.NextStart;
                }

                widestKept = MathF.Max(widestKept, width + overhang);
            }

            previous = code;
        }

        AddLineInfo(font, start, last, words + 1, width + overhang);
        return -1;
    }

    /// <summary>How far the glyph's image reaches beyond its advance; negative for a space.</summary>
    float EndAdjust(UIFont font, int code) =>
        FontSpacing == UIFont.FontSpacing.Native && code != SpecialCharacterImage
            && font.GetCharacterInformation(code, out var glyph)
            ? (glyph.W - glyph.AdvanceX + glyph.OffsetX) * calculatedScale
            : 0;

    void AddLineInfo(UIFont font, int startIndex, int endIndex, int words, float width)
    {
        // Pictures beyond the break are read again with the next line.
        while (lineTokenInfo.Count > 0 && lineTokenInfo[^1].TokenIndex > endIndex)
            lineTokenInfo.RemoveAt(lineTokenInfo.Count - 1);

        var height = (PaddingAbove(font) + font.FontInfo!.LineHeight) * calculatedScale;
        foreach (var token in lineTokenInfo)
            height = MathF.Max(height, token.Height);

        var spacing = UIUtility.AdjustForDefinition(VerticalPackSpacing) * calculatedScale;
        var yAdjust = 0f;
        if (!VerticalPack)
            height += endIndex >= 0 ? spacing : 0;
        else if (InkOf(font, startIndex, endIndex) is var (top, bottom))
            (height, yAdjust) = ((bottom - top) * calculatedScale + spacing, -top);

        lineInfo.Add(new(startIndex, endIndex, words, width, height, yAdjust, lineTokenInfo.ToArray()));
    }

    (int Top, int Bottom)? InkOf(UIFont font, int startIndex, int endIndex)
    {
        int top = int.MaxValue, bottom = 0;
        for (var i = startIndex; i <= endIndex; i++)
        {
            _ = GetCharacter(ref i, out var code, endIndex);
            if (code == 0 || !font.GetCharacterInformation(code, out var glyph))
                continue;

            top = int.Min(top, glyph.OffsetY);
            bottom = int.Max(bottom, glyph.OffsetY + glyph.H);
        }

        return top == int.MaxValue ? null : (top, bottom);
    }

    static float PaddingAbove(UIFont font) =>
        font.FontInfo!.MidlineAdjust + (font.OutlineSize + font.DropShadowSize) * font.DynamicFontScaler;

    /// <returns>Null for the languages that break at spaces only.</returns>
    static Func<int, int, bool>? LineBreakRule() => LanguageManager.GameLanguage switch
    {
        "Japanese" => LineBreakRules.CanLineBreak_Japanese,
        "Chinese Simplified" => LineBreakRules.CanLineBreak_SimplifiedChinese,
        "Chinese Traditional" => LineBreakRules.CanLineBreak_TraditionalChinese,
        _ => null,
    };
}
