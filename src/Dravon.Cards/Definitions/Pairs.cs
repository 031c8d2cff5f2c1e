namespace Dravon.Cards;

/// <summary>Reads the "name:value" entries that the lists of the card file are made of.</summary>
public static class Pairs
{
    /// <summary>True for an entry with exactly one colon and a whole number after it.</summary>
    public static bool TryParse(string? entry, out string name, out int number)
    {
        var colon = entry?.IndexOf(':') ?? -1;
        if (colon >= 0 && int.TryParse(entry.AsSpan(colon + 1), out number))
        {
            name = entry![..colon];
            return true;
        }

        (name, number) = ("", 0);
        return false;
    }

    /// <summary>The entries that are a name and a whole number, in order.</summary>
    public static IEnumerable<(string Name, int Number)> Numbers(IEnumerable<string?>? entries)
    {
        foreach (var entry in entries ?? [])
        {
            if (TryParse(entry, out var name, out var number))
                yield return (name, number);
        }
    }

    /// <summary>The entries with exactly one colon, in order.</summary>
    /// <param name="ignoreRest">Also those with more, up to their second colon.</param>
    public static IEnumerable<(string Name, string Value)> Texts(IEnumerable<string?>? entries, bool ignoreRest = false)
    {
        foreach (var entry in entries ?? [])
        {
            if (entry?.Split(':') is [var name, var value, .. var rest] && (ignoreRest || rest is []))
                yield return (name, value);
        }
    }

    /// <summary>Of two <see cref="Texts"/> with the same name the later value holds.</summary>
    public static Dictionary<string, string> ToMap(IEnumerable<string?>? entries, bool ignoreRest = false)
    {
        Dictionary<string, string> map = [];
        foreach (var (name, value) in Texts(entries, ignoreRest))
            map[name] = value;
        return map;
    }

    /// <summary>The entry up to its first colon.</summary>
    public static string Name(string entry) => FriendlyIDs.Before(entry, entry.IndexOf(':'));

    /// <summary>The entry after its first colon; all of one without.</summary>
    public static string Value(string entry) => entry[(entry.IndexOf(':') + 1)..];

    /// <summary>The whole number of an entry that <see cref="TryParse"/> accepts; else 0.</summary>
    public static int Number(string? entry) => TryParse(entry, out _, out var number) ? number : 0;
}
