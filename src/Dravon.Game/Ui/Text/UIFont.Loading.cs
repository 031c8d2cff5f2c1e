/*
 * Gets a font ready to measure and draw by filling the image, material and FontInfo that the rest
 * of the class reads. Init first sets FontInfo and the definition, on which the spacing properties
 * depend, then takes one path for each font type. A bitmap font loads its sheet and indexes its
 * table, a dynamic font borrows its asset's texture and is indexed when glyphs are requested, and
 * a system font uses the shared atlas and measures itself through raster jobs. PrepareMaterial
 * comes last, as it needs the results.
 */
namespace Dravon;

public sealed partial class UIFont
{
    /// <summary>The bare name by which a packaged resource is found; empty for a path outside the resources.</summary>
    public static string GetResourceName(string path) =>
        path.Contains("resources/", StringComparison.OrdinalIgnoreCase) ? Path.GetFileNameWithoutExtension(path) : "";

    /// <summary>
    /// "resources/Fonts/Title.png" is looked up as "Title"; a path outside the resources gives null
    /// without a search.
    /// </summary>
    internal static T? LoadResource<T>(string path) where T : EngineObject =>
        GetResourceName(path) is { Length: > 0 } name ? Packaged.Find<T>(name) : null;

    /// <summary>Once for each name; one that failed is tried again the next time.</summary>
    internal static void RegisterOnce(string fontName, string familyName)
    {
        if (!LoadedFonts.Contains(fontName) && RegisterFontAsset(fontName, familyName))
            LoadedFonts.Add(fontName);
    }

    /// <summary>Tells a material of the text shader how to read this font's glyphs.</summary>
    internal void PrepareMaterial(Material material)
    {
        material.MainTexture = image;
        UIShaders.UseVertexColours(material, true);
        if (!IsDistanceField)
            return;

        // The shader gets the same measures the glyphs are rasterised with. An outline of 1 at
        // scaler 2 gives a spread of ceil(1 + 1.75) * 2 = 6.
        var style = RasterStyle();
        material.Set("_Field", new Vector4(style.Spread, style.Outline, style.Shadow, FontInfo!.ScaleH));
    }

    void LoadResources(UIDefinition definition)
    {
        var hd = definition == UIDefinition.HD;
        image = LoadResource<Texture>(hd ? ImageResourceHD : ImageResourceSD);
        if (LoadResource<Material>(hd ? MaterialResourceHD : MaterialResourceSD).Alive is { } material)
            TakeMaterial(new Material(material));
    }

    void LoadDynamicFontResources()
    {
        if (dynamicFontAsset == null)
            return;

        image = dynamicFontAsset.Texture;
        TakeMaterial(UIShaders.NewMaterial(UIShaders.TextBasic));
        dynamicFontAsset.TextureRebuildCallback ??= TextureRebuildCallback;
    }

    /// <summary>
    /// Registration comes first because the measuring jobs that follow ask for the font by Name.
    /// </summary>
    void LoadSystemFontResources()
    {
        RegisterOnce(Name, FamilyName);
        image = UIFontManager.FontAtlasTexture;
        var path = UIManager.Definition == UIDefinition.HD ? MaterialResourceHD : MaterialResourceSD;
        var material = LoadResource<Material>(path);

        // Shared materials are told apart by name, and this one carries the font's measures.
        TakeMaterial(material == null
            ? null
            : new Material(material) { Name = $"{material.Name} {DynamicFontSizeSD} {OutlineSize} {DropShadowSize}" });
    }

    /// <summary>
    /// Destroys the material held before, so callers must hand over one of their own, never the
    /// packaged resource itself. After null, Init puts a plain transparent material in its place.
    /// </summary>
    void TakeMaterial(Material? material)
    {
        SafeDestroy(FontMaterial);
        FontMaterial = material;
    }

