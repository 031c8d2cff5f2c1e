namespace Dravon;

/// <summary>Keeps what was made of each text, so that a fight parses none twice.</summary>
/// <remarks>For static fields: it forgets everything when a loop session ends.</remarks>
sealed class ParsedTexts<T>
{
    /// <summary>Texts hold numbers and card ids, so there is no end to them; a mission uses a few hundred.</summary>
    const int Most = 512;

    readonly Dictionary<string, T> parsed = [];
    readonly Func<string, T> parse;

    public ParsedTexts(Func<string, T> parse)
    {
        this.parse = parse;
        GameLoop.OnReset(parsed.Clear);
    }

    public T this[string text]
    {
        get
        {
            if (parsed.TryGetValue(text, out var known))
                return known;
            if (parsed.Count == Most)
                parsed.Clear();
            return parsed[text] = parse(text);
        }
    }
}
