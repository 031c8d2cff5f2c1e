using System.Text.Json;
using System.Text.RegularExpressions;
using Table = System.Collections.Generic.Dictionary<string, string>;

namespace Dravon.ContentTool;

/// <summary>Tests the translations against the English texts, and all texts against the shipped fonts.</summary>
public static partial class TextCheck
{
    const string English = "en";
    const string FilePrefix = TextManager.DatabaseName + "_";
    internal const string MinimalTexts = "app/resources/QuorlMinimalTextJSON.json";

    /// <summary>What code or the text engine reads in a text: "{0}", tokens, tags and line breaks.</summary>
    [GeneratedRegex(@"\{[^{}]*\}|<[^<>]*>|\n")]
    internal static partial Regex Marks { get; }

    /// <summary>A plain space where a line may not end: before a dash or a per cent sign.</summary>
    [GeneratedRegex(@"\S* [—–%]")]
    static partial Regex Partings { get; }

    /// <summary>More words than a name has.</summary>
    [GeneratedRegex(@"(\p{L}{2,}\P{L}+){2}\p{L}{2,}")]
    static partial Regex Sentence { get; }

    /// <summary>Logs what is wrong with the texts of the content folder that the running loop has mounted.</summary>
    public static void Run(string folder)
    {
        var fonts = Directory.GetFiles(Path.Combine(folder, "fonts"), "*.ttf")
            .Select(file => Path.GetFileNameWithoutExtension(file))
            .ToArray();

        Report(language => $"server/{FilePrefix}{language}.JSON", () => Directory
            .GetFiles(Path.Combine(folder, "server"), $"{FilePrefix}*.JSON")
            .ToDictionary(file => Path.GetFileNameWithoutExtension(file)[FilePrefix.Length..], Read<Table>));
        Report(_ => MinimalTexts, () => Read<Dictionary<string, Table>>(Path.Combine(folder, MinimalTexts)));

        void Report(Func<string, string> fileOf, Func<Dictionary<string, Table>> read)
        {
            try
            {
                foreach (var (language, key, what) in Problems(read(), code => fonts.Any(font => TextRaster.Has(font, code))))
                {
                    var file = fileOf(language);
                    Log.Error($"{file}({LineOf(key, language, Path.Combine(folder, file))}): {key}: {what}");
                }
            }
            catch (JsonException e)
            {
                Log.Error(e.Message);
            }
        }
    }

    /// <param name="languages">The tables by language code.</param>
    /// <param name="hasGlyph">Whether a code point can be drawn.</param>
    public static IEnumerable<(string Language, string Key, string What)> Problems(
        Dictionary<string, Table> languages, Func<int, bool> hasGlyph)
    {
        var english = languages.GetValueOrDefault(English, []);
        foreach (var (language, table) in languages)
        {
            foreach (var key in english.Keys.Except(table.Keys))
                yield return (English, key, $"\"{language}\" has no translation, and would show this");

            foreach (var (key, text) in table)
            {
                if (!english.TryGetValue(key, out var original))
                    yield return (language, key, "English has no such key");
                else if (MarksOf(text) != MarksOf(original))
                    yield return (language, key, $"has [{MarksOf(text)}] where English has [{MarksOf(original)}]");
                else if (language != English && text == original && Sentence.IsMatch(Marks.Replace(text, " ")))
                    yield return (language, key, "is still the English text");

                if (Partings.Match(text) is { Success: true, Value: var parted })
                    yield return (language, key, $"\"{parted}\" needs a no-break space");

                foreach (var rune in text.EnumerateRunes().Distinct())
                {
                    if (rune.Value != '\n' && !hasGlyph(rune.Value))
                        yield return (language, key, $"no font has \"{rune}\" (U+{rune.Value:X4})");
                }
            }
        }
    }

    /// <summary>Sorted, because each language has its own order of words.</summary>
    static string MarksOf(string text) =>
        string.Join(' ', Marks.Matches(text).Select(mark => mark.Value).Order(StringComparer.Ordinal))
            .Replace("\n", @"\n");

    /// <summary>A file that holds all languages has a table for each, under its code.</summary>
    static int LineOf(string key, string language, string file)
    {
        var text = File.ReadAllText(file);
        var table = Math.Max(text.IndexOf($"\"{language}\":", StringComparison.Ordinal), 0);
        return text.AsSpan(0, text.IndexOf($"\"{key}\"", table, StringComparison.Ordinal)).Count('\n') + 1;
    }

    static T Read<T>(string file)
    {
        try
        {
            // Two branches that each add a key merge without a conflict, and the later line would win unseen.
            var json = File.ReadAllText(file);
            JsonDocument.Parse(json, new() { AllowDuplicateProperties = false }).Dispose();
            return Json.Read<T>(json);
        }
        catch (JsonException e)
        {
            throw new JsonException($"{Path.GetFileName(file)}: {e.Message}", e);
        }
    }
}
