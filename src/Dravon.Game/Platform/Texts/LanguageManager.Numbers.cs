/*
 * Writes numbers and capitals the way the chosen language does. The public methods take the
 * culture code of GameLanguage, unless they are given one, and CultureOf turns it into a culture,
 * which it caches. With no language chosen, or one without a code, the invariant culture is used.
 */
using System.Globalization;

namespace Dravon;

public sealed partial class LanguageManager
{
    /// <summary>Whole, with a mark between the thousands.</summary>
    public const string NumberFormat = "N0";

    /// <summary>
    /// By culture code. An entry depends on its code alone, so a change of language need not clear
    /// it.
    /// </summary>
    static readonly Dictionary<string, CultureInfo> Cultures = [];

    public static string GetCultureCodeForNumbers() => LanguageDic.GetValueOrDefault(GameLanguage)?.CultureCode ?? "";

    public static CultureInfo GameCulture => CultureOf(GetCultureCodeForNumbers());

    /// <summary>
    /// The culture matters: under a Turkish one "i" becomes a dotted capital.
    /// </summary>
    public static string ToUpperForGameCulture(string text) => text.ToUpper(GameCulture);

    public static string FormatNumberForGameCulture(long number) =>
        FormatNumberForGameCulture(number, NumberFormat, GetCultureCodeForNumbers());

    /// <summary>
    /// Pads with zeros and never cuts: 7 at length 3 gives "007", 1234 stays "1234". A minus sign
    /// is not counted.
    /// </summary>
    public static string FormatNumberPaddedForGameCulture(long number, int paddedLength) =>
        FormatNumberForGameCulture(number, $"D{paddedLength}", GetCultureCodeForNumbers());

    public static string FormatNumberForGameCulture(long number, string numberFormat, string cultureCode) =>
        number.ToString(numberFormat, CultureOf(cultureCode));

    /// <summary>With up to two decimals, unless another template is given.</summary>
    public static string FormatFPNumberForGameCulture(float number, string template = "##,0.##") =>
        FormatFPNumberForGameCulture(number, template, GetCultureCodeForNumbers());

    public static string FormatFPNumber1DPForGameCulture(float number) =>
        FormatFPNumberForGameCulture(number, "##,0.0");

    public static string FormatFPNumber2DPForGameCulture(float number) =>
        FormatFPNumberForGameCulture(number, "##,0.00");

    public static string FormatFPNumberForGameCulture(float number, string numberFormat, string cultureCode)
    {
        // As a decimal it has the seven digits that a person wrote, so 2.675 rounds up although the float lies below.
        var culture = CultureOf(cultureCode);
        // A decimal ends near 7.9e28 and the cast throws beyond it. NaN fails the comparison too,
        // so it is formatted as a float.
        return MathF.Abs(number) < 1e28f
            ? ((decimal)number).ToString(numberFormat, culture)
            : number.ToString(numberFormat, culture);
    }

    static CultureInfo CultureOf(string code)
    {
        if (Cultures.TryGetValue(code, out var culture))
            return culture;

        try
        {
            culture = CultureInfo.GetCultureInfo(code, predefinedOnly: true);
        }
        catch (CultureNotFoundException)
        {
            culture = CultureInfo.InvariantCulture;
        }

        // The fallback is cached as well, so an unknown code throws only once.
        return Cultures[code] = culture;
    }
}