    /// <summary>Measures the lines of a system font.</summary>
    void ProcessFontInfo(UIDefinition definition, UIFontStyle style)
    {
        var info = FontInfo!;
        var hd = definition == UIDefinition.HD;
        DynamicFontSize = hd ? DynamicFontSizeHD : DynamicFontSizeSD;
        DynamicFontScaler = hd ? DynamicFontSizeHD / int.Max(1, DynamicFontSizeSD) : 1;
        info.ScaleW = image!.Width;
        info.ScaleH = image.Height;
        info.MaxCharacterWidth = 0;
        // Has to run before the line height is worked out, because it also sets fontScaler.
        SystemFontCalculateMaxNumericWidth(style, info);

        // The null texture serves as the key of a job that is only measured: its metrics are read,
        // then it is removed undrawn.
        ScheduleJobQuery("A", style, null);
        var capitalTop = GetGlyphMetrics(null).BearingY;
        var descent = GetFontMetric(null, TextMetrics.Descent);
        info.Ascent = GetFontMetric(null, TextMetrics.Ascent);
        RemoveJob(null);

        var effects = (DropShadowSize + OutlineSize) * DynamicFontScaler;
        // With fontScaler 1.25, size 32 and effects of 2, 42.5 is cut to 42 before the spacing is
        // added.
        info.LineHeight = (int)(fontScaler * (DynamicFontSize + effects)) + SpacingAdjustY;
        // Room below the baseline less room above the capital: descent 8, ascent 30 and capital
        // top 24 without outline give 8 - 6 = 2.
        info.MidlineAdjust = descent - (info.Ascent - capitalTop + 2 * OutlineSize * DynamicFontScaler);
    }

    void SystemFontCalculateMaxNumericWidth(UIFontStyle style, FontInformation info)
    {
        var spacing = SpacingAdjustX * DynamicFontScaler;
        info.MaxNumericWidth = 0;
        foreach (var digit in "0123456789")
        {
            ScheduleJobQuery(digit.ToString(), style, null);
            var advance = GetFontMetric(null, TextMetrics.AdvanceX);
            // Each digit overwrites this, so the value from 9 is the one that stays.
            fontScaler = GetFontMetric(null, TextMetrics.Height) / DynamicFontSize;

            var width = advance + spacing;
            if (advance == 0)
            {
                // A digit without an advance takes the listed one, scaled, or else the width of
                // its image plus spacing.
                var listed = Array.Find(info.CharacterInfo, glyph => glyph.CharID == digit);
                width = listed != null ? fontScaler * listed.AdvanceX : GetGlyphMetrics(null).GlyphWidth + spacing;
            }

            RemoveJob(null);
            info.MaxNumericWidth = MathF.Max(info.MaxNumericWidth, (int)width);
        }
    }

    void RebuildDictionaries()
    {
        if (FontInfo == null)
            return;

        FontInfo.CharacterMap.Clear();
        if (Type == FontType.Dynamic)
        {
            if (dynamicFontAsset != null)
                ListDynamicGlyphs(dynamicFontAsset, FontInfo);
            return;
        }

        foreach (var glyph in FontInfo.CharacterInfo)
        {
            FontInfo.CharacterMap.TryAdd(glyph.CharID, glyph);
            glyph.TakeKerning(glyph, 1);
        }
    }

    void ListDynamicGlyphs(DynamicFont font, FontInformation info)
    {
        info.ScaleW = font.Texture.Width;
        info.ScaleH = font.Texture.Height;
        int top = int.MaxValue, bottom = int.MinValue;
        foreach (var entry in font.CharacterInfo)
        {
            // UvY is counted from the opposite edge to Place: in a texture 256 high, a YMax of 40
            // becomes 216.
            var glyph = new CharInformation
            {
                CharID = entry.Code,
                AdvanceX = (int)entry.Advance + SpacingAdjustX,
                UvX = entry.Place.X,
                UvY = font.Texture.Height - entry.Place.YMax,
                UvW = (short)entry.Place.Width,
                UvH = (short)entry.Place.Height,
                W = entry.Place.Width,
                H = entry.Place.Height,
                OffsetX = entry.BearingX,
                OffsetY = -entry.BearingY,
            };
            top = int.Min(top, glyph.OffsetY);
            bottom = int.Max(bottom, glyph.OffsetY + glyph.H);
            info.CharacterMap.TryAdd(glyph.CharID, glyph);
        }

        // Offsets run downwards, so a top of -20 and a bottom of 4 span 24. The count check keeps
        // the starting extremes of an empty font out of the sum.
        if (info.CharacterMap.Count > 0 && bottom - top > info.LineHeight)
            info.LineHeight = ShoeboxYAdjust + (bottom - top) + SpacingAdjustY;

        // The tallest glyph starts at the top of the line.
        foreach (var glyph in info.CharacterMap.Values)
            glyph.OffsetY += ShoeboxYAdjust - top;
    }
}
