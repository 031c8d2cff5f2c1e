namespace Dravon.Server;

/// <summary>The keys of all that invented captains can say. A new line needs nothing but its text.</summary>
/// <remarks>"CHATTER_Global_Tea" is a topic of the deck "Global"; that key with "_Reply" added answers it.</remarks>
public sealed class Chatter(IEnumerable<string> textKeys)
{
    const string Prefix = "CHATTER_", Reply = "_Reply";

    readonly SortedSet<string> keys = new(textKeys.Where(key => key.HasPrefix(Prefix)), StringComparer.Ordinal);

    public string[] Topics(string deck) =>
        [.. keys.Where(key => key.HasPrefix($"{Prefix}{deck}_") && !key.EndsWith(Reply, StringComparison.Ordinal))];

    public string? ReplyTo(string key) => keys.Contains(key + Reply) ? key + Reply : null;
}
