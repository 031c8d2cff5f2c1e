using System.Globalization;
using System.Text;

namespace Dravon.Util;

/// <summary>What players type: names, lines and mottos.</summary>
public static class TypedText
{
    /// <summary>Letters and signs by their category, but drawn as an empty space.</summary>
    const string DrawnEmpty = "\u115F\u1160\u2800\u3164\uFFA0";

    /// <summary>The longest emoji, a kiss of two people with skins of their own, takes 15.</summary>
    const int MostUnitsInLetter = 16;

    extension(string text)
    {
        /// <summary>Nobody could see it: it has no characters, or only spaces, joiners, marks without a letter.</summary>
        public bool IsInvisible => text.EnumerateRunes().All(rune =>
            (rune.IsBmp && DrawnEmpty.Contains((char)rune.Value)) || Rune.GetUnicodeCategory(rune)
                is UnicodeCategory.SpaceSeparator or UnicodeCategory.LineSeparator
                or UnicodeCategory.ParagraphSeparator or UnicodeCategory.Control or UnicodeCategory.Format
                or UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark);

        /// <summary>
        /// Counts what the player sees as one letter, which can be a whole family of emoji. Marks that are piled up on
        /// a letter beyond any language count as more.
        /// </summary>
        public int LetterCount => Math.Max(
            new StringInfo(text).LengthInTextElements, (text.Length + MostUnitsInLetter - 1) / MostUnitsInLetter);

        /// <summary>A field for so many letters can have brought it.</summary>
        public bool FitsField(int letters) => text.LetterCount <= letters && !text.Any(char.IsControl);
    }
}
