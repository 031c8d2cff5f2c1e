using SkiaSharp;

namespace Dravon.Engine;

/// <summary>The fonts by name, opened when first needed, and the order in which they stand in for each other.</summary>
static class FontShelf
{
    /// <summary>Lies inside the program, so that it can speak even when its files are missing.</summary>
    public const string BuiltIn = "Dosis-Bold";

    const string Emoji = "NotoColorEmoji", Japanese = "Japanese", Korean = "Korean";
    const string Simplified = "ChineseSimplified", Traditional = "ChineseTraditional";
    const char AsEmoji = '\uFE0F', KeyCap = '\u20E3';

    static readonly Dictionary<string, FontFile?> Fonts = new(StringComparer.OrdinalIgnoreCase);
    static string[] chain = ChainFor("");

    public static string Language
    {
        get;
        set => (field, chain) = (value, ChainFor(value.ToLowerInvariant().Replace('_', '-')));
    } = "";

    public static bool Add(string name, string file)
    {
        if (Read(file) is not { } font)
            return false;

        Fonts[name] = font;
        return true;
    }

    /// <summary>The built-in font if there is none of that name.</summary>
    public static FontFile Named(string name)
    {
        if (Find(name) is { } font)
            return font;

        Log.Warn($"There is no font \"{name}\".");
        return Fonts[name] = Find(BuiltIn)!;
    }

    /// <summary>The first font, from the wanted one on, that has all of what the reader sees as one letter.</summary>
    public static FontFile For(ReadOnlySpan<char> letter, string wanted)
    {
        if (letter.ContainsAny(AsEmoji, KeyCap) && Find(Emoji) is { } emoji && Covers(emoji, letter))
            return emoji;

        var first = Named(wanted);
        if (Covers(first, letter))
            return first;

        // The display fonts are narrow: a wide stand-in would burst the buttons.
        var heavy = wanted.EndsWith("ExtraBold", StringComparison.Ordinal);
        if (Find(heavy ? "NotoSansDisplay-CondensedBlack" : "NotoSansDisplay-CondensedBold") is { } narrow
            && wanted.StartsWith("Dosis", StringComparison.Ordinal) && Covers(narrow, letter))
        {
            return narrow;
        }

        foreach (var name in chain)
        {
            if (Find(name) is { } font && Covers(font, letter))
                return font;
        }

        return first;
    }

    // The four Asian fonts share characters but draw them differently: the player's own comes first.
    static string[] ChainFor(string language)
    {
        var own = language switch
        {
            ['j', 'a', ..] => Japanese,
            ['k', 'o', ..] => Korean,
            "zh-tw" or "zh-hk" or "zh-hant" => Traditional,
            _ => Simplified,
        };
        return
        [
            "NotoSans-Bold", "NotoSansArabic-Bold", "NotoSansHebrew-Bold", "NotoSansThai-Bold",
            .. new[] { own, Simplified, Japanese, Traditional, Korean }.Distinct(), Emoji,
        ];
    }

    static bool Covers(FontFile font, ReadOnlySpan<char> letter)
    {
        foreach (var rune in letter.EnumerateRunes())
        {
            var invisible = rune.Value is (>= 0x200B and <= 0x200F) or (>= 0xFE00 and <= 0xFE0F) or >= 0xE0000;
            if (!invisible && !font.Has(rune.Value))
                return false;
        }

        return true;
    }

    static FontFile? Find(string name)
    {
        if (Fonts.TryGetValue(name, out var known))
            return known;

        using var builtIn = name == BuiltIn ? typeof(FontShelf).Assembly.GetManifestResourceStream("font") : null;
        var font = builtIn != null
            ? FontFile.Open(SKData.Create(builtIn))
            : Read(Path.Combine(Files.Packaged, "fonts", Path.GetFileName(name) + ".ttf"));
        return Fonts[name] = font;
    }

    static FontFile? Read(string file) => File.Exists(file) ? FontFile.Open(SKData.Create(file)) : null;

    public static void ForgetMissing()
    {
        foreach (var (name, font) in Fonts)
        {
            if (font == null || (name != BuiltIn && font == Fonts.GetValueOrDefault(BuiltIn)))
                Fonts.Remove(name);
        }
    }
}
