using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Dravon;

/// <summary>
/// A font of the UI: its glyphs, their widths, the measures of its lines and the material that draws them.
/// </summary>
public sealed partial class UIFont
{
    public enum FontType
    {
        /// <summary>A prepared sheet of glyphs with its table.</summary>
        Bitmap,

        /// <summary>A <see cref="DynamicFont"/>, which fills a texture of its own.</summary>
        Dynamic,

        /// <summary>A font file whose glyphs go into the shared atlas as they are needed.</summary>
        System,
    }

    public enum FontSpacing
    {
        Native,
        ForcedProportional,

        /// <summary>All digits equally wide, so that a counting number stands still.</summary>
        ForcedProportionalNumericOnly,
    }

    /// <summary>Beyond Latin, Greek and Cyrillic no pair of glyphs is kerned.</summary>
    const int LastKernedCode = 0x52F;

    static readonly HashSet<string> LoadedFonts = [];

    public FontType Type;

    /// <summary>For a system font also the name of its file.</summary>
    public string Name = "";

    public string FamilyName = "";
    public bool FixedWidthDigits;
    public float ScaleAdjustment = 1;

    /// <summary>
    /// Its glyph stands in for all that the font lacks. A system font must have none, or it renders nothing new.
    /// </summary>
    public int MissingCharacterID;

    public int DynamicFontSizeSD = 16;
    public int DynamicFontSizeHD = 32;
    public string ImageResourceSD = "";
    public string ImageResourceHD = "";
    public string InfoResourceSD = "";
    public string InfoResourceHD = "";
    public string MaterialResourceSD = "";
    public string MaterialResourceHD = "";
    public int SpacingAdjustXSD;
    public int SpacingAdjustXHD;
    public int SpacingAdjustYSD;
    public int SpacingAdjustYHD;
    public int CharacterBorderSD;
    public int CharacterBorderHD;
    public int ShoeboxOffsetSD;
    public int ShoeboxOffsetHD;
    public int ShoeboxYAdjustSD;
    public int ShoeboxYAdjustHD;
    public FontInformation FontInfoSD = new();
    public FontInformation FontInfoHD = new();

    /// <summary>In pixels of the SD size, like <see cref="DropShadowSize"/>.</summary>
    public float OutlineSize;

    public float DropShadowSize;
    public UIFontStyle?[]? FallbackFontStyles;

    /// <summary>Glyphs are stored as distances from their edge, and stay sharp at any scale.</summary>
    public bool GenerateSDF;

    DynamicFont? dynamicFontAsset;
    Texture? image;
    UIDefinition previousDefinition = UIDefinition.Invalid;
    CharInformation? missingCharacter;
    bool initialising;

    /// <summary>The height of a line for each pixel of the font's size.</summary>
    float fontScaler = 1;

    static UIFont() => GameLoop.OnReset(LoadedFonts.Clear);

    public DynamicFont? DynamicFontAsset
    {
        get => dynamicFontAsset;
        set => SetDynamicFont(value, reset: true);
    }

    /// <summary>The description for the present definition; null before <see cref="Init"/>.</summary>
    [Runtime]
    public FontInformation? FontInfo { get; private set; }

    [Runtime]
    public Material? FontMaterial { get; private set; }

    [Runtime]
    public int DynamicFontSize { get; private set; }

    /// <summary>How many pixels of the present size make one of the SD size.</summary>
    [Runtime]
    public float DynamicFontScaler { get; private set; }

    public int SpacingAdjustX => previousDefinition == UIDefinition.SD ? SpacingAdjustXSD : SpacingAdjustXHD;

    public int SpacingAdjustY => previousDefinition == UIDefinition.SD ? SpacingAdjustYSD : SpacingAdjustYHD;

    public int ShoeboxYAdjust => previousDefinition == UIDefinition.SD ? ShoeboxYAdjustSD : ShoeboxYAdjustHD;

    /// <summary>Texts can be laid out. To draw them takes the glyphs' texture too.</summary>
    internal bool CanMeasure => FontInfo != null && FontMaterial != null;

    internal bool CanDraw => CanMeasure && FontMaterial!.MainTexture != null;

    internal bool IsDistanceField => GenerateSDF && Type == FontType.System;

    /// <summary>Prepares the font, and its fallbacks, for a definition. It may be called again at any time.</summary>
    public void Init(UIDefinition definition, UIFontStyle style)
    {
        if (initialising)
            return; // the fallbacks have led back here

        previousDefinition = definition;
        FontInfo = definition == UIDefinition.SD ? FontInfoSD : FontInfoHD;
        switch (Type)
        {
            case FontType.Bitmap:
                LoadResources(definition);
                RebuildDictionaries();
                break;
            case FontType.Dynamic:
                LoadDynamicFontResources();
                break;
            case FontType.System:
                LoadSystemFontResources();
                ProcessFontInfo(definition, style);
                break;
        }

        if (FontMaterial == null)
            FontMaterial = UIShaders.NewMaterial(UIShaders.Transparent);
        if (FontMaterial != null)
            PrepareMaterial(FontMaterial);
        missingCharacter = FontInfo.CharacterMap.GetValueOrDefault(MissingCharacterID);

        initialising = true;
        foreach (var fallback in FallbackFontStyles ?? [])
            fallback.Alive?.Font?.Init(UIManager.Definition, fallback!);
        initialising = false;
    }

