using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace QOR;

/// <summary>Small helpers: texts for sizes, the build's stamp, validity tests, splitting of arguments.</summary>
public static partial class Utils
{
    const char Separator = '\n';
    const string EmptyQuotes = "\"\"", EmptyQuotesMark = "~!~";

    static readonly Rand.RandClass RandomGenerator = NewUnrepeatableGenerator();
    static readonly char[] CharArrayCpp = ['/', '"'];
    static readonly char[] CharArrayDelims = [' ', '\t', ','];

    [GeneratedRegex("[_A-Za-z][_A-Za-z0-9]*")]
    internal static partial Regex Identifier { get; }

    /// <summary>Something to put a breakpoint on.</summary>
    public static void Nop()
    {
    }

    public static void Swap<T>(ref T lhs, ref T rhs) => (lhs, rhs) = (rhs, lhs);

    /// <summary>Unlike <see cref="Rand"/>, these draws differ from run to run.</summary>
    public static int RandomInt() => RandomGenerator.Random31();

    public static int RandomInt(int maxVal) => RandomGenerator.RandomInt(maxVal);

    public static int RandomInt(int minVal, int maxVal) => RandomGenerator.RandomInt(minVal, maxVal);

    /// <summary>From 0 up to but without 1.</summary>
    public static double RandomDouble() => (RandomGenerator.Random64() >> 11) / (double)(1L << 53);

    public static string SizeAsMb(uint size) => $"{size / 1_048_576.0:0.00}";

    public static string AsPercent(int num, int den) => $"{(double)num / den * 100:0.00}";

    public static string GetProductName() => Path.GetFileNameWithoutExtension(Environment.ProcessPath) ?? "";

    /// <param name="timeStamp">The build's time: its third number counts days, its fourth pairs of seconds.</param>
    public static Version GetProductVersion(out string timeStamp)
    {
        var version = typeof(Utils).Assembly.GetName().Version ?? new Version(0, 0, 0, 0);
        timeStamp = new DateTime(2000, 1, 1).AddDays(version.Build).AddSeconds(version.Revision * 2).ToString();
        return version;
    }

    /// <summary>The game does not identify devices.</summary>
    public static string DeviceUniqueIdentifier() => "";

    public static byte[] ReadBinaryFile(string fileName) => File.ReadAllBytes(fileName);

    public static bool IsValidFloat(string? str) => float.TryParse(str, CultureInfo.InvariantCulture, out _);

    public static bool IsValidInt(string? str) => int.TryParse(str, CultureInfo.InvariantCulture, out _);

    public static bool IsValidIdentifier(string str) => Identifier.Match(str).Value == str;

    /// <summary>Whether it can stand in a file's name and between quotes.</summary>
    public static bool IsValidString(string str) => str.IndexOfAny(CharArrayCpp) < 0;

    /// <summary>Drops halves of surrogate pairs that stand alone.</summary>
    public static string StripInvalidUnicodeCharacters(string str)
    {
        var kept = new StringBuilder(str.Length);
        for (var i = 0; i < str.Length; i++)
        {
            if (char.IsSurrogatePair(str, i))
                kept.Append(str[i]).Append(str[++i]);
            else if (!char.IsSurrogate(str[i]))
                kept.Append(str[i]);
        }

        return kept.ToString();
    }

    public static bool IsQuote(char c) => c == '"';

    public static bool IsDelim(char c, char[]? extraDelims = null) =>
        CharArrayDelims.Contains(c) || extraDelims?.Contains(c) == true;

    /// <summary>Splits at blanks, tabs, commas and line ends, but not inside an argument in double quotes.</summary>
    /// <param name="preserveEmptyStrings">Keeps an empty pair of quotes as an argument.</param>
    public static string[] SplitArgString(
        string commandLine, char[]? extraDelims = null, bool preserveEmptyStrings = false)
    {
        char[] line = [.. preserveEmptyStrings ? commandLine.Replace(EmptyQuotes, EmptyQuotesMark) : commandLine];
        var tokenStart = true;
        for (var i = 0; i < line.Length; i++)
        {
            if (tokenStart && IsQuote(line[i]))
            {
                var closing = ClosingQuote(line, i, extraDelims);
                if (closing < 0)
                    break;

                line[i] = line[closing] = Separator;
                i = closing;
                continue;
            }

            tokenStart = IsDelim(line[i], extraDelims);
            if (tokenStart)
                line[i] = Separator;
        }

        var arguments = new string(line).Split(Separator, StringSplitOptions.RemoveEmptyEntries);
        if (preserveEmptyStrings)
            arguments.Apply(argument => argument == EmptyQuotesMark ? EmptyQuotes : argument);
        return arguments;
    }

    internal static Rand.RandClass NewUnrepeatableGenerator() =>
        new((ulong)System.Diagnostics.Stopwatch.GetTimestamp());

    /// <returns>The quote that evens the count and ends a word; −1 if there is none.</returns>
    static int ClosingQuote(char[] line, int opening, char[]? extraDelims)
    {
        var quotes = 1;
        for (var i = opening + 1; i < line.Length; i++)
        {
            if (IsQuote(line[i]) && ++quotes % 2 == 0 && (i == line.Length - 1 || IsDelim(line[i + 1], extraDelims)))
                return i;
        }

        return -1;
    }
}
