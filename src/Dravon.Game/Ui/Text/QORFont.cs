namespace Dravon;

/// <summary>Texts that wait to be drawn, one for each texture. A job for no texture only measures.</summary>
static class QORFont
{
    sealed class Job(string text, TextStyle style, int textureAlign)
    {
        public readonly string Text = text;
        public readonly TextStyle Style = style;
        public readonly TextMetrics Metrics = TextRaster.Measure(text, style);
        public readonly int TextureAlign = textureAlign;
        public (int X, int Y) Offset;
        public bool Drawn;
    }

    static readonly Dictionary<int, Job> Jobs = [];

    static QORFont() => GameLoop.OnReset(Jobs.Clear);

    /// <summary>An installed font of that name wins over the one that comes with the program.</summary>
    public static bool QORFont_RegisterFontAsset(string fontName, string relativePath)
    {
        var installed = Path.Combine(Files.Data, "StreamingAssets", relativePath);
        return File.Exists(installed) ? TextRaster.AddFont(fontName, installed) : TextRaster.Has(fontName, ' ');
    }

    /// <summary>Replaces the texture's job. Its metrics can be read at once.</summary>
    public static void QORFont_ScheduleJob(string text, in TextStyle style, int textureAlign, Texture? texture)
    {
        // A whole text that is laid out again as it was need not be set and drawn again.
        if (!style.Tight && JobOf(texture) is { } known && known.Text == text && known.Style == style)
            return;

        Jobs[KeyOf(texture)] = new(text, style, textureAlign);
    }

    public static void QORFont_RemoveJob(Texture? texture) => Jobs.Remove(KeyOf(texture));

    public static float QORFont_GetTextMetric(Texture? texture, UIFont.TextMetrics metric)
    {
        var metrics = JobOf(texture)?.Metrics ?? default;
        return metric switch
        {
            UIFont.TextMetrics.Height => metrics.LineHeight,
            UIFont.TextMetrics.Ascent => metrics.Ascent,
            UIFont.TextMetrics.Descent => metrics.Descent,
            UIFont.TextMetrics.AdvanceX => metrics.Advance,
        };
    }

    public static UIFont.GlyphMetrics QORFont_GetGlyphMetrics(Texture? texture)
    {
        if (JobOf(texture) is not { } job)
            return default;

        // Filtering reads one texel beyond the image, and the glyph in the row below looks upward for its shadow.
        var image = job.Metrics;
        var guard = job.Style.DistanceField ? (int)MathF.Ceiling(MathF.Max(job.Style.Shadow, job.Style.Size / 16)) : 0;
        var width = (image.Width + job.TextureAlign) / job.TextureAlign * job.TextureAlign;
        return new(image.Width, image.Height, image.BearingX, image.BearingY, width, image.Height + 1 + guard);
    }

    public static void QORFont_UpdateTextureOffset(Texture? texture, int x, int y) => JobOf(texture)?.Offset = (x, y);

    /// <summary>A glyph is drawn at its offset; a whole text gives the texture its own size.</summary>
    public static void QORFont_ProcessJob(Texture? texture)
    {
        if (texture == null || JobOf(texture) is not { Drawn: false } job)
            return;

        job.Drawn = true;
        if (!job.Style.Tight)
        {
            var size = QORFont_GetGlyphMetrics(texture);
            texture.Resize(size.TextureWidth, size.TextureHeight);
        }

        TextRaster.Draw(texture, job.Offset.X, job.Offset.Y, job.Text, job.Style);
    }

    static Job? JobOf(Texture? texture) => Jobs.GetValueOrDefault(KeyOf(texture));

    static int KeyOf(Texture? texture) => texture == null ? 0 : texture.Id;
}
