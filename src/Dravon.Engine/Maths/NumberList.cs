using System.Globalization;

namespace Dravon.Engine;

/// <summary>Numbers as content writes them: parted by commas or blanks.</summary>
public static class NumberList
{
    /// <exception cref="FormatException">One of them is no number.</exception>
    public static float[] Parse(string text) => Array.ConvertAll(
        text.Split([',', ' ', '\t', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries),
        number => float.Parse(number, NumberStyles.Float, CultureInfo.InvariantCulture));

    /// <exception cref="FormatException">There are more or fewer.</exception>
    public static float[] Parse(string text, int count) => Parse(text) is var numbers && numbers.Length == count
        ? numbers
        : throw new FormatException($"{count} numbers are needed");
}
