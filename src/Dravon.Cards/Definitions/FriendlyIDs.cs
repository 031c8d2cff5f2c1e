namespace Dravon.Cards;

/// <summary>The parts of a friendly id: a base id, then "_" and a level.</summary>
public static class FriendlyIDs
{
    /// <summary>The id up to its first "_".</summary>
    public static string Base(string id) => Before(id, id.IndexOf('_'));

    /// <summary>The id up to its last "_".</summary>
    public static string WithoutLevel(string id) => Before(id, id.LastIndexOf('_'));

    /// <returns>Null for an id without a level.</returns>
    public static string? LevelZero(string id) => id.Contains('_') ? $"{WithoutLevel(id)}_0" : null;

    extension(string id)
    {
        public bool HasPrefix(string prefix) => id.StartsWith(prefix, StringComparison.Ordinal);
    }

    internal static string Before(string text, int index) => index < 0 ? text : text[..index];

    /// <summary>The own text of a definition, unless it leaves it to its base.</summary>
    public static string? Or(string? own, string? inherited) => string.IsNullOrEmpty(own) ? inherited : own;
}
