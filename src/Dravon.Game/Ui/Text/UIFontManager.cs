namespace Dravon;

/// <summary>
/// The one texture that holds the glyphs of all system fonts. When it is full it is wiped, and all texts ask again.
/// </summary>
public sealed partial class UIFontManager : MonoSingletonAuto<UIFontManager>
{
    /// <summary>
    /// A glyph of a style, known by the description of the font that stood behind the style when it was rendered.
    /// </summary>
    readonly record struct CharStylePair(int C, UIFont.FontInformation Style);

    /// <summary>The event that makes every text with a dynamic or system font build itself again.</summary>
    public const string FontChanged = "FontChanged";

    const int DefaultSide = 1024;

    static readonly HashSet<CharStylePair> CharacterInfoList = [];

    static Texture? fontAtlasTexture;
    static int fontAtlasWidth = DefaultSide;
    static int fontAtlasHeight = DefaultSide;
    static int scaledFontAtlasWidth;
    static int scaledFontAtlasHeight;
    static ShelfPacker packer = new(0, 0);
    static int lastWipeFrame = -1;

    static UIFontManager() => GameLoop.OnReset(() =>
    {
        ResetFontAtlas(DefaultSide, DefaultSide);
        lastWipeFrame = -1;
    });

    public static Texture FontAtlasTexture => fontAtlasTexture.Alive ?? CreateFontAtlas();

    /// <summary>Grows with every wipe: glyphs fetched under another number are gone.</summary>
    internal static int Generation { get; private set; }

    public static Texture CreateFontAtlas()
    {
        var factor = UIManager.Definition == UIDefinition.HD ? 2 : 1;
        scaledFontAtlasWidth = factor * fontAtlasWidth;
        scaledFontAtlasHeight = factor * fontAtlasHeight;
        fontAtlasTexture = new Texture(scaledFontAtlasWidth, scaledFontAtlasHeight, PixelFormat.Alpha8)
        {
            Name = "Glyphs",
            Wrap = Wrap.Clamp,
        };
        ForgetGlyphs();
        return fontAtlasTexture;
    }

    public static void ClearFontAtlas()
    {
        FontAtlasTexture.Resize(scaledFontAtlasWidth, scaledFontAtlasHeight);
        ForgetGlyphs();
    }

    /// <summary>The next use makes a new texture. The size is that of SD.</summary>
    public static void ResetFontAtlas(int width, int height)
    {
        ForgetGlyphs();
        DestroyNow(fontAtlasTexture);
        fontAtlasTexture = null;
        (fontAtlasWidth, fontAtlasHeight) = (width, height);
    }

    /// <summary>Reserves a place, wiping the atlas and announcing that if it must.</summary>
    /// <returns>Null for something that would not fit into an empty atlas.</returns>
    public static RectInt? PackRect(int width, int height)
    {
        if (width >= FontAtlasTexture.Width || height >= FontAtlasTexture.Height)
            return null;
        if (packer.Place(width, height) is { } place)
            return place;

        if (lastWipeFrame == Clock.Frame)
            Log.Warn("The texts on screen need more glyphs than the glyph atlas holds.");
        lastWipeFrame = Clock.Frame;
        ClearFontAtlas();
        EventManager.BroadcastEvent(FontChanged, null, null);
        return packer.Place(width, height);
    }

    /// <summary>Renders every glyph of the text that the style does not have yet.</summary>
    public static void RequestCharactersInTexture(ReadOnlySpan<char> characters, UIFontStyle style)
    {
        for (var i = 0; i < characters.Length; i++)
        {
            var start = i;
            _ = SplitMultiCodePointString(characters, ref i, out _, characters.Length - 1);
            RequestCharactersInTextureSingleGlyph(characters[start..(i + 1)], style);
        }
    }

    public static void RequestCharactersInTextureSingleGlyph(ReadOnlySpan<char> characters, UIFontStyle style)
    {
        if (characters.IsEmpty || style.ReadyFont()?.FontInfo is not { } info)
            return;

        var pair = new CharStylePair(KeyOf(characters), info);
        if (CharacterInfoList.Contains(pair))
            return;

        // Noted afterwards: rendering it may wipe the atlas, and the list with it.
        if (ProcessCharacter(pair.C, characters.ToString(), style) is { } glyph)
            info.CharacterMap[pair.C] = glyph;
        CharacterInfoList.Add(pair);
    }

