using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>A card of a deck, made from a text of fields like "enemy:grunt|H:120|DPS:4.5".</summary>
public class ItemCard
{
    /// <summary>Its weight when a card is drawn by chance.</summary>
    public float Frequency;

    /// <returns>0 if the field is missing or holds no number.</returns>
    public static float ExtractFloat(string src, Regex rx) =>
        float.TryParse(ExtractString(src, rx), out var value) && float.IsFinite(value) ? value : 0;

    /// <returns>0 if the field is missing or holds no whole number.</returns>
    public static int ExtractInt(string src, Regex rx) =>
        int.TryParse(ExtractString(src, rx), out var value) ? value : 0;

    /// <summary>What stands between the first two colons of the first match.</summary>
    public static string ExtractString(string src, Regex rx) =>
        rx.Match(src).Value.Split(':') is [_, var value, ..] ? value : "";

    /// <summary>The whole first match, for a run of fields.</summary>
    public static string ExtractStringsRaw(string src, Regex rx) => rx.Match(src).Value.Trim('|');

    /// <summary>Finds a field that is not the first.</summary>
    protected static Regex Field(string key) => new($@"\|{key}:([^\|]+)");
}
