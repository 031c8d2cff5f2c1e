using System.Globalization;
using System.Text;

namespace Dravon.Cards;

/// <summary>What players type: names, lines and mottos.</summary>
public static class TypedText
{
    /// <summary>Letters and signs by their category, but drawn as an empty space.</summary>
    const string DrawnEmpty = "\u115F\u1160\u2800\u3164\uFFA0";

    extension(string text)
    {
        /// <summary>Nobody could see it: it has no characters, or only spaces, joiners, marks without a letter.</summary>
        public bool IsInvisible => text.EnumerateRunes().All(rune =>
            (rune.IsBmp && DrawnEmpty.Contains((char)rune.Value)) || Rune.GetUnicodeCategory(rune)
                is UnicodeCategory.SpaceSeparator or UnicodeCategory.LineSeparator
                or UnicodeCategory.ParagraphSeparator or UnicodeCategory.Control or UnicodeCategory.Format
                or UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark);
    }
}