    /// <summary>Answers with the missing character's glyph, if the font has one, for a code it lacks.</summary>
    public bool GetCharacterInformation(int code, [NotNullWhen(true)] out CharInformation? glyph)
    {
        if (FontInfo == null || !FontInfo.CharacterMap.TryGetValue(code, out glyph))
            glyph = missingCharacter;
        return FontInfo != null && glyph != null;
    }

    /// <summary>How far the pen moves for a character. A glyph that is not there yet is rendered now.</summary>
    /// <param name="previousCharacter">0 for none.</param>
    /// <param name="lineStart">The glyph's image begins at the edge, whatever its bearing.</param>
    public float CharacterWidth(
        int character,
        ReadOnlySpan<char> characterString,
        int previousCharacter,
        UIFontStyle style,
        FontSpacing fontSpacing,
        bool lineStart)
    {
        if (FontInfo == null)
            return 0;

        if (!GetCharacterInformation(character, out var glyph) && Type != FontType.Bitmap && !IsControl(character))
        {
            FontInfo.RequestString.Append(characterString);
            RequestCharactersInTexture(style);
            _ = GetCharacterInformation(character, out glyph);
        }

        if (glyph == null || glyph.CharID == -1)
            return 0;

        var width = fontSpacing switch
        {
            FontSpacing.ForcedProportional => FontInfo.MaxCharacterWidth,
            FontSpacing.ForcedProportionalNumericOnly when char.IsDigit(characterString[0]) => FontInfo.MaxNumericWidth,
            FontSpacing.Native or FontSpacing.ForcedProportionalNumericOnly =>
                Kerning(previousCharacter, glyph.CharID) + glyph.AdvanceX,
        };
        return lineStart ? width - glyph.OffsetX : width;
    }

    /// <summary>What the pair adds to the advance of its left glyph.</summary>
    public float Kerning(int left, int right)
    {
        if (left == 0 || FontInfo == null || !FontInfo.CharacterMap.TryGetValue(left, out var glyph))
            return 0;
        if (glyph.KerningInfo != null && glyph.KerningInfo.TryGetValue(right, out var known))
            return known;

        // A system font that brings no table of its own asks its file, once for each pair.
        var askFile = Type == FontType.System && FontInfo.CharacterInfo.Length == 0;
        if (!askFile || left is <= ' ' or > LastKernedCode || right is <= ' ' or > LastKernedCode)
            return 0;

        glyph.KerningInfo ??= [];
        return glyph.KerningInfo[right] = TextRaster.Kerning(Name, DynamicFontSize, left, right);
    }

    /// <summary>Renders the characters that have gathered in the description's request text.</summary>
    public void RequestCharactersInTexture(UIFontStyle style)
    {
        if (FontInfo == null)
            return;

        var characters = FontInfo.RequestString.ToString();
        if (dynamicFontAsset != null)
        {
            dynamicFontAsset.RequestCharactersInTexture(characters);
            RebuildDictionaries();
        }
        else if (Type == FontType.System)
        {
            FontInfo.RequestString.Clear();
            UIFontManager.RequestCharactersInTexture(characters, style);
        }
    }

    public void SetDynamicFont(DynamicFont? font, bool reset)
    {
        if (font == null || Type != FontType.Dynamic)
            return;

        dynamicFontAsset = font;
        if (FontInfo != null)
        {
            if (reset)
                FontInfo.RequestString.Clear();

            // The next text to be laid out finds the font not ready, and has it take up the new texture.
            FontInfo.CharacterMap.Clear();
            FontInfo = null;
        }

        TextureRebuildCallback();
    }

    public void TextureRebuildCallback()
    {
        if (Type == FontType.Dynamic)
            RebuildDictionaries();
        EventManager.BroadcastEvent(UIFontManager.FontChanged, null, null);
    }

    public bool Equals(UIFont? other) => Name == other?.Name;

    /// <summary>Typographic quotes become plain ones, and half a surrogate pair becomes U+FFFD.</summary>
    public static void ValidateString(ref string text)
    {
        // The class library's searches for a range allocate, and every text that changes comes here twice.
        var (quotes, surrogates) = (false, false);
        foreach (var unit in text)
        {
            quotes |= unit is '\u2018' or '\u2019' or '\u201A' or '\u201C' or '\u201D' or '\u201E';
            surrogates |= char.IsSurrogate(unit);
        }

        if (quotes)
        {
            text = text
                .Replace('\u2018', '\'').Replace('\u2019', '\'').Replace('\u201A', '\'')
                .Replace('\u201C', '"').Replace('\u201D', '"').Replace('\u201E', '"');
        }

        if (!surrogates)
            return;

        // The encoder replaces what it cannot pair.
        var mended = Encoding.UTF8.GetString(Encoding.UTF8.GetBytes(text));
        if (mended != text)
            text = mended;
    }

    /// <summary>Joins Arabic letters and puts right-to-left runs into the order in which they are seen.</summary>
    public static string ArabicShaping(string text) => RightToLeft.Shape(text);

    public static void SafeDestroy(EngineObject? what) => EngineObject.Destroy(what);

    internal static bool IsControl(int code) => code is '\t' or '\n' or '\r';
}
