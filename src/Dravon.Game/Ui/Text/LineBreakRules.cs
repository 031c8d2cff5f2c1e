namespace Dravon;

/// <summary>Between which characters a line may not break in the languages that write without spaces.</summary>
static class LineBreakRules
{
    // Closing marks, small kana and the like as Unicode has them. The ranges below are their codes in the old
    // national double-byte sets, which texts converted from those may still hold.
    const string ClosingMarks = "、。，．・：；？！゛゜ヽヾゝゞ々ー’”）〕］｝〉》」』】°′″℃％‰…～ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ";
    const string OpeningMarks = "‘“（〔［｛〈《「『【￥＄￡";

    static readonly HashSet<int> JapaneseCannotBegin =
    [
        .. Codes("!%),.?]}" + ClosingMarks), 0xA1, .. Range(0xA3, 0xA5), .. Range(0xA7, 0xB0), 0xDE, 0xDF,
        .. Range(0x8141, 0x814B), .. Range(0x8152, 0x8155), 0x8158, 0x815B, .. Range(0x8166, 0x817A, 2),
        .. Range(0x818B, 0x818E), 0x8191, 0x8193, 0x81F1, .. Range(0x829F, 0x82A7, 2), 0x82C1,
        .. Range(0x82E1, 0x82E5, 2), 0x82EC, .. Range(0x8340, 0x8348, 2), 0x8362, .. Range(0x8383, 0x8387, 2),
        0x838E, 0x8395, 0x8396,
    ];

    static readonly HashSet<int> JapaneseCannotEnd =
        [.. Codes("$([\\{" + OpeningMarks), 0xA2, .. Range(0x8165, 0x8179, 2), 0x818F, 0x8190, 0x8192];

    static readonly HashSet<int> SimplifiedCannotBegin =
    [
        ':', ';', .. Range(0xA1A2, 0xA1AD), .. Range(0xA1AF, 0xA1BF, 2), 0xA1C3, 0xA3A1, 0xA3A2, 0xA3A7, 0xA3A9,
        0xA3AC, 0xA3AE, 0xA3BA, 0xA3BB, 0xA3BF, 0xA3DD, 0xA3E0, 0xA3FC, 0xA3FD,
    ];

    static readonly HashSet<int> SimplifiedCannotEnd =
        [.. Range(0xA1AE, 0xA1BE, 2), 0xA3A8, 0xA3AE, .. Range(0xA3B0, 0xA3B9), 0xA3DB, 0xA3FB];

    static readonly HashSet<int> TraditionalCannotBegin =
        [':', ';', .. Range(0xA141, 0xA15C), .. Range(0xA15E, 0xA17E, 2), .. Range(0xA1A2, 0xA1AC, 2)];

    static readonly HashSet<int> TraditionalCannotEnd = [.. Range(0xA15D, 0xA17D, 2), .. Range(0xA1A1, 0xA1AB, 2)];

    public static bool CanLineBreak_Japanese(int character, int previous) =>
        !(IsAscii(character) && IsAscii(previous))
        && !JapaneseCannotEnd.Contains(previous)
        && !JapaneseCannotBegin.Contains(character);

    public static bool CanLineBreak_SimplifiedChinese(int character, int previous) =>
        CanLineBreak_Japanese(character, previous)
        && !SimplifiedCannotEnd.Contains(previous)
        && !SimplifiedCannotBegin.Contains(character);

    public static bool CanLineBreak_TraditionalChinese(int character, int previous) =>
        CanLineBreak_Japanese(character, previous)
        && !TraditionalCannotEnd.Contains(previous)
        && !TraditionalCannotBegin.Contains(character);

    /// <summary>Latin words, and numbers with their signs, break at spaces only, as they do elsewhere.</summary>
    static bool IsAscii(int code) => code is > ' ' and <= '~';

    static IEnumerable<int> Codes(string characters) => characters.Select(character => (int)character);

    static IEnumerable<int> Range(int first, int last, int step = 1)
    {
        for (var code = first; code <= last; code += step)
            yield return code;
    }
}