    /// <summary>
    /// The table entry for a glyph in the style or, depth first, in its fallbacks. The style becomes the one that has
    /// it.
    /// </summary>
    public static UIFont.CharInformation? GetCharInfoAndStyle(int key, ref UIFontStyle style) =>
        Search(key, ref style, []);

    static UIFont.CharInformation? Search(int key, ref UIFontStyle style, List<UIFontStyle> visited)
    {
        if (visited.Contains(style) || style.Font is not { FontInfo: { } info } font)
            return null;

        visited.Add(style);
        if (Array.Find(info.CharacterInfo, glyph => glyph.CharID == key) is { } own)
            return own;

        foreach (var candidate in font.FallbackFontStyles ?? [])
        {
            var fallback = candidate;
            if (fallback == null || Search(key, ref fallback, visited) is not { } found)
                continue;

            style = fallback;
            return found;
        }

        return null;
    }

    static UIFont.CharInformation? ProcessCharacter(int key, string text, UIFontStyle style)
    {
        var reference = GetCharInfoAndStyle(key, ref style);
        var font = style.Font!;
        var textureID = FontAtlasTexture;
        UIFont.ScheduleJob(text, style, UIFont.JobOptions.OneGlyph, textureID);
        var image = UIFont.GetGlyphMetrics(textureID);
        var measuredAdvance = UIFont.GetFontMetric(textureID, UIFont.TextMetrics.AdvanceX);
        var referenceScale = UIFont.GetFontMetric(textureID, UIFont.TextMetrics.Height) / font.FontInfo!.LineHeight;
        if (PackRect(image.TextureWidth, image.TextureHeight) is not { } place)
            return null;

        UIFont.UpdateTextureOffset(textureID, place.X, place.Y);
        UIFont.ProcessJob(textureID);

        var spacing = UIUtility.AdjustForDefinition(font.SpacingAdjustX);
        var advance = measuredAdvance + spacing;
        if (measuredAdvance == 0 && reference != null)
            advance = referenceScale * reference.AdvanceX;
        else if (measuredAdvance == 0 && !font.IsDistanceField)
            advance = image.BearingX + image.GlyphWidth + spacing;

        // The outlines of the words on both sides would close the gap. A no-break space stays narrow: it parts
        // thousands, and numbers from their units.
        if (key == ' ' && font.IsDistanceField)
            advance += font.OutlineSize * font.DynamicFontScaler;

        // An outline drawn into the glyph would lie over the letter that it joins. That of a distance field lies below.
        var crop = 0;
        if (image.BearingX < 0 && !font.IsDistanceField && IsRandALCat(key))
            crop = (int)MathF.Ceiling(UIUtility.AdjustForDefinition(font.OutlineSize) - image.BearingX);

        var glyph = new UIFont.CharInformation
        {
            CharID = key,

            // A distance field is drawn at any scale: whole pixels would only unsettle its spacing.
            AdvanceX = font.IsDistanceField ? advance : (int)advance,
            UvX = place.X + crop,
            UvY = scaledFontAtlasHeight - place.Y - image.GlyphHeight,
            UvW = (short)(image.GlyphWidth - crop),
            UvH = (short)image.GlyphHeight,
            W = image.GlyphWidth - crop,
            H = image.GlyphHeight,
            OffsetX = image.BearingX + crop,
            OffsetY = font.SpacingAdjustY / 2 - image.BearingY,
        };
        if (reference != null)
            glyph.TakeKerning(reference, referenceScale);
        return glyph;
    }

    /// <summary>
    /// Also the fonts that no text on screen uses must forget, or they would show other letters later.
    /// </summary>
    static void ForgetGlyphs()
    {
        foreach (var (key, info) in CharacterInfoList)
            info.CharacterMap.Remove(key);
        CharacterInfoList.Clear();
        packer = new(scaledFontAtlasWidth, scaledFontAtlasHeight);
        Generation++;
    }
}
