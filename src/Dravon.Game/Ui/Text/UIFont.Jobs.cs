namespace Dravon;

public sealed partial class UIFont
{
    /// <summary>How a text is to be set, apart from its font.</summary>
    /// <param name="IsAlphaTexture">The target has one channel; the shader gives the colours.</param>
    /// <param name="IsBlackOnWhite">For coloured targets only.</param>
    /// <param name="IsMultiLine">Otherwise line breaks are dropped and the width is not limited.</param>
    /// <param name="UseGlyphSize">The image holds the ink only, as the atlas wants it.</param>
    public readonly record struct JobOptions(
        Alignment Alignment,
        bool IsAlphaTexture,
        bool IsBlackOnWhite,
        bool IsMultiLine,
        bool UseGlyphSize,
        int MaxWidthPixels,
        int MaxHeightPixels)
    {
        public static JobOptions OneGlyph => new(Alignment.Left, true, false, false, true, 8192, 8192);
    }

    const int TextureAlign = 4;
    const int SingleLineWidth = 65536;

    /// <summary>How far a distance field reaches beyond the outline, for its soft edge in the smallest texts.</summary>
    const float FieldMargin = 1.75f;

    /// <summary>The darkest line of the game. One-channel texts get it from their shader.</summary>
    static readonly Colour Ink = Colour.Parse("#14232f");

    public static bool RegisterFontAsset(string fontName, string familyName) =>
        QORFont.QORFont_RegisterFontAsset(fontName, $"Fonts/{fontName}.ttf");

    public static void ScheduleJob(string text, UIFontStyle style, in JobOptions options, Texture? textureID) =>
        ScheduleJob(text, style.Font!.RasterStyle(), options, textureID);

    public static void ScheduleJob(string text, UISystemFontStyle style, in JobOptions options, Texture? textureID)
    {
        var font = style.Font!;
        var raster = new TextStyle(font.Name, UIUtility.AdjustForDefinition(font.FontSize))
        {
            Bold = font.Bold,
            Italic = font.Italic,
            Outline = UIUtility.AdjustForDefinition(font.OutlineSize),
            Shadow = UIUtility.AdjustForDefinition(font.DropShadowSize),
        };
        ScheduleJob(text, raster, options, textureID);
    }

    /// <summary>
    /// Replaces the job of that texture. Its metrics can be read at once; <see cref="ProcessJob"/> draws it.
    /// </summary>
    public static void ScheduleJob(string text, in TextStyle font, in JobOptions options, Texture? textureID)
    {
        if (!options.IsMultiLine)
            text = text.Replace("\r\n", "").Replace("\n", "");

        var inverted = options is { IsBlackOnWhite: true, IsAlphaTexture: false };
        var dark = options.IsAlphaTexture ? Colour.Black : Ink;
        var style = font with
        {
            Align = (TextAlign)options.Alignment,
            Tight = options.UseGlyphSize,
            MaxWidth = options.IsMultiLine ? int.Max(1, options.MaxWidthPixels) : SingleLineWidth,
            MaxHeight = options.MaxHeightPixels,
            Fill = inverted ? dark : Colour.White,
            Edge = inverted ? Colour.White : dark,
        };
        QORFont.QORFont_ScheduleJob(text, style, TextureAlign, textureID);
    }

    public static void ScheduleJobQuery(string text, UIFontStyle fontStyle, Texture? textureID) =>
        ScheduleJob(text, fontStyle, JobOptions.OneGlyph, textureID);

    public static float GetFontMetric(Texture? textureID, TextMetrics metric) =>
        QORFont.QORFont_GetTextMetric(textureID, metric);

    public static GlyphMetrics GetGlyphMetrics(Texture? textureID) => QORFont.QORFont_GetGlyphMetrics(textureID);

    public static void UpdateTextureOffset(Texture? textureID, int x, int y) =>
        QORFont.QORFont_UpdateTextureOffset(textureID, x, y);

    public static void ProcessJob(Texture? textureID) => QORFont.QORFont_ProcessJob(textureID);

    public static void RemoveJob(Texture? textureID) => QORFont.QORFont_RemoveJob(textureID);

    TextStyle RasterStyle() => new(Name, DynamicFontSize)
    {
        Outline = OutlineSize * DynamicFontScaler,
        Shadow = DropShadowSize * DynamicFontScaler,
        DistanceField = GenerateSDF,
        Spread = MathF.Ceiling(OutlineSize + FieldMargin) * DynamicFontScaler,
    };
}
